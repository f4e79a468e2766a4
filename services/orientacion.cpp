#include "orientacion.h"

#include "caras_muro.h"
#include "geometria_plana.h"

using namespace engine;

std::optional<double> OrientacionEn(const DrawingView &view, Point at) {
    const Document &document = view.document();
    const std::vector<Id> found = view.at(at);
    const EntityPtr below = found.empty() ? nullptr : document.find(found.front());
    if (!below) return {};
    if (const auto *circle = below->as<Circle>()) return angle(circle->centre, at) - pi / 2;
    if (const auto *arc = below->as<Arc>()) return angle(arc->centre, at) - pi / 2;
    const auto *line = below->as<Line>();
    if (!line) return {};
    const double along = angle(line->start, line->end);
    const EntityPtr other = EsCaraMuro(*below) ? EntidadEnlazada(document, *below) : nullptr;
    const auto *back = other ? other->as<Line>() : nullptr;
    const bool wallAtLeft = back && LadoDeRecta(line->start, line->end, midpoint(back->start, back->end)) > 0;
    return wallAtLeft ? normalAngle(along + pi) : along;
}
