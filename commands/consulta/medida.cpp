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

QString TextoMedida(const Document &documento, double longitud) {
    const DimensionStyle *estilo = documento.dimensionStyles().find(documento.current().dimensionStyle);
    const bool decimal = estilo && estilo->linearUnit == DimensionStyle::Decimal;
    return FormateaLongitud(longitud, decimal ? estilo->linearPrecision : Decimales);
}

void AnotaMedida(TForm1 &dibujo, const QString &nombre, const QString &longitud) {
    FIni->AnadeHistorial(nombre + longitud);
    if (ConTecla(*dibujo.MotorDibujo, Qt::ShiftModifier)) colocaTexto(dibujo, longitud);
}
