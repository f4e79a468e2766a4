// ESCALATL: the scale of dashed lines in the drawing, and then in every new one.
#include "comandos.h"
#include "longitud.h"
#include "ordenes.h"
#include "pide_datos.h"
#include "registro.h"
#include "textos_ordenes.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"

namespace {

Longitud FactorEscalaTipoLinea; // for new drawings; 0: they keep that of their template

void ponEscala(engine::Document &documento, double factor) {
    documento.changeSettings([factor](engine::Settings &valores) { valores.linetypeScale = factor; });
}

void cambiaEscalaTipoLinea(TForm1 &dibujo) {
    const QString antes = FormatoFijo(dibujo.documento().settings().linetypeScale, 3);
    const auto factor = PideNumero(Traduce("Factor de escala líneas discontinuas"), textos::IndiqueNuevoFactor, antes,
                                   Traduce("Un número mayor que 0"),
                                   [](const QString &texto) { return MayorQue(0, LeeNumeroDecimal(texto)); });
    if (factor && factor != antes.toDouble()) ponEscala(dibujo.documento(), *factor);
    FactorEscalaTipoLinea = dibujo.documento().settings().linetypeScale;
}

} // namespace

void RegistraEscalaTipoLinea(Registro &registro) {
    registro.orden(comando::EscalaTipoLinea, cambiaEscalaTipoLinea);
    registro.dibujoAbierto += [](TForm1 &dibujo) {
        if (FactorEscalaTipoLinea > 0 && dibujo.sinNombre()) ponEscala(dibujo.documento(), FactorEscalaTipoLinea);
    };
}
