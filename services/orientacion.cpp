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

// The sides of the wall from jamb to jamb, the nearer one first. None: that is farther off than the wall is thick, such
// as on the leaf of a door.
static std::optional<std::array<Line, 2>> ladosDelHueco(const Document &document, const Insert &opening, Point at) {
    const auto [one, other] = MochetasDe(document, opening);
    const Line *jamb = one ? one->as<Line>() : nullptr, *opposite = other ? other->as<Line>() : nullptr;
    if (!jamb || !opposite) return {};
    const auto across = [&](Point from) {
        const auto &[start, end] = *opposite;
        return Line{from, distance(from, start) < distance(from, end) ? start : end};
    };
    const auto far = [&](const Line &lado) { return distance(at, PiePerpendicular(lado.start, lado.end, at)); };
    std::array lados{across(jamb->start), across(jamb->end)};
    if (far(lados[1]) < far(lados[0])) std::swap(lados[0], lados[1]);
    if (far(lados[0]) > distance(jamb->start, jamb->end)) return {};
    return lados;
}

static std::optional<Orientacion> orientacionDe(const Document &document, const Entity &below, Point at) {
    std::optional<std::array<Line, 2>> lados;
    const Insert *opening = below.as<Insert>();
    if (opening) {
        lados = ladosDelHueco(document, *opening, at);
    } else if (const Line *line = EsCaraMuro(below) ? below.as<Line>() : nullptr) {
        const EntityPtr other = EntidadEnlazada(document, below);
        lados = {*line, other && other->as<Line>() ? *other->as<Line>() : *line};
    }
    if (!lados) {
        const auto along = DireccionEn(below, at);
        return along ? std::optional(Orientacion{*along}) : std::nullopt;
    }
    const auto &[cara, back] = *lados;
    const double along = angle(cara.start, cara.end);
    const bool wallAtLeft = LadoDeRecta(cara.start, cara.end, midpoint(back.start, back.end)) > 0;
    return Orientacion{wallAtLeft ? normalAngle(along + pi) : along, cara, opening != nullptr};
}

// Dimensions, texts and furniture before a wall have none.
std::optional<Orientacion> OrientacionEn(const DrawingView &view, Point at) {
    for (const Id id : view.at(at))
        if (const auto found = orientacionDe(view.document(), view.document()[id], at)) return found;
    return {};
}
