/*
 * Reckons with points, lines and circles in the plane: distances, perpendiculars, sides and
 * crossings. PuntoADistancia and the test for parallels carry much of the rest, so a change to
 * either moves the results of several others. Tolerances differ by purpose: some are lengths, one
 * is an area and one is a grid, and they can't be exchanged for each other.
 */
#include "geometria_plana.h"

#include "geometry/curves.h"

using namespace engine;

namespace {

// From a cross product of directions as they are, in square metres.
bool paralelas(double turn) {
    // Written as a negation so that a turn that is not a number also counts as parallel. Two
    // directions of 3 mm at right angles give 9e-6 square metres, which is below the limit, so
    // they count as parallel too.
    return !(std::abs(turn) >= 1e-5 * 1.0_m * 1.0_m);
}

// Equal when cut to a tenth of a thousandth.
bool mismaCelda(double a, double b) {
    // A grid, not a distance: 0.00011 and 0.00019 are equal, while 0.00019 and 0.00021 are not,
    // though they lie closer. Cutting goes towards zero, so −0.00005 and 0.00005 share a cell.
    return std::trunc(a * 10000) == std::trunc(b * 10000);
}

Point gira(Point centre, Point p, double angle) {
    const double cosine = std::cos(angle), sine = std::sin(angle), x = p.x - centre.x, y = p.y - centre.y;
    return {centre.x + x * cosine - y * sine, centre.y + x * sine + y * cosine};
}

} // namespace

bool IgualReal(double a, double b) {
    return std::abs(a - b) < 0.00001_m;
}

bool MismoPunto(Point a, Point b) {
    constexpr Longitud cerca = 0.0001_m;
    return std::abs(a.x - b.x) < cerca && std::abs(a.y - b.y) < cerca;
}

bool MismosExtremos(const Line &a, const Line &b) {
    return (MismoPunto(a.start, b.start) && MismoPunto(a.end, b.end)) ||
           (MismoPunto(a.start, b.end) && MismoPunto(a.end, b.start));
}

Point PuntoADistancia(Point from, Point towards, double d) {
    // When both points coincide the divisor is replaced to avoid dividing by zero; the differences
    // are zero as well, so the result is the starting point.
    const double length = distance(from, towards), part = d / (length == 0 ? 0.0001 : length);
    return {from.x + (towards.x - from.x) * part, from.y + (towards.y - from.y) * part};
}

std::pair<Point, Point> PuntosPerpendiculares(Point a, Point b, double d) {
    constexpr double quarter = 1.570796327;
    const Point ahead = PuntoADistancia(a, b, d);
    Point left = gira(a, ahead, quarter), right = gira(a, ahead, -quarter);
    // The rounded quarter turn leaves a tiny error, which is taken out for lines along an axis.
    // From (0, 0) towards (3, 0) at distance 1, the two points get x = 0 exactly.
    if (mismaCelda(a.x, b.x))
        left.y = right.y = a.y;
    else if (mismaCelda(a.y, b.y))
        left.x = right.x = a.x;
    return {left, right};
}

Point PiePerpendicular(Point a, Point b, Point p) {
    const Point run = b - a;
    const double square = dot(run, run);
    if (square == 0) return {a.x, p.y}; // taken as an upright line
    // Not held between 0 and 1, so the foot may lie beyond the ends: for (0, 0) to (4, 0) and p at
    // (6, 2) it is 24 / 16 = 1.5, which gives (6, 0).
    const double part = dot(p - a, run) / square;
    return {a.x + run.x * part, a.y + run.y * part};
}

double DistanciaPuntoRecta(Point a, Point b, Point p) {
    return distance(p, PiePerpendicular(a, b, p));
}

int LadoDeRecta(Point a, Point b, Point p) {
    const double side = cross(b - a, p - a);
    // The product is the distance from the line times the length of a–b, so the strip that counts
    // as on the line narrows as a–b grows: 0.01 mm for 1 m, 0.001 mm for 10 m.
    if (paralelas(side)) return 0;
    return side > 0 ? 1 : -1;
}

bool PuntoEnSegmento(Point a, Point b, Point p, double margin) {
    // Only the axis along which the segment is longer is compared, which keeps upright and level
    // segments from being judged by a range of nearly no width. A point off the line is not
    // noticed.
    const bool alongX = std::abs(b.x - a.x) > std::abs(b.y - a.y);
    const auto [from, to] = alongX ? std::minmax({a.x, b.x}) : std::minmax({a.y, b.y});
    const double at = alongX ? p.x : p.y;
    return at >= from - margin && at <= to + margin;
}

std::optional<Point> CorteDosRectas(Point a, Point b, Point c, Point d) {
    const Point first = a - b, second = d - c;
    const double turn = cross(first, second);
    if (paralelas(turn)) return {};
    // The share of the way from b to a. For (0, 0)–(4, 0) and (1, −1)–(1, 1) it is −6 / −8 = 0.75,
    // so the lines meet at (1, 0).
    const double part = cross(d - b, second) / turn;
    return Point{b.x + first.x * part, b.y + first.y * part};
}

std::vector<Point> CorteCirculos(const Circle &a, const Circle &b) {
    constexpr Longitud touching = 0.005_m, flat = 0.009_m;
    const double far = distance(a.centre, b.centre), sum = a.radius + b.radius, rest = std::abs(a.radius - b.radius);
    const auto one = [&] {
        return std::vector{a.radius > b.radius ? PuntoADistancia(a.centre, b.centre, a.radius)
                                               : PuntoADistancia(b.centre, a.centre, b.radius)};
    };
    if (std::abs(far - sum) < touching || std::abs(far - rest) < touching) return one();
    if (!(far < sum && far > rest)) return {};
    // Two circles of radius 5 whose centres are 6 apart give 36 / 12 = 3, and half the chord is
    // √(25 − 9) = 4.
    const double away = (b.radius * b.radius - a.radius * a.radius + far * far) / (2 * far); // chord from b's centre
    const double half = std::sqrt(b.radius * b.radius - away * away);
    // A chord this short counts as a touch, so callers don't get two points that nearly coincide.
    if (!(half > flat)) return one();
    const Point middle = PuntoADistancia(b.centre, a.centre, away);
    // Seen from the chord towards b's centre; along the centres when that lies on the chord.
    const Point towards = IgualReal(away, 0) ? middle + (b.centre - a.centre) : b.centre;
    const auto [left, right] = PuntosPerpendiculares(middle, towards, half);
    return {left, right};
}

Posicion PuntoInteriorFigura(const Shape &figure, Point p) {
    Shape closed = figure;
    if (auto *polyline = std::get_if<Polyline>(&closed))
        polyline->closed = true;
    else if (!std::holds_alternative<Circle>(figure))
        return Posicion::Fuera;
    // The edge is asked first, because a point within 0.01 mm of it could come out on either side
    // of the test for inside.
    const auto edge = curves::nearest(closed, p);
    if (edge && IgualReal(edge->distance, 0)) return Posicion::Borde;
    return curves::inside(closed, p) ? Posicion::Dentro : Posicion::Fuera;
}
