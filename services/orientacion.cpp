#include "orientacion.h"

#include "caras_muro.h"
#include "geometria_plana.h"

using namespace engine;

static std::optional<double> direccionEn(const Entity &entity, Point at) {
    if (const auto *line = entity.as<Line>()) return angle(line->start, line->end);
    if (const auto *circle = entity.as<Circle>()) return angle(circle->centre, at) - pi / 2;
    if (const auto *arc = entity.as<Arc>()) return angle(arc->centre, at) - pi / 2;
    return {};
}

std::optional<double> DireccionBajo(const DrawingView &view, Point at) {
    for (const Id id : view.at(at))
        if (const Entity &entity = view.document()[id]; !entity.as<ImageReference>() && !entity.as<Hatch>())
            return direccionEn(entity, at).value_or(0);
    return {};
}

std::optional<Orientacion> OrientacionEn(const DrawingView &view, Point at) {
    // What was placed there before may lie over the wall.
    const std::vector<Id> below = view.at(at, {.kinds = {Kind::Line, Kind::Circle, Kind::Arc}});
    if (below.empty()) return {};
    const EntityPtr entity = view.document().find(below.front());
    const double along = *direccionEn(*entity, at);
    const Line *face = EsCaraMuro(*entity) ? entity->as<Line>() : nullptr;
    if (!face) return Orientacion{along};
    const EntityPtr other = EntidadEnlazada(view.document(), *entity);
    const Line *back = other ? other->as<Line>() : nullptr;
    const bool wallAtLeft = back && LadoDeRecta(face->start, face->end, midpoint(back->start, back->end)) > 0;
    return Orientacion{wallAtLeft ? normalAngle(along + pi) : along, *face};
}
