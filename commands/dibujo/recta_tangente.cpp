// RECTANGENTE: a line from a point of an arc or circle, along the tangent there or square to it.
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QScopeGuard>

using namespace engine;

namespace {

// Looks for an arc first and for a circle only if there is none, so an arc wins where both lie
// under the point. Empty when neither is there.
std::optional<Point> centroEn(const DrawingView &vista, Point punto) {
    const Document &documento = vista.document();
    if (const Id arco = PideEntidadNoMocheta(vista, punto, Kind::Arc)) return documento[arco].as<Arc>()->centre;
    if (const Id circulo = PideEntidadNoMocheta(vista, punto, Kind::Circle))
        return documento[circulo].as<Circle>()->centre;
    return {};
}

// The H/V mode keeps the line in these directions.
std::optional<Point> pideFinal(TForm1 &dibujo, Point desde, Point centro) {
    Document &documento = dibujo.documento();
    const auto ponHV = [&documento](bool orto, double angulo) {
        documento.changeSettings([&](Settings &valores) {
            valores.ortho = orto;
            valores.orthoAngle = angulo;
        });
    };
    // The guard copies the settings before the next line changes them and puts both values back on
    // every way out, also when no point is given.
    const auto repone = qScopeGuard([&, antes = documento.settings()] { ponHV(antes.ortho, antes.orthoAngle); });
    // The H/V axes are turned towards the centre. For a point at (5, 0) on a circle about the
    // origin, one axis is the x direction, square to the circle, and the other the y direction,
    // along the tangent.
    ponHV(true, angle(desde, centro));
    return dibujo.MotorDibujo->askPoint({.prompt = Traduce("Indicar punto final de la línea"), .from = desde});
}

} // namespace

void DibujaRectaTangente(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue()) {
        const auto desde = vista.askPoint({.prompt = textos::IndiquePuntoArcoOCirculo});
        const auto centro = desde ? centroEn(vista, *desde) : std::nullopt;
        if (desde && !centro) FIni->AnadeHistorial(Traduce("Aquí no hay ningún arco ni círculo"));
        // An empty answer and a click beside any arc or circle both lead to a new question; only
        // the click gets a message.
        if (!centro) continue;
        if (const auto hasta = pideFinal(dibujo, *desde, *centro)) dibujo.documento().add(Line{*desde, *hasta});
    }
}
