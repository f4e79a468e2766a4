/*
 * Answers questions about wall faces and closed figures by intersecting lines and arcs. The
 * functions share no state and can be called in any order. Those that may find no meeting point
 * return an empty optional, which the caller has to test before use.
 */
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

std::optional<std::pair<Point, Point>> PuntosHuecoEnCara(const Arc &face, Point a, Point b) {
    // Half the opening's width, and the direction from the centre to its middle. With the centre
    // at (0, 0), a at (1, 4), b at (−1, 4) and a face of radius 5, the jambs run upwards from (1,
    // 0) and (−1, 0) and meet the face at (1, 4.899) and (−1, 4.899).
    const Point half = (a - b) * 0.5, out = midpoint(a, b) - face.centre;
    const auto jamb = [&](Point from) { // from beside the centre outwards, parallel to the radius in the middle
        const Point to = PuntoADistancia(from, from + out, 2 * face.radius);
        return curves::intersections(Line{from, to}, face);
    };
    const std::vector<Point> first = jamb(face.centre + half), second = jamb(face.centre - half);
    // An opening wider than the face's diameter starts its jambs outside the circle, and they miss
    // it.
    if (first.empty() || second.empty()) return {};
    return std::pair{first.front(), second.front()};
}

Line AjustaCaraACorte(const Line &face, const Line &partner) {
    // A negative dot product means opposite ways: for a face from (0, 0) to (4, 0), a partner from
    // (4, 1) to (0, 1) gives −16 and is turned round. At right angles it stays as it is.
    return dot(face.end - face.start, partner.end - partner.start) < 0 ? Line{partner.end, partner.start} : partner;
}

bool CompruebaCambioCara(const Line &remembered, const Line &other, const Line &candidate) {
    const auto crossed = [&](const Line &face) {
        // The candidate counts as an endless line; only the remembered face is held to its length.
        // A face that the candidate would meet beyond its own end therefore still blocks the
        // change.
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
