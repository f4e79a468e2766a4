#include "consulta/medida.h"

#include "seleccion.h"
#include "textos_ordenes.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

void colocaTexto(TForm1 &ventana, const QString &texto) {
    Document &documento = ventana.documento();
    const Current &actual = documento.current();
    Text medida{.string = texto,
                .height = actual.textHeight,
                .style = actual.textStyle,
                .horizontal = actual.horizontal,
                .vertical = actual.vertical};
    const auto lugar = ventana.MotorDibujo->askPlacement({.prompt = textos::IndicarPuntoInsercionTexto,
                                                          .entities = {{.shape = medida}},
                                                          .start = {.rotation = documento.settings().orthoAngle},
                                                          .snaps = SnapNone});
    if (!lugar) return;
    medida.position = lugar->at;
    medida.rotation = lugar->rotation;
    documento.add(medida);
}

} // namespace

void AnotaMedida(TForm1 &ventana, const QString &nombre, double longitud) {
    const Document &documento = ventana.documento();
    const DimensionStyle *estilo = documento.dimensionStyles().find(documento.current().dimensionStyle);
    const QString texto = FormateaLongitud(longitud, estilo ? estilo->linearPrecision : Decimales);
    FIni->AnadeHistorial(nombre + texto);
    if (ConTecla(*ventana.MotorDibujo, Qt::ShiftModifier)) colocaTexto(ventana, texto);
}
