// ESCALATL: the scale of dashed lines in the drawing, and then in every new one.
#include "comandos.h"
#include "ordenes.h"
#include "pide_datos.h"
#include "registro.h"
#include "textos_ordenes.h"
#include "unidades.h"
#include "ventana_dibujo.h"

namespace {

double FactorEscalaTipoLinea = 0; // of new drawings; 0: their template's

void pon(engine::Document &documento, double factor) {
    documento.changeSettings([factor](engine::Settings &valores) { valores.linetypeScale = factor; });
}

void cambiaEscalaTipoLinea(TForm1 &dibujo) {
    const QString antes = FormatoFijo(dibujo.documento().settings().linetypeScale, 3);
    const auto escrito = PideTexto(textos::FactorLineasDiscontinuas, textos::IndiqueNuevoFactor, antes);
    const double factor = escrito ? LeeNumero(*escrito) : 0;
    if (factor > 0 && *escrito != antes) pon(dibujo.documento(), factor);
    FactorEscalaTipoLinea = dibujo.documento().settings().linetypeScale;
}

} // namespace

void RegistraEscalaTipoLinea(Registro &registro) {
    registro.orden(comando::EscalaTipoLinea, cambiaEscalaTipoLinea);
    registro.dibujoAbierto += [](TForm1 &dibujo) {
        if (FactorEscalaTipoLinea > 0 && dibujo.sinNombre()) pon(dibujo.documento(), FactorEscalaTipoLinea);
    };
}
