#include "orientacion.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"

using namespace engine;

std::optional<double> DireccionEn(const Entity &entity, Point at) {
    if (const auto *line = entity.as<Line>()) return angle(line->start, line->end);
    if (const auto *circle = entity.as<Circle>()) return angle(circle->centre, at) - pi / 2;
    if (const auto *arc = entity.as<Arc>()) return angle(arc->centre, at) - pi / 2;
    if (const auto on = curves::nearest(entity.shape, at)) return curves::tangentAt(entity.shape, on->along);
    return {};
}

std::optional<double> DireccionBajo(const DrawingView &view, Point at) {
    for (const Id id : view.at(at))
        if (const Entity &entity = view.document()[id]; !entity.as<ImageReference>() && !entity.as<Hatch>())
            return DireccionEn(entity, at).value_or(0);
    return {};
}

std::optional<double> OrientacionEn(const DrawingView &view, Point at) {
    const Document &document = view.document();
    const std::vector<Id> found = view.at(at);
    const EntityPtr below = found.empty() ? nullptr : document.find(found.front());
    if (!below) return {};
    const std::optional<double> along = DireccionEn(*below, at);
    const EntityPtr other = EsCaraMuro(*below) ? EntidadEnlazada(document, *below) : nullptr;
    const auto *line = below->as<Line>(), *back = other ? other->as<Line>() : nullptr;
    const bool wallAtLeft = line && back && LadoDeRecta(line->start, line->end, midpoint(back->start, back->end)) > 0;
    return wallAtLeft ? normalAngle(*along + pi) : along;
}
