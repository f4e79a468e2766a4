#include "geometria_caras.h"

#include "geometria_plana.h"

using namespace engine;

std::optional<Point> InterseccionMasCercana(const Shape &face, const Shape &other, curves::Extend extend,
                                            bool fromSecondEnd) {
    const Point from = fromSecondEnd ? curves::end(face) : curves::start(face);
    const std::vector<Point> met = curves::intersections(face, other, extend);
    const auto nearest =
        std::ranges::min_element(met, {}, [&](Point p) { return distance(from, p); }); // the first of equal ones
    if (nearest == met.end()) return {};
    return Point{nearest->x, nearest->y};
}

Proyeccion PiePerpendicularEntidad(Point p, const Shape &face) {
    if (const auto *line = std::get_if<Line>(&face)) {
        const Point foot = PiePerpendicular(line->start, line->end, p);
        return {foot, PuntoEnSegmento(line->start, line->end, foot)};
    }
    const auto *arc = std::get_if<Arc>(&face);
    if (!arc || curves::intersections(Line{arc->centre, p}, face, curves::Extend::First).empty()) return {p};
    return {PuntoADistancia(arc->centre, p, arc->radius), true};
}

std::optional<Point> PuntoSobreCara(const Shape &face, Point p, double along, double angle, int side) {
    if (const auto *arc = std::get_if<Arc>(&face)) {
        const double at = engine::angle(arc->centre, p) + side * along / arc->radius;
        const double passed = normalAngle(at - arc->start), sweep = curves::length(face) / arc->radius;
        if (!(passed > 0 && passed < sweep)) return {};
        return along == 0 ? p : polar(Point{arc->centre.x, arc->centre.y}, at, arc->radius);
    }
    const auto *line = std::get_if<Line>(&face);
    const Point there = GiraPunto(p, {p.x + side * along, p.y}, angle);
    if (!line || !PuntoEnSegmento(line->start, line->end, there)) return {};
    return there;
}

std::optional<std::pair<Point, Point>> PuntosHuecoEnCara(const Arc &face, Point a, Point b) {
    const Point half = (a - b) * 0.5, out = midpoint(a, b) - face.centre;
    const auto jamb = [&](Point from) { // from beside the centre outwards, parallel to the radius in the middle
        const Point to = PuntoADistancia(from, from + out, 2 * face.radius);
        return curves::intersections(Line{from, to}, face);
    };
    const std::vector<Point> first = jamb(face.centre + half), second = jamb(face.centre - half);
    if (first.empty() || second.empty()) return {};
    return std::pair{first.front(), second.front()};
}

std::optional<std::pair<Point, Point>> ExtremoMasCercano(const Shape &face, const Shape &partner, Point p) {
    const bool fits = std::holds_alternative<Line>(face) || std::holds_alternative<Arc>(face);
    if (!fits || face.index() != partner.index()) return {};
    if (distance(p, curves::end(face)) < distance(p, curves::start(face)))
        return std::pair{curves::end(face), curves::end(partner)};
    return std::pair{curves::start(face), curves::start(partner)};
}

bool PuntoEnExtremoCara(const Shape &face, Point p) {
    return (std::holds_alternative<Line>(face) || std::holds_alternative<Arc>(face)) &&
           (PuntosCasiIguales(p, curves::start(face)) || PuntosCasiIguales(p, curves::end(face)));
}

std::optional<CaraAjustada> AjustaLineaACorte(const Line &face, Point a, Point b) {
    const std::optional<Point> corte = CorteDosRectas(face.start, face.end, a, b);
    if (!corte) return {};
    const bool atStart = distance(*corte, face.start) < distance(*corte, face.end);
    return CaraAjustada{atStart ? Line{*corte, face.end} : Line{face.start, *corte}, *corte};
}

Line AjustaCaraACorte(const Line &face, const Line &partner) {
    return dot(face.end - face.start, partner.end - partner.start) < 0 ? Line{partner.end, partner.start} : partner;
}

bool CompruebaCambioCara(const Line &remembered, const Line &other, const Line &candidate) {
    const auto crossed = [&](const Line &face) {
        const auto at = CorteDosRectas(face.start, face.end, candidate.start, candidate.end);
        return at && PuntoEnSegmento(face.start, face.end, *at);
    };
    return !crossed(remembered) && !crossed(other);
}

Posicion PuntoInteriorFigura(const Shape &figure, Point p) {
    Shape closed = figure;
    if (auto *polyline = std::get_if<Polyline>(&closed))
        polyline->closed = true;
    else if (!std::holds_alternative<Circle>(figure))
        return Posicion::Fuera;
    const auto edge = curves::nearest(closed, p);
    if (edge && IgualReal(edge->distance, 0)) return Posicion::Borde;
    return curves::inside(closed, p) ? Posicion::Dentro : Posicion::Fuera;
}
