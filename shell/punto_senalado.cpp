#include "punto_senalado.h"

#include "geometria_plana.h"

using namespace engine;

namespace {

std::optional<Snapped> definido(const DrawingView &vista, Point raton) {
    const std::uint32_t elegidos = vista.document().settings().snaps;
    const auto hallado = vista.snap(raton, elegidos == SnapNone ? SnapEnd : elegidos);
    return hallado && hallado->kind != SnapNearest ? hallado : std::nullopt;
}

} // namespace

std::optional<Point> PuntoSenalado(const DrawingView &vista, Point raton, Point dado) {
    if (!vista.document().settings().ortho || distance(raton, dado) > vista.look().snapReach * vista.pixelSize())
        return {};
    const auto hallado = definido(vista, raton);
    return hallado && !MismoPunto(hallado->point, dado) ? std::optional(hallado->point) : std::nullopt;
}

bool DadoAOjo(const DrawingView &vista, Point raton) {
    return !vista.typed() && !vista.document().settings().gridSnap && !definido(vista, raton);
}

std::optional<Point> InicioAlineado(std::optional<Point> anterior, Point desde, Point dado, Point senalado) {
    const Point paso = senalado - PiePerpendicular(desde, dado, senalado);
    if (anterior) {
        const Point tramo = desde - *anterior;
        if (std::abs(cross(tramo, paso)) > 0.0001 * length(tramo) || dot(tramo, tramo + paso) <= 0) return {};
    }
    return desde + paso;
}
