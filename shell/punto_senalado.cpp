#include "punto_senalado.h"

#include "geometria_plana.h"

using namespace engine;

namespace {

std::optional<Snapped> hallado(const DrawingView &vista, Point raton) {
    const std::uint32_t elegidos = vista.document().settings().snaps;
    return vista.snap(raton, elegidos == SnapNone ? SnapEnd : elegidos);
}

} // namespace

std::optional<Point> PuntoSenalado(const DrawingView &vista, Point raton, Point dado) {
    if (!vista.document().settings().ortho || distance(raton, dado) > vista.look().snapReach * vista.pixelSize())
        return {};
    const auto punto = hallado(vista, raton);
    return punto && punto->kind != SnapNearest && !MismoPunto(punto->point, dado) ? std::optional(punto->point)
                                                                                  : std::nullopt;
}

bool DadoAOjo(const DrawingView &vista, Point raton, bool sobreLineas) {
    if (vista.typed() || vista.document().settings().gridSnap) return false;
    const auto punto = hallado(vista, raton);
    return !punto || (sobreLineas && punto->kind == SnapNearest);
}
