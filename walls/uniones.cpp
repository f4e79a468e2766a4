// The outline of faces around a junction, opened for a wall and closed behind it.
#include "uniones.h"

#include "contorno.h"
#include "geometria_plana.h"

using namespace engine;

namespace {

bool masViejo(const Muro &a, const Muro &b) {
    return a.ids[0] && (!b.ids[0] || a.ids[0] < b.ids[0]);
}

// A piece between the end of a face and a point beside it, with nothing opposite but the wall's other corner.
Muro escalon(const Muros &muros, const Esquina &desde, Point hasta) {
    const Muro &muro = muros[desde.muro];
    const auto end = [&](int k) { return desde.extremo ? muro.caras[k].end : muro.caras[k].start; };
    const Point opposite = end(1 - desde.cara);
    return {.caras = {Line{end(desde.cara), hasta}, Line{opposite, opposite}},
            .modelo = muro.ids[0] ? muro.ids[0] : muro.modelo};
}

// Both are corners on one line. The older wall goes on to the far end of the other.
void funde(Muros &muros, const Contorno &contorno, Esquina a, Esquina b) {
    if (masViejo(muros[b.muro], muros[a.muro])) std::swap(a, b);
    contorno.en(a.otraCara()) = contorno.en(b.otroExtremo().otraCara());
    contorno.en(a) = contorno.en(b.otroExtremo());
    muros[b.muro].borrado = true;
}

class Apertura {
public:
    Apertura(Muros &todos, Extremo fin)
        : muros(todos), extremo(fin), contorno(todos, fin.muro), news(todos[fin.muro].caras),
          rumbo(direccion(todos[fin.muro]) * (fin.cual ? -1 : 1)) {}

    void une(Point lugar);

private:
    // Where a face of the new wall meets the outline, and the end of the met face that comes to lie there.
    struct Encuentro {
        std::optional<Esquina> donde{};
        Point punto{};
        std::vector<Esquina> pasadas{}; // faces that the new wall covers whole
    };

    bool estaDentro(Point lugar) const;
    bool rodea(Point lugar);
    std::optional<Esquina> llegada(Point lugar) const;
    void abre(const Esquina &cara);
    Encuentro sigue(const Line &nueva, Esquina por) const;
    void parte(const Esquina &cara, std::array<Point, 2> bocas);
    void acaba(int cara, Point p) { contorno.en({extremo.muro, cara, extremo.cual}) = p; }

    Muros &muros;
    const Extremo extremo;
    const Contorno contorno;
    const std::array<Line, 2> news; // the faces of the new wall as they were drawn
    const Point rumbo;              // from the junction along it
};

void Apertura::une(Point lugar) {
    if (!estaDentro(lugar) || rodea(lugar)) return;
    // The user may have given a point on the far face of a wall, or between both; longer ways inside run along it.
    const std::optional<Point> out = contorno.salida(lugar, rumbo, 4);
    if (out && rodea(*out)) return;
    if (const auto met = llegada(out.value_or(lugar))) abre(*met);
}

bool Apertura::estaDentro(Point lugar) const {
    for (std::size_t m = 0; m < muros.size(); ++m)
        if (contorno.cuenta(m) && ContieneMuro(muros[m], lugar)) return true;
    // In the middle of a junction one is in none of its walls.
    constexpr double anyLength = 1e9;
    const Point aside{-rumbo.y, rumbo.x};
    return contorno.salida(lugar, rumbo, anyLength) &&
           (contorno.salida(lugar, aside, anyLength) || contorno.salida(lugar, aside * -1, anyLength));
}

// From the free end of a wall the new one makes a corner with it, at any angle: each of its faces meets the one that is
// next when turning from it around the junction. Several walls may end there without touching, in line on one axis.
bool Apertura::rodea(Point lugar) {
    std::optional<Esquina> next, last; // to the left and to the right of the new wall
    double least = 0, most = 0;
    for (std::size_t m = 0; m < muros.size(); ++m) {
        if (!contorno.cuenta(m) || !ContieneMuro(muros[m], lugar)) continue;
        bool atEnd = false;
        for (int end = 0; end < 2; ++end) {
            const Esquina e{m, 0, end};
            const Line edge{contorno.en(e), contorno.en(e.otraCara())};
            if (!sobre(edge, lugar)) continue;
            if (!contorno.libre(e)) return false;
            atEnd = true;
            const Point away = direccion(muros[m]) * (end ? -1 : 1);
            const double turn = normalAngle(std::atan2(cross(rumbo, away), dot(rumbo, away)));
            // Each wall shows its right face to the one that comes before it, and its left face to the one after.
            const bool otherLeft = cross(away, edge.end - edge.start) > 0;
            if (!next || turn < least) next = Esquina{m, !otherLeft, end}, least = turn;
            if (!last || turn > most) last = Esquina{m, otherLeft, end}, most = turn;
        }
        if (!atEnd) return false;
    }
    if (!next) return false;
    const bool otherLeft = cross(rumbo, news[1].start - news[0].start) > 0;
    std::vector<Muro> steps;
    for (const auto &[face, corner] : {std::pair<int, Esquina>{otherLeft, *next}, {!otherLeft, *last}}) {
        if (const auto met = corte(news[face], contorno.cara(corner))) {
            acaba(face, contorno.en(corner) = *met);
            continue;
        }
        // In line it begins where the other ends; a piece closes the step between walls of different thickness.
        const Point from = contorno.en(corner), to = pie(news[face], from);
        acaba(face, to);
        if (!MismoPunto(from, to)) steps.push_back(escalon(muros, corner, to));
    }
    muros.insert(muros.end(), steps.begin(), steps.end());
    return true;
}

// The face at which the new wall arrives: one that looks towards it, the first on its way.
std::optional<Esquina> Apertura::llegada(Point lugar) const {
    std::optional<Esquina> best;
    double farthest = 0;
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (int k = 0; k < 2 && contorno.cuenta(m) && ContieneMuro(muros[m], lugar); ++k) {
            const Esquina e{m, k, 0};
            const Line &face = contorno.cara(e);
            if (MismoPunto(face.start, face.end) || dot(contorno.haciaAfuera(e), rumbo) < 1e-3) continue;
            const auto a = corte(news[0], face), b = corte(news[1], face);
            if (!a || !b) continue;
            const auto [from, to] = std::minmax({contorno.avance(e, *a), contorno.avance(e, *b)});
            const double first = std::max(from, 0.0), last = std::min(to, largo(face));
            if (last - first < -cerca) continue;
            const Point middle = face.start + contorno.haciaDentro(e) * ((first + last) / 2);
            const double far = dot(middle - lugar, rumbo) + (last - first > cerca ? 1e6 : 0); // a touch counts last
            if (!best || far > farthest) best = e, farthest = far;
        }
    return best;
}

void Apertura::abre(const Esquina &cara) {
    const std::array<Point, 2> hits{*corte(news[0], contorno.cara(cara)), *corte(news[1], contorno.cara(cara))};
    // The face that hits nearer to the first end is followed over that end, the other one over the second.
    const Esquina first{cara.muro, cara.cara, 0};
    const bool crossed = contorno.avance(first, hits[0]) > contorno.avance(first, hits[1]);
    const std::array<Esquina, 2> ends{crossed ? first.otroExtremo() : first, crossed ? first : first.otroExtremo()};
    std::array<Encuentro, 2> met;
    for (int k = 0; k < 2; ++k) {
        if (contorno.cerrada(ends[k]) && contorno.avance(ends[k], hits[k]) < -cerca) return; // into an opening
        met[k] = sigue(news[k], ends[k]);
    }
    for (int k = 0; k < 2; ++k)
        acaba(k, met[k].donde ? met[k].punto : hits[k]);

    for (int k = 0; k < 2; ++k)
        if (!met[k].donde && MismoPunto(hits[1 - k], contorno.en(ends[k]))) {
            contorno.en(ends[k]) = hits[k]; // beside a corner: the met face goes on and closes the new end
            return;
        }
    if (!met[0].donde || !met[1].donde) return parte(cara, hits);
    if (met[0].donde->mismaCara(*met[1].donde)) return parte(*met[0].donde, {met[0].punto, met[1].punto});
    if (!met[0].donde->mismaCara(cara) && !met[1].donde->mismaCara(cara)) met[0].pasadas.push_back(cara);
    for (const Encuentro &side : met) {
        for (const Esquina &covered : side.pasadas)
            contorno.en(covered) = contorno.en(covered.otroExtremo()) = side.punto;
        contorno.en(*side.donde) = side.punto;
    }
}

// Follows the outline over the given end of the first face, for as long as the new one passes by.
Apertura::Encuentro Apertura::sigue(const Line &nueva, Esquina por) const {
    const Point first = *corte(nueva, contorno.cara(por));
    if (contorno.avance(por, first) > cerca || contorno.cerrada(por)) return {por.otroExtremo(), first};
    const double farthest = 10 * distance(news[0].start, news[1].start);
    std::vector<Esquina> covered;
    for (std::size_t steps = 0; steps < muros.size(); ++steps) {
        const Esquina next = contorno.siguiente(por);
        const Line &face = contorno.cara(next);
        const Point corner = contorno.en(next);
        const auto there = sobre(nueva, corner) ? corner : corte(nueva, face);
        if (!there || distance(*there, corner) > farthest + largo(face)) break; // it runs beside that face
        if (contorno.avance(next, *there) < largo(face) + cerca || next.muro == por.muro)
            return {next, *there, covered};
        covered.push_back(next);
        por = next.otroExtremo();
    }
    return {};
}

// Cuts a wall in two where the new one ends at its face. The other face is cut opposite, or at its end when the new
// wall arrives beyond it: a piece at a corner.
void Apertura::parte(const Esquina &cara, std::array<Point, 2> bocas) {
    const Muro muro = muros[cara.muro];
    const int across = 1 - cara.cara;
    const Line &other = muro.caras[across];
    const Point along = direccion(muro);
    if (dot(bocas[1] - bocas[0], along) < 0) std::swap(bocas[0], bocas[1]);
    Point cut = largo(other) > cerca ? pie(other, bocas[0]) : other.start;
    if (dot(bocas[1] - other.end, along) > -cerca)
        cut = other.end;
    else if (dot(bocas[0] - other.start, along) < cerca)
        cut = other.start;

    Muro before = muro, after = muro;
    before.caras[cara.cara].end = bocas[0];
    after.caras[cara.cara].start = bocas[1];
    before.caras[across].end = after.caras[across].start = cut;
    before.cerrado[1] = after.cerrado[0] = false;
    if (cut == other.start && cut != other.end) std::swap(before, after); // the larger piece stays the wall it was
    after.ids = {};
    after.modelo = muro.ids[0] ? muro.ids[0] : muro.modelo;
    muros[cara.muro] = before;
    muros.push_back(after);
}

// Gives a wall that ended in a corner the square end that it was drawn with: where both first faces cross, since the
// user gave that point for the one and for the other.
void escuadra(const Contorno &contorno, const Esquina &fin, const Line &antigua) {
    const auto end = corte(contorno.cara(fin), antigua);
    if (!end) return;
    contorno.en(fin) = *end;
    contorno.en(fin.otraCara()) = pie(contorno.cara(fin.otraCara()), *end);
}

// What the end of a wall leaves open, between the faces that ended at its corners.
void cierra(Muros &muros, Extremo extremo) {
    const Contorno contorno(muros, extremo.muro);
    const std::array<Line, 2> gone = muros[extremo.muro].caras;
    const auto at = [&](int k) { return contorno.queAcabaEn(extremo.cual ? gone[k].end : gone[k].start); };
    std::optional<Esquina> a = at(0), b = at(1);
    // A piece that only closed a step goes too, unless it lies on the line that closes now.
    const auto beyondSteps = [&](std::optional<Esquina> &e, const std::optional<Esquina> &other) {
        while (e && other && largo(contorno.cara(e->otraCara())) < cerca && !contorno.enLinea(*other, *e)) {
            muros[e->muro].borrado = true;
            e = contorno.queAcabaEn(contorno.en(e->otroExtremo()));
        }
    };
    beyondSteps(a, b);
    beyondSteps(b, a);
    if (!a || !b) return;
    if (a->muro == b->muro) {
        if (muros[extremo.muro].borrado && a->cara != b->cara && a->extremo == b->extremo)
            escuadra(contorno, {a->muro, 0, a->extremo}, gone[0]);
    } else if (const auto corner = corte(contorno.cara(*a), contorno.cara(*b))) {
        contorno.en(*a) = contorno.en(*b) = *corner;
    } else if (!contorno.enLinea(*a, *b)) { // side by side: a piece closes the step between them
        contorno.en(*a) = pie(contorno.cara(*a), contorno.en(*b));
        muros.push_back(escalon(muros, *a, contorno.en(*b)));
    } else if (MismoPunto(contorno.en(a->otraCara()), contorno.en(b->otraCara()))) {
        funde(muros, contorno, *a, *b);
    } else { // a wall on the other side still divides them
        const Esquina older = masViejo(muros[a->muro], muros[b->muro]) ? *a : *b;
        contorno.en(*a) = contorno.en(*b) = pie(contorno.cara(older), contorno.en(older.otraCara()));
    }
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
    Apertura(muros, extremo).une(lugar);
    return muros;
}

Muros Suelta(Muros muros, Extremo extremo) {
    cierra(muros, extremo);
    return muros;
}

Muros Funde(Muros muros, Extremo uno, Extremo otro) {
    const Contorno contorno(muros, muros.size());
    const Esquina a{uno.muro, 0, uno.cual}, b{otro.muro, 0, otro.cual};
    funde(muros, contorno, a, contorno.enLinea(a, b) ? b : b.otraCara());
    return muros;
}
