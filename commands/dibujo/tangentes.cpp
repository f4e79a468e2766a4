/*
 * Computes bisectors, the circle that touches three lines, and the common tangents of two circles,
 * from shapes alone and without touching a document. The circle builds on the bisectors: two of
 * them cross at its centre, and the distance from there to a line is its radius. The tangents come
 * directly from the angle between the line of centres and the radii at the touching points. Cases
 * without a solution come back as an empty optional or an empty vector, which callers must test.
 */
#include "dibujo/tangentes.h"

#include "geometria_plana.h"

using namespace engine;

namespace {

// Compares after rounding to whole centimetres, not by distance: 0.6 cm and 1.4 cm both round to 1
// and match, while 1.4 cm and 1.6 cm do not.
bool mismoCentimetro(Point a, Point b) {
    const auto igual = [](double v, double w) { return std::nearbyint(v / 0.01_m) == std::nearbyint(w / 0.01_m); };
    return igual(a.x, b.x) && igual(a.y, b.y);
}

} // namespace

// With both ends equally far, the start is returned.
Point ExtremoLejano(const Line &linea, Point punto) {
    return distance(punto, linea.start) < distance(punto, linea.end) ? linea.end : linea.start;
}

std::optional<std::pair<Point, Point>> BisectrizDosLineas(const Line &a, const Line &b) {
    const std::optional<Point> vertice = CorteDosRectas(a.start, a.end, b.start, b.end);
    if (!vertice) return {};
    // Turns a line so that its end is the one farther from the crossing point; the steps below
    // rely on that.
    const auto desdeCerca = [&](const Line &linea) { // from its near to its far end
        const bool alReves = distance(*vertice, linea.end) < distance(*vertice, linea.start);
        return alReves ? Line{linea.end, linea.start} : linea;
    };
    const Line primera = desdeCerca(a), segunda = desdeCerca(b);
    // Points equally far from the corner on both sides have their midpoint on the bisector. The 5
    // m only set how far out this is measured.
    const Point enMedio =
        midpoint(PuntoADistancia(*vertice, primera.end, 5.0_m), PuntoADistancia(*vertice, segunda.end, 5.0_m));
    // Near ends that coincide span no line to cross, so the shared corner is taken itself.
    const std::optional<Point> cercano = mismoCentimetro(primera.start, segunda.start)
                                             ? primera.start
                                             : CorteDosRectas(*vertice, enMedio, primera.start, segunda.start);
    const std::optional<Point> lejano = CorteDosRectas(*vertice, enMedio, primera.end, segunda.end);
    if (!cercano || !lejano) return {};
    return std::pair{Point{cercano->x, cercano->y}, *lejano};
}

std::optional<Circle> CirculoTresTangentes(const Line &a, const Line &b, const Line &c) {
    const auto seCortan = [](const Line &l, const Line &m) {
        return CorteDosRectas(l.start, l.end, m.start, m.end).has_value();
    };
    // The middle one must meet both others.
    const Line *orden[] = {&a, &b, &c};
    // If a and b are parallel, c moves to the middle; if b and c are, a does. If only a and c are,
    // b already stands there.
    if (!seCortan(a, b))
        std::swap(orden[1], orden[2]);
    else if (!seCortan(b, c))
        std::swap(orden[0], orden[1]);
    // After the swap this fails only when no line meets both others, as with three parallels.
    if (!seCortan(*orden[0], *orden[1]) || !seCortan(*orden[1], *orden[2])) return {};
    const auto primera = BisectrizDosLineas(*orden[0], *orden[1]), segunda = BisectrizDosLineas(*orden[1], *orden[2]);
    if (!primera || !segunda) return {};
    const auto centro = CorteDosRectas(primera->first, primera->second, segunda->first, segunda->second);
    if (!centro) return {};
    // The centre is equally far from all three lines, so c serves as well as the others. A radius
    // near 0 means that they meet in one point.
    const double radio = DistanciaPuntoRecta(c.start, c.end, *centro);
    return radio > 0.0001_m ? std::optional(Circle{*centro, radio}) : std::nullopt;
}

std::vector<Line> TangentesDosCirculos(Circle a, Circle b, Tangentes cuales) {
    const double separacion = distance(a.centre, b.centre);
    // Circles that touch, overlap or lie one inside the other end here, so the quotient for the
    // arc cosine below stays under 1.
    if (!(a.radius + b.radius < separacion)) return {};
    // From here on `a` is the larger circle, so the lines start on it in whatever order the two
    // were passed.
    if (a.radius < b.radius) std::swap(a, b);
    const bool interiores = cuales == Tangentes::Interiores;
    // Square to a tangent, both radii run the same way, or against each other for inner ones.
    const double giro = std::acos((interiores ? a.radius + b.radius : a.radius - b.radius) / separacion),
                 rumbo = angle(a.centre, b.centre);
    std::vector<Line> lineas;
    // One tangent on each side of the line of centres. Radii 2 and 1 at a distance of 6 give
    // acos(3 / 6) = 60° for inner ones: they touch the first circle at 60° and -60° from that
    // line, the second at 240° and 120°.
    for (const double lado : {giro, -giro})
        lineas.push_back({polar(Point{a.centre.x, a.centre.y}, rumbo + lado, a.radius),
                          polar(Point{b.centre.x, b.centre.y}, rumbo + lado + (interiores ? pi : 0), b.radius)});
    return lineas;
}
