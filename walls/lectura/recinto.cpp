// From the first line that a point sees, the room is kept on the left until the way comes round. What it went along on
// both sides bounds nothing.
#include "lectura/recinto.h"

#include "ajustes.h"
#include "cara.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "sitio_pilar.h"

#include <map>
#include <set>

using namespace engine;

namespace {

// `tramo` counts the stretches between knots: 0 lies between the first and the second. One stretch
// walked in both directions makes two different steps, and the comparison lets a step be a key of
// `andados`.
struct Paso { // along a line, from one of the places where others touch it to the next
    std::size_t linde = 0;
    std::size_t tramo = 0;
    bool alReves = false;
    friend auto operator<=>(const Paso &, const Paso &) = default;
};
using Camino = std::vector<Paso>;

struct Golpe { // where a ray meets a line
    double lejos = 0;
    std::size_t linde = 0;
    Point en{};
};

// The lines as a net of knots and stretches. mira finds a line on a ray, rodea walks from there
// until the way closes, lazos takes the way apart into loops, and contorno and macizo turn one
// loop into an outline and a sum. Knots, neighbours and walks are worked out on first use and
// kept. They depend on `holgura`, so each value needs a Plano of its own.
class Plano {
public:
    // What lies no farther apart than twice `holgura` touches.
    Plano(Lindes &l, double h) : lindes(l), holgura(h) {}

    std::optional<Golpe> mira(Point desde, Point rumbo, double aPartirDe = 0);
    Camino rodea(const Golpe &golpe, Point lado);
    std::vector<Camino> lazos(const Camino &camino) const;
    Polyline contorno(const Camino &lazo);
    double macizo(const Camino &lazo); // above 0: inside of a wall

private:
    const std::vector<double> &nudos(std::size_t linde);
    const std::vector<std::size_t> &vecinas(std::size_t linde);
    // Backwards on stretch 2 a step begins at knot 3 and ends at knot 2. Its end minus its
    // beginning is then negative, which contorno and macizo rely on.
    double principio(const Paso &p) { return nudos(p.linde)[p.tramo + p.alReves]; }
    double final(const Paso &p) { return nudos(p.linde)[p.tramo + !p.alReves]; }
    Point punto(std::size_t linde, double en) const { return curves::pointAt(lindes[linde].forma, en); }
    std::optional<Paso> sigue(const Paso &paso);

    Lindes &lindes;
    const double holgura;
    // nudos and vecinas hand out references into these maps, which stay valid when others are
    // inserted; in a growing vector they would dangle.
    std::map<std::size_t, std::vector<double>> susNudos{};
    std::map<std::size_t, std::vector<std::size_t>> susVecinas{};
    std::map<Paso, std::size_t> andados{}; // and on which of these one comes from there
    // An empty entry is a way that led nowhere. rodea takes the size as the index of its walk, so
    // nothing else may add here.
    std::vector<Camino> vueltas{};
};

// Grown by the distance at which lines touch, to suit nudos and sigue. The linde itself may be
// among them: nudos skips it, but sigue can go straight on along it past a knot.
const std::vector<std::size_t> &Plano::vecinas(std::size_t linde) {
    const auto [lugar, nueva] = susVecinas.try_emplace(linde);
    if (nueva) lugar->second = lindes.en(lindes[linde].caja.grown(2 * holgura));
    return lugar->second;
}

const std::vector<double> &Plano::nudos(std::size_t cual) {
    const auto [lugar, nueva] = susNudos.try_emplace(cual);
    std::vector<double> &lista = lugar->second;
    if (!nueva) return lista;
    const Linde &linde = lindes[cual];
    std::vector<double> toques;
    const auto toca = [&](Point p) {
        if (const auto aqui = curves::nearest(linde.forma, p); aqui && aqui->distance <= 2 * holgura)
            toques.push_back(aqui->along);
    };
    for (const std::size_t otra : vecinas(cual)) {
        if (otra == cual) continue;
        const Shape &forma = lindes[otra].forma;
        // An end that stops just short of the line makes no crossing, yet it touches.
        toca(curves::start(forma));
        toca(curves::end(forma));
        for (const Point p : curves::intersections(linde.forma, forma))
            toca(p);
    }
    std::ranges::sort(toques);
    lista.push_back(0);
    // Inner knots keep more than `holgura` from each other and from both ends. With a length of 5,
    // `holgura` 0.01 and touches at 0.005, 2, 2.005 and 4.995, the list is 0, 2, 5. Without any
    // touch it is 0, 5: one stretch.
    for (const double en : toques)
        if (en > lista.back() + holgura && en < linde.largo - holgura) lista.push_back(en);
    lista.push_back(linde.largo);
    return lista;
}

// At its end the way turns to the left as far as it can; back only where nothing else leads on.
std::optional<Paso> Plano::sigue(const Paso &paso) {
    const double aqui = final(paso), vista = 0.1_m; // to tell arcs from tangents
    const Shape &forma = lindes[paso.linde].forma;
    const Point p = punto(paso.linde, aqui);
    // The arrival is the chord of the last bit of the step, and of no more than the step itself.
    const double detras = std::min(vista, std::abs(aqui - principio(paso)));
    const Point llegada = p - punto(paso.linde, aqui + (paso.alReves ? detras : -detras));
    // The line reaches no farther back than this; beyond it, a longer one lying on it could not be
    // recognised as the same ground.
    const double atras = std::min(vista, paso.alReves ? lindes[paso.linde].largo - aqui : aqui);
    std::optional<Paso> mejor;
    double mayor = -10;
    for (const std::size_t otra : vecinas(paso.linde)) {
        const Linde &linde = lindes[otra];
        const auto toque = curves::nearest(linde.forma, p);
        if (!toque || toque->distance > 2 * holgura) continue;
        for (const bool alReves : {false, true}) {
            const double resto = alReves ? toque->along : linde.largo - toque->along;
            if (resto <= 2 * holgura) continue;
            const auto alli = [&](double lejos) {
                return punto(otra, toque->along + (alReves ? -1 : 1) * std::min(resto, lejos));
            };
            const Point rumbo = alli(vista) - toque->point;
            // Left is positive. Arriving eastwards, a line to the north gives pi / 2, one straight
            // on 0 and one to the south -pi / 2; the first of them wins.
            double giro = std::atan2(cross(llegada, rumbo), dot(llegada, rumbo));
            // Going back gives an angle near pi, of either sign by rounding, and +pi would beat
            // every true left turn. It gets the lowest value instead, still above the -10 that
            // stands for nothing found.
            if (dot(llegada, rumbo) < 0 && curves::nearest(forma, alli(atras))->distance <= holgura) giro = -pi;
            if (giro <= mayor) continue;
            const std::vector<double> &suyos = nudos(otra);
            const auto nudo = std::ranges::min_element(suyos, {}, [&](double n) { return std::abs(n - toque->along); });
            const std::size_t donde = nudo - suyos.begin();
            // No stretch leads on from this knot. This comes before `mayor` is set, or a way that
            // can't be walked would keep out one that can.
            if (alReves ? donde == 0 : donde + 1 == suyos.size()) continue;
            mayor = giro;
            mejor = Paso{otra, alReves ? donde - 1 : donde, alReves};
        }
    }
    return mejor;
}

std::optional<Golpe> Plano::mira(Point desde, Point rumbo, double aPartirDe) {
    const double metro = 1 / MetrosPorUnidad();
    // Stretches of 4, 8, 16 m and so on, one after the other: the first with a hit holds the
    // nearest, and what lies beyond need not be searched.
    for (double a = aPartirDe, paso = 4 * metro; a < 1e6 * metro; a += paso, paso *= 2) {
        const Line rayo{desde + rumbo * a, desde + rumbo * (a + paso)};
        const Box caja(rayo.start, rayo.end);
        lindes.leeHuecosAnchos(caja);
        std::optional<Golpe> primero;
        for (const std::size_t cual : lindes.en(caja))
            for (const Point p : curves::intersections(lindes[cual].forma, rayo))
                if (const double lejos = distance(desde, p); lejos > aPartirDe && (!primero || lejos < primero->lejos))
                    primero = {lejos, cual, p};
        if (primero) return primero;
    }
    return {};
}

// Empty when the ray met an end or a crossing: on which side the point lies can't be said there.
Camino Plano::rodea(const Golpe &golpe, Point lado) {
    const Linde &linde = lindes[golpe.linde];
    const double en = curves::nearest(linde.forma, golpe.en)->along;
    const std::vector<double> &suyos = nudos(golpe.linde);
    // The knot after the hit; the stretch is the one before it. With knots 0, 2 and 5, a hit at 3
    // gives 2 here and lies on stretch 1.
    const std::size_t tramo = std::ranges::upper_bound(suyos, en) - suyos.begin();
    if (tramo == 0 || tramo == suyos.size() || en < suyos[tramo - 1] + 3 * holgura || en > suyos[tramo] - 3 * holgura)
        return {};
    const double rumbo = curves::tangentAt(linde.forma, en);
    // `lado` must be on the left of the walk. A negative cross product puts it on the right of the
    // line's own direction, so the line is taken backwards.
    std::optional<Paso> paso = Paso{golpe.linde, tramo - 1, cross(polar({}, rumbo, 1), lado - golpe.en) < 0};
    Camino camino;
    const std::size_t esta = vueltas.size();
    for (; paso; paso = sigue(*paso)) {
        const auto [andado, nuevo] = andados.try_emplace(*paso, esta);
        if (nuevo) {
            camino.push_back(*paso);
            continue;
        }
        // Back at one of its own steps. What led in is cut off: A, B, C, D, B leaves B, C, D. A
        // stays noted under this walk, so a later hit on it gets the same loop at once.
        if (andado->second == esta) return vueltas.emplace_back(std::ranges::find(camino, *paso), camino.end());
        // It ran into an earlier way. Its steps were noted under an index that the next walk will
        // take, so they must be moved to the way they lead to.
        for (const Paso &otro : camino)
            andados[otro] = andado->second;
        return vueltas[andado->second];
    }
    // Stored although empty, since the steps just walked point to it.
    return vueltas.emplace_back();
}

// Ways there and back part it into loops, which stand in each other like brackets.
std::vector<Camino> Plano::lazos(const Camino &camino) const {
    std::vector<Camino> cerrados, abiertos{{}};
    std::map<std::pair<std::size_t, std::size_t>, std::size_t> abierto; // on which level it was gone before
    std::map<std::pair<std::size_t, std::size_t>, int> veces;
    // A way from rodea holds each step once, so a stretch counts 2 only when it was walked in both
    // directions.
    for (const Paso &paso : camino)
        ++veces[{paso.linde, paso.tramo}];
    // Take A, x, B, C, x back, D. A goes to level 1, x opens level 2 for B and C, x back closes
    // it, and D joins A. The loops are B, C and A, D, without x. A dead end closes an empty level,
    // which is dropped.
    for (const Paso &paso : camino) {
        const std::pair lugar{paso.linde, paso.tramo};
        if (veces[lugar] < 2) {
            abiertos.back().push_back(paso);
        } else if (const auto antes = abierto.find(lugar); antes == abierto.end()) {
            abierto[lugar] = abiertos.size();
            abiertos.emplace_back();
        } else {
            while (abiertos.size() > antes->second) {
                if (!abiertos.back().empty()) cerrados.push_back(std::move(abiertos.back()));
                abiertos.pop_back();
            }
        }
    }
    for (Camino &resto : abiertos)
        if (!resto.empty()) cerrados.push_back(std::move(resto));
    return cerrados;
}

Polyline Plano::contorno(const Camino &lazo) {
    Polyline linea{.closed = true};
    const auto sobra = [&](const Vertex &siguiente) { // what goes straight on is one side
        const auto &v = linea.vertices;
        // Both sides at the last vertex must be straight; next to an arc it stays, or the arc
        // would lose its end.
        return v.size() > 1 && !v.back().bulge && !v[v.size() - 2].bulge &&
               DistanciaPuntoRecta(v[v.size() - 2].at, siguiente.at, v.back().at) < 0.1 * holgura;
    };
    const auto pon = [&](const Vertex &vertice) {
        if (sobra(vertice)) linea.vertices.pop_back();
        linea.vertices.push_back(vertice);
    };
    for (std::size_t i = 0; i < lazo.size(); ++i) {
        const Paso &paso = lazo[i], &siguiente = lazo[(i + 1) % lazo.size()];
        const auto *arco = std::get_if<Arc>(&lindes[paso.linde].forma);
        // Length over radius, negative when walked backwards; the bulge is the tangent of its
        // quarter. A quarter circle of radius 2 is pi long, turns by pi / 2 and gets about 0.41,
        // or -0.41 backwards.
        const double giro = arco ? (final(paso) - principio(paso)) / arco->radius : 0;
        pon({punto(paso.linde, principio(paso)), std::tan(giro / 4)});
        // The next one may begin a little beside it.
        const Point fin = punto(paso.linde, final(paso));
        if (distance(fin, punto(siguiente.linde, principio(siguiente))) > cerca) pon({fin});
    }
    // The first point comes again at the end, though the line is closed: areaDe goes from vertex
    // to vertex and would miss an arc on the last side. It also lets a needless last vertex be
    // dropped.
    pon({linea.vertices.front().at});
    return linea;
}

double Plano::macizo(const Camino &lazo) {
    double suma = 0;
    for (const Paso &paso : lazo)
        suma += lindes[paso.linde].macizo * (final(paso) - principio(paso));
    return suma;
}

// Above 0: counter-clockwise.
double areaDe(const Polyline &lazo) {
    const std::vector<Vertex> &v = lazo.vertices;
    double doble = 0;
    for (std::size_t i = 1; i < v.size(); ++i) {
        doble += cross(v[i - 1].at - v[0].at, v[i].at - v[0].at);
        if (const auto arco = curves::arcOf(v[i - 1].at, v[i].at, v[i - 1].bulge)) {
            // An arc adds the piece between it and its chord. For a half circle of radius 1 the
            // bulge is 1 and the turn pi, so pi is added and halved at the end. A negative bulge
            // takes its piece away.
            const double giro = 4 * std::atan(v[i - 1].bulge);
            doble += arco->radius * arco->radius * (giro - std::sin(giro));
        }
    }
    return doble / 2;
}

// Askew, so that a ray seldom meets a corner; then another one is tried.
constexpr std::array giros{0.003, 1.577, 3.149, 4.718, 0.7, 2.3, 3.9, 5.5};

// Nada must stay the zero value: mira and RecintoDe test `que` as a truth value.
struct Vista {
    enum Que { Nada, EnMuro, Recinto, Suelto } que = Nada; // the last: the point is outside of it
    Polyline borde{};
};

class Busqueda {
public:
    Busqueda(const Document &documento, Lindes::Que que, double h)
        : lindes(documento, que), plano(lindes, h), holgura(h) {}

    Vista desde(Point p, std::optional<Point> hacia = {}) {
        std::vector<Point> rumbos;
        if (hacia) rumbos.push_back(Unidad(*hacia - p));
        for (const double giro : giros)
            rumbos.push_back(polar({}, giro, 1));
        // A ray that meets nothing is an answer too and ends the search with Nada. The same comes
        // out when every ray ended at a corner.
        for (const Point rumbo : rumbos)
            if (const auto vista = mira(p, rumbo)) return *vista;
        return {};
    }

    std::vector<Polyline> islas(const Polyline &borde);
    int ejesPor(const Polyline &borde) const { return lindes.ejesPor(borde); }

private:
    // None when the ray meets a corner.
    std::optional<Vista> mira(Point p, Point rumbo) {
        Vista vista;
        double lejos = 0;
        while (const auto golpe = plano.mira(p, rumbo, lejos)) {
            // The walk starts on the side from which the ray comes, so what it keeps on its left
            // is what the point sees.
            const Camino camino = plano.rodea(*golpe, golpe->en - rumbo);
            if (camino.empty()) return {};
            lejos = golpe->lejos;
            const Line rayo{p, p + rumbo * (1e6 * holgura + 1e3 * lejos)};
            for (const Camino &lazo : plano.lazos(camino)) {
                const Polyline contorno = plano.contorno(lazo);
                const double area = areaDe(contorno);
                // Slits are no rooms: of strips much longer than wide, this drops those narrower
                // than about twice `holgura`.
                if (std::abs(area) < holgura * curves::length(contorno)) continue;
                // Only a loop that runs counter-clockwise around the point encloses it. Of the
                // others the first is remembered, in case the ray finds nothing better.
                if (area > 0 && curves::inside(contorno, p))
                    return Vista{plano.macizo(lazo) > 0 ? Vista::EnMuro : Vista::Recinto, contorno};
                if (!vista.que) vista = {Vista::Suelto, contorno};
            }
            std::set<std::size_t> suyas; // what stands free is passed by, whole
            for (const Paso &paso : camino)
                if (suyas.insert(paso.linde).second)
                    for (const Point salida : curves::intersections(lindes[paso.linde].forma, rayo))
                        lejos = std::max(lejos, distance(p, salida));
            // Beyond the last crossing of all that was walked, so that its far side is not taken
            // for the next thing.
            lejos += holgura;
        }
        return vista;
    }

    // Must stay before `plano`, which is built with a reference to it.
    Lindes lindes;
    Plano plano;
    const double holgura;
};

std::vector<Polyline> Busqueda::islas(const Polyline &borde) {
    const auto dentro = [&](const Polyline &lazo, Point p) {
        return curves::inside(lazo, p) && curves::nearest(lazo, p)->distance > 2 * holgura;
    };
    std::vector<std::pair<std::size_t, Point>> sueltas;
    for (const std::size_t cual : lindes.en(curves::box(borde)))
        if (const Point medio = curves::pointAt(lindes[cual].forma, lindes[cual].largo / 2); dentro(borde, medio))
            sueltas.emplace_back(cual, medio);

    std::vector<Polyline> halladas;
    while (!sueltas.empty()) {
        // The last thing between it and the outline is seen from the room.
        const auto [cual, medio] = sueltas.back();
        Golpe ultimo;
        Camino camino;
        for (const double giro : giros) {
            const Point rumbo = polar({}, giro, 1);
            const Box caja = curves::box(borde);
            // Width plus height is at least the diagonal, so from any point inside the ray gets
            // out of the box.
            const Line hasta{medio, medio + rumbo * (caja.width() + caja.height())};
            double fuera = std::numeric_limits<double>::infinity();
            for (const Point p : curves::intersections(borde, hasta))
                fuera = std::min(fuera, distance(medio, p));
            // Begins with the line itself. Whatever is met farther out, but before the outline,
            // takes its place: from inside a ring it is the ring that gets walked.
            ultimo = {0, cual, medio};
            for (const auto &[otra, _] : sueltas)
                for (const Point p : curves::intersections(lindes[otra].forma, hasta))
                    if (const double lejos = distance(medio, p); lejos > ultimo.lejos && lejos < fuera)
                        ultimo = {lejos, otra, p};
            if (!(camino = plano.rodea(ultimo, ultimo.en + rumbo)).empty()) break;
        }
        // This one comes from `sueltas`, so every round strikes out at least one line and the loop
        // ends, even when no direction gave a way.
        std::set<std::size_t> vistas{ultimo.linde};
        for (const Paso &paso : camino)
            vistas.insert(paso.linde);
        std::vector<Polyline> lazos;
        // With the room on the left an island is walked clockwise, so its area is negative. Other
        // loops and slivers are left out, but their lines count as seen.
        for (const Camino &lazo : plano.lazos(camino))
            if (Polyline isla = plano.contorno(lazo); - areaDe(isla) > holgura * curves::length(isla))
                lazos.push_back(std::move(isla));
        std::erase_if(sueltas, [&](const auto &una) {
            return vistas.contains(una.first) ||
                   std::ranges::any_of(lazos, [&](const Polyline &isla) { return curves::inside(isla, una.second); });
        });
        std::ranges::move(lazos, std::back_inserter(halladas));
    }
    return halladas;
}

// What touches, and what almost does: no door is so narrow. The way passes by what is shorter than twice as much.
std::array<double, 3> holguras() {
    // From strict to lax, and the order matters: RecintoEn tries them so, islands take the first
    // and RecintoDe measures with the last.
    return {cerca, Rendija() / 2, Rendija()};
}

} // namespace

std::optional<Recinto> RecintoEn(const Document &documento, Point punto, Lindes::Que que) {
    std::optional<Recinto> menor;
    for (const double holgura : holguras()) {
        Busqueda busqueda(documento, que, holgura);
        const Vista vista = busqueda.desde(punto);
        // Ends the search, and drops what a stricter value may have found.
        if (vista.que == Vista::EnMuro) return {};
        if (vista.que != Vista::Recinto) continue;
        const double largo = curves::length(vista.borde);
        const double sobra = menor ? curves::area(menor->borde) - curves::area(vista.borde) : 0;
        // A laxer outline must be clearly smaller. For a room of 4 by 3 m and `holgura` 0.05 m,
        // the length of 14 m asks for more than 0.7 square metres less. Closing a doorway passes
        // that; a slight shift of the outline does not, and the stricter one stays.
        if (!menor || sobra > holgura * largo || // or it went into a crack, there and back
            (sobra > 0 && curves::length(menor->borde) - largo > 5 * Rendija()))
            menor = {vista.borde, {}, busqueda.ejesPor(vista.borde), que == Lindes::Todo};
    }
    if (menor) menor->islas = Busqueda(documento, Lindes::Muros, holguras().front()).islas(menor->borde);
    return menor;
}

std::optional<Recinto> RecintoDe(const Document &documento, Id linea, Point junto) {
    const EntityPtr elegida = documento.find(linea);
    const auto cara = elegida ? CaraDe(elegida->shape) : std::nullopt;
    if (!cara) return {};
    if (elegida->properties().has(etiqueta::Recubrimiento)) return RecintoEn(documento, junto, Lindes::Muros);
    const EntityPtr pareja = EsCaraMuro(*elegida) ? EntidadEnlazada(documento, *elegida) : nullptr;
    // Keeps the foot 0.05 m from both ends, where corners would spoil the view: on a face of 4 m,
    // a point at the end moves to 3.95. On one shorter than 0.1 m it goes to the middle, which
    // also keeps the limits of clamp in order.
    const double metro = 1 / MetrosPorUnidad(), largo = Largo(*cara), margen = std::min(largo / 2, 0.05 * metro);
    const double en = std::clamp(curves::nearest(elegida->shape, junto)->along, margen, largo - margen);
    const Point pie = curves::pointAt(elegida->shape, en), rumbo = RumboEn(*cara, pie);

    std::optional<Recinto> menor;
    Vista suelto;
    // A millimetre to either side, since the line itself lies on neither.
    for (const double lado : {0.001 * metro, -0.001 * metro}) {
        const Point punto = pie + Point{-rumbo.y, rumbo.x} * lado;
        // The side that comes nearer to the paired face is the inside of the wall.
        if (pareja && curves::nearest(pareja->shape, punto)->distance < curves::nearest(pareja->shape, pie)->distance)
            continue;
        auto recinto = pareja ? RecintoEn(documento, punto, Lindes::Muros) : std::nullopt;
        if (!recinto) {
            recinto = RecintoEn(documento, punto, Lindes::Todo);
            // A room whose outline passes too far from the foot is not bounded by the chosen line.
            if (recinto && curves::nearest(recinto->borde, pie)->distance > holguras().back()) recinto.reset();
        }
        if (recinto && (!menor || curves::area(recinto->borde) < curves::area(menor->borde))) menor = recinto;
        // Looks back at the foot, a millimetre away, so the chosen line is met first. The first
        // side that sees something is kept.
        if (!suelto.que)
            suelto = Busqueda(documento, pareja ? Lindes::Muros : Lindes::Todo, holguras().front()).desde(punto, pie);
    }
    // Only when neither side gave a room: the outline is then that of a thing seen from outside.
    if (!menor && suelto.que == Vista::Suelto) menor = {.borde = suelto.borde, .porFuera = true};
    return menor;
}
