#include "geometria_plana.h"

using namespace engine;

namespace {

// From a cross product of directions as they are, in square metres.
bool paralelas(double turn) {
    return !(std::abs(turn) >= 1e-5 * 1.0_m * 1.0_m);
}

// Equal when cut to a tenth of a thousandth.
bool mismaCelda(double a, double b) {
    return std::trunc(a * 10000) == std::trunc(b * 10000);
}

Recta recta(Point a, Point b, Trazado which) {
    const Point run = b - a;
    if ((which == Trazado::Recta ? run.x : run.y) == 0) return {-99, a.x, true};
    const double slope = which == Trazado::Recta ? run.y / run.x : -run.x / run.y;
    return {slope, a.y - slope * a.x, std::abs(slope) > 500};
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

bool PuntosCasiIguales(Point a, Point b) {
    // A point that was reckoned anew differs by more than the smallest steps when it lies far from the origin.
    const double rounding = 1e-13 + 4e-16 * std::max(std::abs(a.x), std::abs(a.y));
    return std::abs(a.x - b.x) < rounding && std::abs(a.y - b.y) < rounding;
}

double GradosARadianes(double degrees) {
    return degrees * 3.14159 / 180;
}

double AnguloPendiente(double dy, double dx) {
    return dx == 0 ? pi / 2 : std::atan(dy / dx);
}

Point GiraPunto(Point centre, Point p, double angle) {
    const double cosine = std::cos(angle), sine = std::sin(angle), x = p.x - centre.x, y = p.y - centre.y;
    return {centre.x + x * cosine - y * sine, centre.y + x * sine + y * cosine};
}

Point PuntoADistancia(Point from, Point towards, double d) {
    const double length = distance(from, towards), part = d / (length == 0 ? 0.0001 : length);
    return {from.x + (towards.x - from.x) * part, from.y + (towards.y - from.y) * part};
}

std::pair<Point, Point> PuntosPerpendiculares(Point a, Point b, double d) {
    constexpr double quarter = 1.570796327;
    const Point ahead = PuntoADistancia(a, b, d);
    Point left = GiraPunto(a, ahead, quarter), right = GiraPunto(a, ahead, -quarter);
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
    const double part = dot(p - a, run) / square;
    return {a.x + run.x * part, a.y + run.y * part};
}

double DistanciaPuntoRecta(Point a, Point b, Point p) {
    return distance(p, PiePerpendicular(a, b, p));
}

int LadoDeRecta(Point a, Point b, Point p) {
    const double side = cross(b - a, p - a);
    return paralelas(side) ? 0 : side > 0 ? 1 : -1;
}

bool PuntoEnSegmento(Point a, Point b, Point p, double margin) {
    const bool alongX = std::abs(b.x - a.x) > std::abs(b.y - a.y);
    const auto [from, to] = alongX ? std::minmax({a.x, b.x}) : std::minmax({a.y, b.y});
    const double at = alongX ? p.x : p.y;
    return at >= from - margin && at <= to + margin;
}

std::optional<Point> CorteDosRectas(Point a, Point b, Point c, Point d) {
    const Point first = a - b, second = d - c;
    const double turn = cross(first, second);
    if (paralelas(turn)) return {};
    const double part = cross(d - b, second) / turn;
    return Point{b.x + first.x * part, b.y + first.y * part};
}

std::optional<Point> CorteRectas(Point a, Point b, Point c, Point d) {
    const Recta across = RectaPorDosPuntos(a, b, Trazado::Perpendicular);
    const Point ahead = across.vertical ? Point{0, 2} : Point{10, 10 * across.pendiente};
    auto corte = CorteDosRectas(a, a + ahead, c, d);
    if (corte && !across.vertical && across.pendiente == 0) corte->y = a.y;
    return corte;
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
    const double away = (b.radius * b.radius - a.radius * a.radius + far * far) / (2 * far); // chord from b's centre
    const double half = std::sqrt(b.radius * b.radius - away * away);
    if (!(half > flat)) return one();
    const Point middle = PuntoADistancia(b.centre, a.centre, away);
    // Seen from the chord towards b's centre; along the centres when that lies on the chord.
    const Point towards = IgualReal(away, 0) ? middle + (b.centre - a.centre) : b.centre;
    const auto [left, right] = PuntosPerpendiculares(middle, towards, half);
    return {left, right};
}

Recta RectaPorDosPuntos(Point a, Point b, Trazado which) {
    const auto rounded = [](double v) { return std::nearbyint(v * 1e8) / 1e8; };
    return recta({rounded(a.x), rounded(a.y)}, {rounded(b.x), rounded(b.y)}, which);
}

Recta RectaPorDosPuntosMilesimas(Point a, Point b, Trazado which) {
    const auto cut = [](double v) { return std::trunc(v * 1000) / 1000; };
    return recta({cut(a.x), cut(a.y)}, {cut(b.x), cut(b.y)}, which);
}
