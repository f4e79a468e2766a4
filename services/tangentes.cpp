/*
 * Works out plane figures by cutting lines with one another: the bisector of two lines, the circle
 * that touches three, and the common tangents of two circles. CirculoTresTangentes gets its centre
 * where two results of BisectrizDosLineas meet, so a pair that gives no bisector also gives no
 * circle. Cases without a solution come back empty.
 */
#include "tangentes.h"

#include "geometria_plana.h"

using namespace engine;

namespace {

// Compares places on a grid of one centimetre, not distances: 0.006 m and 0.014 m both round to 1
// and count as the same, while 0.014 m and 0.016 m round to 1 and 2 and do not.
bool mismoCentimetro(Point a, Point b) {
    const auto same = [](double v, double w) { return std::nearbyint(v / 0.01_m) == std::nearbyint(w / 0.01_m); };
    return same(a.x, b.x) && same(a.y, b.y);
}

} // namespace

std::optional<std::pair<Point, Point>> BisectrizDosLineas(const Line &a, const Line &b) {
    const std::optional<Point> corner = CorteDosRectas(a.start, a.end, b.start, b.end);
    if (!corner) return {};
    const auto ordered = [&](const Line &line) { // from its near to its far end
        return distance(*corner, line.end) < distance(*corner, line.start) ? Line{line.end, line.start} : line;
    };
    const Line first = ordered(a), second = ordered(b);
    // Two points equally far from the corner, one along each line, form an isosceles triangle with
    // it, so the middle of its base lies on the bisector.
    const Point ahead = midpoint(PuntoADistancia(*corner, first.end, 5.0_m), PuntoADistancia(*corner, second.end, 5.0_m));
    // Near ends that coincide span no line that could be cut, so the shared end itself is taken.
    const std::optional<Point> near = mismoCentimetro(first.start, second.start)
                                          ? first.start
                                          : CorteDosRectas(*corner, ahead, first.start, second.start);
    const std::optional<Point> far = CorteDosRectas(*corner, ahead, first.end, second.end);
    if (!near || !far) return {};
    return std::pair{Point{near->x, near->y}, *far};
}

std::optional<Circle> CirculoTresTangentes(const Line &a, const Line &b, const Line &c) {
    const auto meet = [](const Line &l, const Line &m) {
        return CorteDosRectas(l.start, l.end, m.start, m.end).has_value();
    };
    // The middle one must meet both others.
    const Line *order[] = {&a, &b, &c};
    // If a and b are parallel, the order becomes a, c, b; if b and c are, it becomes b, a, c.
    // Parallel a and c may stay at the two ends.
    if (!meet(a, b))
        std::swap(order[1], order[2]);
    else if (!meet(b, c))
        std::swap(order[0], order[1]);
    if (!meet(*order[0], *order[1]) || !meet(*order[1], *order[2])) return {};
    const auto first = BisectrizDosLineas(*order[0], *order[1]), second = BisectrizDosLineas(*order[1], *order[2]);
    if (!first || !second) return {};
    const auto centre = CorteDosRectas(first->first, first->second, second->first, second->second);
    if (!centre) return {};
    // Any of the three lines would do, as a point on both bisectors is equally far from them all.
    // Three lines through one point give a radius of 0 and no circle.
    const double radius = DistanciaPuntoRecta(c.start, c.end, *centre);
    return radius > 0.0001_m ? std::optional(Circle{*centre, radius}) : std::nullopt;
}

std::vector<Line> TangentesDosCirculos(Circle a, Circle b, Tangentes which) {
    const double far = distance(a.centre, b.centre);
    // Circles that touch, overlap or hold one another end here, which also keeps the quotient for
    // acos between 0 and 1.
    if (!(a.radius + b.radius < far)) return {};
    // With the larger circle first, the difference of the radii is not negative. Radii 3 and 1
    // with centres 5 apart turn by acos(2/5), about 66°, for outer tangents and by acos(4/5),
    // about 37°, for inner ones.
    if (a.radius < b.radius) std::swap(a, b);
    const bool inner = which == Tangentes::Interiores;
    // Square to a tangent, both radii run the same way, or against each other for inner ones.
    const double turn = std::acos((inner ? a.radius + b.radius : a.radius - b.radius) / far),
                 along = angle(a.centre, b.centre);
    std::vector<Line> lines;
    for (const double side : {turn, -turn})
        lines.push_back({polar(Point{a.centre.x, a.centre.y}, along + side, a.radius),
                         polar(Point{b.centre.x, b.centre.y}, along + side + (inner ? pi : 0), b.radius)});
    return lines;
}
