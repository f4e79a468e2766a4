// The outline of faces around a junction, opened and closed.
#include "uniones.h"

#include "geometria_plana.h"
#include "geometry/curves.h"

#include <optional>

using namespace engine;

namespace {

constexpr double cerca = 0.0001; // as close as two points that count as one

// One end of one face: a corner of the outline.
struct Esquina {
    std::size_t muro = 0;
    int cara = 0, extremo = 0;
    friend bool operator==(const Esquina &, const Esquina &) = default;
};

Point &punta(Line &cara, int extremo) {
    return extremo ? cara.end : cara.start;
}
Point punta(const Line &cara, int extremo) {
    return extremo ? cara.end : cara.start;
}

double largo(const Line &cara) {
    return distance(cara.start, cara.end);
}

Point unidad(Point v) {
    const double size = length(v);
    return size > 0 ? v * (1 / size) : Point{};
}

Point direccion(const Muro &muro) { // a piece at a corner may have one face without length
    const Line &cara = largo(muro.caras[0]) < largo(muro.caras[1]) ? muro.caras[1] : muro.caras[0];
    return unidad(cara.end - cara.start);
}

std::optional<Point> corte(const Line &a, const Line &b) {
    const Point u = unidad(a.end - a.start), v = unidad(b.end - b.start);
    const double turn = cross(u, v);
    if (std::abs(turn) < 1e-6) return {};
    const Point p = a.start + u * (cross(b.start - a.start, v) / turn);
    return Point{p.x, p.y};
}

Point pie(const Line &recta, Point p) {
    const Point foot = PiePerpendicular(recta.start, recta.end, p);
    return {foot.x, foot.y};
}

double fuera(const Line &recta, Point p) {
    return distance(pie(recta, p), p);
}
bool sobre(const Line &recta, Point p) {
    return fuera(recta, p) < cerca;
}

class Nudo {
public:
    explicit Nudo(Muros &todos) : muros(todos) {}

    void une(std::size_t cual, int extremo, Point lugar);
    void suelta(std::size_t cual, int extremo);
    void funde(Esquina a, Esquina b);

private:
    Line &cara(const Esquina &e) { return muros[e.muro].caras[e.cara]; }
    Point &en(const Esquina &e) { return punta(cara(e), e.extremo); }
    Point haciaDentro(const Esquina &e) { return unidad(punta(cara(e), 1 - e.extremo) - en(e)); }
    double dentro(const Esquina &e, Point p) { return dot(p - en(e), haciaDentro(e)); } // how far along, from that end
    static Esquina otroExtremo(Esquina e) { return {e.muro, e.cara, 1 - e.extremo}; }
    static Esquina otraCara(Esquina e) { return {e.muro, 1 - e.cara, e.extremo}; }

    std::vector<Esquina> queAcabanEn(Point p);
    std::optional<Esquina> vecina(const Esquina &e, Point afuera);
    Point sale(Point p);
    std::optional<Esquina> llegada(Point lugar);
    Point haciaAfuera(const Esquina &e);
    bool cerrada(const Esquina &e) const { return muros[e.muro].cerrado[e.extremo]; }
    bool libre(const Esquina &e) {
        const Esquina across = otraCara(e);
        return !cerrada(e) && !vecina(e, haciaAfuera(e)) && !vecina(across, haciaAfuera(across));
    }
    Esquina siguiente(const Esquina &e);

    // Where a face of the new wall meets the outline, and the end of the met face that comes to lie there.
    struct Encuentro {
        std::optional<Esquina> donde{};
        Point punto{};
        std::vector<Esquina> pasadas{}; // faces that the new wall covers whole
    };
    Encuentro sigue(const Line &nueva, Esquina salida);
    bool rodea(Point lugar, int extremo);
    void parte(const Esquina &e, std::array<Point, 2> bocas);
    bool masViejo(std::size_t a, std::size_t b) const;

    Muros &muros;
    std::size_t nuevo = 0;
    Point rumbo{}; // from the junction along the new wall
};

// The ends at a point, those of the new wall and faces without length left out.
std::vector<Esquina> Nudo::queAcabanEn(Point p) {
    std::vector<Esquina> found;
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (int k = 0; k < 2 && m != nuevo && !muros[m].borrado; ++k)
            for (int e = 0; e < 2; ++e)
                if (const Esquina esquina{m, k, e}; largo(cara(esquina)) > cerca && MismoPunto(en(esquina), p))
                    found.push_back(esquina);
    return found;
}

Point Nudo::haciaAfuera(const Esquina &e) {
    const Point along = direccion(muros[e.muro]), other = muros[e.muro].caras[1 - e.cara].start;
    const Point left{-along.y, along.x};
    return cross(along, other - cara(e).start) > 0 ? left * -1 : left;
}

// The face of another wall that goes on from this end: the first one when turning from this face through the outside.
std::optional<Esquina> Nudo::vecina(const Esquina &e, Point afuera) {
    const Point from = haciaDentro(e);
    const double side = cross(from, afuera) > 0 ? 1 : -1;
    std::optional<Esquina> best;
    double least = 0;
    for (const Esquina &other : queAcabanEn(en(e))) {
        if (other.muro == e.muro) continue;
        const Point to = haciaDentro(other);
        const double turn = normalAngle(side * std::atan2(cross(from, to), dot(from, to)));
        if (!best || turn < least) best = other, least = turn;
    }
    return best;
}

// What the outline goes on with behind the end of a face: the neighbour there, or the one that shares the wall's other
// corner (a thinner wall in line), or round the free end to the other face.
Esquina Nudo::siguiente(const Esquina &e) {
    if (const auto next = vecina(e, haciaAfuera(e))) return *next;
    const Esquina across = otraCara(e);
    if (const auto next = vecina(across, haciaAfuera(across))) return otraCara(*next);
    return across;
}

// Where the new wall comes out of those that it starts in: the user may give a point on their far face, or between
// both.
Point Nudo::sale(Point p) {
    constexpr double longest = 4; // thicknesses inside a wall; what goes on longer runs along it
    double nearest = 0;
    bool inside = false;
    const auto cross = [&](const Line &edge, Point outwards, double thickness) {
        const auto x = corte({p, p + rumbo}, edge);
        const double far = x ? dot(*x - p, rumbo) : 0;
        if (far < cerca || far > longest * thickness || !PuntoEnSegmento(edge.start, edge.end, *x)) return;
        if (nearest > 0 && far >= nearest) return;
        nearest = far;
        inside = dot(outwards, rumbo) > 0;
    };
    for (std::size_t m = 0; m < muros.size(); ++m) {
        if (m == nuevo || muros[m].borrado) continue;
        const auto &[a, b] = muros[m].caras;
        const double thickness = std::max(fuera(a, b.start), fuera(b, a.start));
        for (int i = 0; i < 2; ++i) {
            cross(muros[m].caras[i], haciaAfuera({m, i, 0}), thickness);
            if (const Esquina end{m, 0, i}; libre(end))
                cross({en(end), en(otraCara(end))}, haciaDentro(end) * -1, thickness);
        }
    }
    return inside ? p + rumbo * nearest : p;
}

// The face at which the new wall arrives: one that looks towards it, the first on its way.
std::optional<Esquina> Nudo::llegada(Point lugar) {
    std::optional<Esquina> best;
    double farthest = 0;
    for (std::size_t m = 0; m < muros.size(); ++m) {
        if (m == nuevo || muros[m].borrado || !ContieneMuro(muros[m], lugar)) continue;
        for (int k = 0; k < 2; ++k) {
            const Esquina e{m, k, 0};
            const double size = largo(cara(e));
            if (size < cerca || dot(haciaAfuera(e), rumbo) < 1e-3) continue;
            const auto a = corte(muros[nuevo].caras[0], cara(e)), b = corte(muros[nuevo].caras[1], cara(e));
            if (!a || !b) continue;
            const auto [from, to] = std::minmax({dentro(e, *a), dentro(e, *b)});
            const double first = std::max(from, 0.0), last = std::min(to, size);
            if (last - first < -cerca) continue;
            const Point middle = en(e) + haciaDentro(e) * ((first + last) / 2);
            const double far = dot(middle - lugar, rumbo) + (last - first > cerca ? 1e6 : 0); // a touch counts last
            if (!best || far > farthest) best = e, farthest = far;
        }
    }
    return best;
}

// Follows the outline over the given end, for as long as the new face passes by.
Nudo::Encuentro Nudo::sigue(const Line &nueva, Esquina salida) {
    const Point first = *corte(nueva, cara(salida));
    Encuentro met{otroExtremo(salida), first};
    if (dentro(salida, first) > cerca || cerrada(salida)) return met;
    const double farthest = 10 * distance(muros[nuevo].caras[0].start, muros[nuevo].caras[1].start);
    for (std::size_t steps = 0; steps < muros.size(); ++steps) {
        const Esquina next = siguiente(salida);
        const auto there = sobre(nueva, en(next)) ? std::optional(en(next)) : corte(nueva, cara(next));
        if (!there || distance(*there, en(next)) > farthest + largo(cara(next))) break; // it runs beside that face
        if (dentro(next, *there) < largo(cara(next)) + cerca || next.muro == salida.muro)
            return {next, *there, met.pasadas};
        met.pasadas.push_back(next);
        salida = otroExtremo(next);
    }
    return {{}, first, {}};
}

// Cuts a wall in two where the new one ends at its face. The other face is cut opposite, or at its end when the new
// wall arrives beyond it: a piece at a corner.
void Nudo::parte(const Esquina &e, std::array<Point, 2> bocas) {
    Muro &muro = muros[e.muro];
    const Line other = muro.caras[1 - e.cara];
    const Point along = direccion(muro);
    if (dot(bocas[1] - bocas[0], along) < 0) std::swap(bocas[0], bocas[1]);
    const auto past = [&](Point end, Point p) { return dot(p - end, along); };
    Point cut = largo(other) > cerca ? pie(other, bocas[0]) : other.start;
    if (past(other.end, bocas[1]) > -cerca)
        cut = other.end;
    else if (past(other.start, bocas[0]) < cerca)
        cut = other.start;

    Muro before = muro, after = muro;
    before.cerrado[1] = after.cerrado[0] = false;
    before.caras[e.cara].end = bocas[0];
    after.caras[e.cara].start = bocas[1];
    before.caras[1 - e.cara].end = after.caras[1 - e.cara].start = cut;
    if (cut == other.start && cut != other.end) std::swap(before, after); // the larger piece stays the wall it was
    after.ids = {};
    after.modelo = muro.ids[e.cara] ? muro.ids[e.cara] : muro.modelo;
    muro = before;
    muros.push_back(after);
}

// From the free end of a wall the new one makes a corner with it, at any angle: each of its faces meets the one that is
// next when turning from it around the junction. Several walls may end there without touching, in line on one axis.
bool Nudo::rodea(Point lugar, int extremo) {
    const auto turn = [&](Point to) { return normalAngle(std::atan2(cross(rumbo, to), dot(rumbo, to))); };
    std::optional<Esquina> next, last; // to the left and to the right of the new wall
    for (std::size_t m = 0; m < muros.size(); ++m) {
        if (m == nuevo || muros[m].borrado || !ContieneMuro(muros[m], lugar)) continue;
        bool atEnd = false;
        for (int end = 0; end < 2; ++end) {
            const Esquina e{m, 0, end};
            const Line edge{en(e), en(otraCara(e))};
            if (!sobre(edge, lugar)) continue;
            atEnd = true;
            if (!libre(e)) return false;
            const Point away = direccion(muros[m]) * (end ? -1 : 1);
            // Each wall shows its right face to the one that comes before it, and its left face to the one after.
            const bool otherLeft = cross(away, edge.end - edge.start) > 0;
            const Esquina right{m, !otherLeft, end}, left{m, otherLeft, end};
            const auto heading = [&](const Esquina &c) {
                return turn(direccion(muros[c.muro]) * (c.extremo ? -1 : 1));
            };
            if (!next || turn(away) < heading(*next)) next = right;
            if (!last || turn(away) > heading(*last)) last = left;
        }
        if (!atEnd) return false;
    }
    if (!next) return false;
    auto &news = muros[nuevo].caras;
    const bool otherLeft = cross(rumbo, news[1].start - news[0].start) > 0;
    for (const auto &[face, corner] : {std::pair{&news[otherLeft], *next}, std::pair{&news[!otherLeft], *last}}) {
        if (const auto met = corte(*face, cara(corner)))
            en(corner) = punta(*face, extremo) = *met;
        else
            punta(*face, extremo) = pie(*face, en(corner)); // in line: it begins where the other ends
    }
    return true;
}

void Nudo::une(std::size_t cual, int extremo, Point lugar) {
    nuevo = cual;
    rumbo = direccion(muros[cual]) * (extremo ? -1 : 1);
    const auto set = [&](int k, Point p) { punta(muros[nuevo].caras[k], extremo) = p; };
    const auto there = [&](const Muro &muro) {
        return &muro != &muros[cual] && !muro.borrado && ContieneMuro(muro, lugar);
    };
    if (std::ranges::none_of(muros, there) || rodea(lugar, extremo)) return;
    const Point out = sale(lugar);
    if (!MismoPunto(out, lugar) && rodea(out, extremo)) return;
    const std::optional<Esquina> met = llegada(out);
    if (!met) return;

    const std::array<Line, 2> news = muros[nuevo].caras;
    std::array<Point, 2> hits{*corte(news[0], cara(*met)), *corte(news[1], cara(*met))};
    // The face that hits nearer to the first end is followed over that end, the other one over the second.
    const bool crossed = dentro(*met, hits[0]) > dentro(*met, hits[1]);
    const std::array<Esquina, 2> exits{Esquina{met->muro, met->cara, crossed}, Esquina{met->muro, met->cara, !crossed}};
    for (int k = 0; k < 2; ++k)
        if (cerrada(exits[k]) && dentro(exits[k], hits[k]) < -cerca) return; // it runs into an opening
    const std::array<Encuentro, 2> found{sigue(news[0], exits[0]), sigue(news[1], exits[1])};

    for (int k = 0; k < 2; ++k)
        set(k, found[k].punto);
    for (int k = 0; k < 2; ++k)
        if (!found[k].donde && found[1 - k].donde && MismoPunto(found[1 - k].punto, en(exits[k]))) {
            en(exits[k]) = found[k].punto; // beside a corner: the met face goes on and closes the new end
            return;
        }
    const auto &[first, second] = found;
    if (!first.donde || !second.donde ||
        (first.donde->muro == second.donde->muro && first.donde->cara == second.donde->cara))
        return parte(first.donde.value_or(*met), {first.punto, second.punto});
    for (const Encuentro &side : found) {
        for (const Esquina &covered : side.pasadas)
            en(covered) = en(otroExtremo(covered)) = side.punto;
        en(*side.donde) = side.punto;
    }
    if (first.donde->muro != met->muro && second.donde->muro != met->muro) // covered whole
        en(*met) = en(otroExtremo(*met)) = first.punto;
}

void Nudo::suelta(std::size_t cual, int extremo) {
    nuevo = cual;
    const auto longest = [&](Point p) {
        std::optional<Esquina> best;
        for (const Esquina &e : queAcabanEn(p))
            if (!best || largo(cara(e)) > largo(cara(*best))) best = e;
        return best;
    };
    const std::array<Line, 2> gone = muros[cual].caras;
    std::optional<Esquina> a = longest(punta(gone[0], extremo)), b = longest(punta(gone[1], extremo));
    if (!a || !b) return;
    if (a->muro == b->muro) { // the only other one: it gets the square end that it was drawn with
        if (a->cara == b->cara || a->extremo != b->extremo) return;
        auto &left = muros[a->muro].caras;
        const auto corner = corte(left[0], gone[0]);
        if (!corner) return;
        punta(left[0], a->extremo) = *corner;
        punta(left[1], a->extremo) = pie(left[1], *corner);
        return;
    }
    if (!sobre(cara(*a), en(*b)) || !sobre(cara(*a), en(otroExtremo(*b)))) {
        if (const auto corner = corte(cara(*a), cara(*b))) en(*a) = en(*b) = *corner;
        return;
    }
    if (MismoPunto(en(otraCara(*a)), en(otraCara(*b)))) return funde(*a, *b);
    const Esquina older = masViejo(a->muro, b->muro) ? *a : *b; // a wall on the other side still divides them
    en(*a) = en(*b) = pie(cara(older), en(otraCara(older)));
}

bool Nudo::masViejo(std::size_t a, std::size_t b) const {
    const Id first = muros[a].ids[0], second = muros[b].ids[0];
    return first && (!second || first < second);
}

// Both are corners on one line. The older wall goes on to the far end of the other.
void Nudo::funde(Esquina a, Esquina b) {
    if (masViejo(b.muro, a.muro)) std::swap(a, b);
    en(otraCara(a)) = en(otroExtremo(otraCara(b)));
    en(a) = en(otroExtremo(b));
    muros[b.muro].borrado = true;
}

} // namespace

Muro MuroSobre(const Line &trazo, double grueso, Lado lado) {
    const Point along = unidad(trazo.end - trazo.start), left = Point{-along.y, along.x} * grueso;
    const auto moved = [&](double by) {
        const Point to = left * by;
        return Line{{trazo.start.x + to.x, trazo.start.y + to.y}, {trazo.end.x + to.x, trazo.end.y + to.y}};
    };
    if (lado == Lado::Eje) return {{moved(-0.5), moved(0.5)}};
    return {{moved(0), moved(lado == Lado::Izquierda ? 1 : -1)}};
}

bool ContieneMuro(const Muro &muro, Point p) {
    const auto &[a, b] = muro.caras;
    const std::array<Point, 4> corners{a.start, a.end, b.end, b.start};
    const double side = cross(direccion(muro), b.start - a.start) > 0 ? 1 : -1;
    for (int i = 0; i < 4; ++i) {
        const Point from = corners[i], edge = unidad(corners[(i + 1) % 4] - from);
        if (side * cross(edge, p - from) < -cerca) return false;
    }
    return true;
}

Muros Une(Muros muros, Extremo extremo, Point lugar) {
    Nudo(muros).une(extremo.muro, extremo.cual, lugar);
    return muros;
}

Muros Suelta(Muros muros, Extremo extremo) {
    Nudo(muros).suelta(extremo.muro, extremo.cual);
    return muros;
}

Muros Funde(Muros muros, Extremo uno, Extremo otro) {
    const Line &line = muros[uno.muro].caras[0];
    const auto &[a, b] = muros[otro.muro].caras;
    const int opposite = fuera(line, b.start) < fuera(line, a.start);
    Nudo(muros).funde({uno.muro, 0, uno.cual}, {otro.muro, opposite, otro.cual});
    return muros;
}
