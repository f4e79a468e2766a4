#include "consulta/medida.h"

#include "propiedades/textos_barra.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

void colocaTexto(TForm1 &dibujo, const QString &texto) {
    Document &documento = dibujo.documento();
    Text medida = TextoNuevo(documento);
    medida.string = texto;
    const auto lugar = dibujo.MotorDibujo->askPlacement({.prompt = textos::IndicarPuntoInsercionTexto,
                                                         .entities = {{.shape = medida}},
                                                         .start = {.rotation = documento.settings().orthoAngle},
                                                         .snaps = SnapNone});
    if (!lugar) return;
    medida.position = lugar->at;
    medida.rotation = lugar->rotation;
    documento.add(medida);
}

} // namespace

void AnotaMedida(TForm1 &dibujo, const QString &nombre, double longitud) {
    const Document &documento = dibujo.documento();
    const DimensionStyle *estilo = documento.dimensionStyles().find(documento.current().dimensionStyle);
    const QString texto = FormateaLongitud(longitud, estilo ? estilo->linearPrecision : Decimales);
    FIni->AnadeHistorial(nombre + texto);
    if (ConTecla(*dibujo.MotorDibujo, Qt::ShiftModifier)) colocaTexto(dibujo, texto);
}
