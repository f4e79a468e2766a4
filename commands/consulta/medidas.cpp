// DIST: the distance between two points. LONG: the length of a line or curve, which stays marked until the next one is
// picked. With Shift at the last click the measure is placed as a text, too.
#include "document/paper.h"
#include "geometry/curves.h"
#include "longitud.h"
#include "ordenes.h"
#include "seleccion.h"
#include "texto_colgado.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

#include <QScopeGuard>

using namespace engine;

namespace {

// With the decimals of the dimensions.
QString textoMedida(const Document &documento, double longitud) {
    const DimensionStyle *estilo = documento.dimensionStyles().find(documento.current().dimensionStyle);
    const bool decimal = estilo && estilo->linearUnit == DimensionStyle::Decimal;
    return FormateaLongitud(longitud, decimal ? estilo->linearPrecision : Decimales);
}

// Measured as dimensions do: between two points in a sheet's window that is the distance in the model.
QString distanciaEntre(const Document &documento, Point desde, Point hasta) {
    const double recta = distance(desde, hasta);
    const Viewport *ventana = viewportUnder(documento, documento.space(), desde, hasta);
    if (!ventana) return textoMedida(documento, recta);
    const SegunModelo medidas;
    return textoMedida(documento, recta / ventana->scale);
}

void anota(TForm1 &dibujo, const QString &nombre, const QString &medida) {
    FIni->AnadeHistorial(nombre + medida);
    if (ConTecla(*dibujo.MotorDibujo, Qt::ShiftModifier)) ColocaTexto(dibujo, [&] { return medida; });
}

} // namespace

void MideDistancia(TForm1 &dibujo) {
    while (dibujo.sigue())
        if (const auto puntos = PideDosPuntos(*dibujo.MotorDibujo))
            anota(dibujo, textos::Distancia, distanciaEntre(dibujo.documento(), puntos->first, puntos->second));
}

void MideLongitud(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const Document &documento = dibujo.documento();
    const auto sinResalte = qScopeGuard([&vista] { vista.setHighlight({}); });
    while (dibujo.sigue()) {
        const auto entidad = PideEntidad(vista, textos::IndiqueEntidad, {.kinds = tools::curveKinds});
        vista.setHighlight({});
        if (!entidad) continue;
        vista.setHighlight(std::array{entidad->id});
        const double longitud = curves::length(documento[entidad->id].shape);
        anota(dibujo, Traduce("Longitud: "), textoMedida(documento, longitud));
    }
}
