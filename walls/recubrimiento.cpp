/*
 * Draws the coverings of pillars and keeps them in step with the walls around. The plan comes
 * first: it finds the walls at the pillar and leaves out those parts of its sides that lie in
 * them; only then are lines added and walls cut. To change something, walls first get their room
 * back, so that the plan sees them whole, and the pillar is surrounded again. Each line carries
 * the thickness as a property, from which a covering can be made anew.
 */
#include "recubrimiento.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "geometry/curves.h"
#include "muros.h"

#include <numeric>
#include <ranges>

using namespace engine;

namespace {

// What the ends of walls close among themselves: behind the mouth of a T, and in a cross.
std::vector<Polyline> encuentros(std::vector<Line> extremos) {
    // Lines are chained by their ends in either direction. From A-B, B-C and C-A comes one loop
    // with three corners; a chain that finds no next line is dropped.
    std::vector<Polyline> hallados;
    while (!extremos.empty()) {
        Polyline lazo{{{extremos.back().start}}, true};
        Point sigue = extremos.back().end;
        extremos.pop_back();
        while (distance(sigue, lazo.vertices.front().at) > cerca) {
            const auto otro = std::ranges::find_if(extremos, [&](const Line &e) {
                return distance(e.start, sigue) < cerca || distance(e.end, sigue) < cerca;
            });
            if (otro == extremos.end()) break;
            lazo.vertices.push_back({sigue});
            sigue = distance(otro->start, sigue) < cerca ? otro->end : otro->start;
            extremos.erase(otro);
        }
        // Two walls that end at each other give the same line twice, which closes at once with two
        // corners and has no area.
        if (lazo.vertices.size() > 2 && distance(sigue, lazo.vertices.front().at) < cerca)
            hallados.push_back(std::move(lazo));
    }
    return hallados;
}

void recubre(Document &documento, std::span<const Line> lineas, double grueso, Id modelo) {
    for (const Line &linea : lineas) {
        // Added first only to get an id of its own; the copy of the model then takes its place
        // under that id.
        const Id una = documento.add(linea);
        Entity nueva = documento[modelo ? modelo : una];
        nueva.id = una;
        nueva.shape = linea;
        nueva.editProperties([&](Properties &p) {
            // The model may be the face of a wall, whose own properties must not pass to the
            // covering.
            p.items.clear();
            p.add(etiqueta::Recubrimiento, grueso);
        });
        documento.put(nueva);
    }
}

} // namespace

std::vector<Line> Recubrimiento(std::span<const CarasMuro> muros, const std::array<Point, 4> &esquinas,
                                std::vector<Line> tomado) {
    std::vector<Muro> cuerpos;
    std::vector<Line> extremos = std::move(tomado);
    std::vector<Shape> bordes;
    for (const auto &[id, cara, opuesta] : muros) {
        cuerpos.push_back({.caras = {cara, opuesta}});
        extremos.push_back({cara.start, opuesta.start});
        extremos.push_back({cara.end, opuesta.end});
        bordes.push_back(FormaDe(cara));
        bordes.push_back(FormaDe(opuesta));
    }
    // Copied into the borders here, since the next step moves the list away.
    bordes.insert(bordes.end(), extremos.begin(), extremos.end());
    const std::vector<Polyline> entre = encuentros(std::move(extremos));
    const auto estaDentro = [&](Point p) {
        return std::ranges::any_of(cuerpos, [&](const Muro &muro) { return ContieneMuro(muro, p); }) ||
               std::ranges::any_of(entre, [&](const Polyline &lazo) { return curves::inside(lazo, p); });
    };

    std::vector<Line> lineas;
    for (int i = 0; i < 4; ++i) {
        const Line lado{esquinas[i], esquinas[(i + 1) % 4]};
        std::vector<Point> cortes{lado.start, lado.end};
        for (const Shape &borde : bordes)
            for (const Point p : curves::intersections(lado, borde))
                cortes.push_back(p);
        // The crossings come in the order of the borders; only sorted along the side do neighbours
        // bound one piece.
        std::ranges::sort(cortes, {}, [&](Point p) { return distance(lado.start, p); });
        std::optional<Line> abierta;
        for (std::size_t k = 1; k < cortes.size(); ++k) {
            // A corner where several borders meet gives the same point more than once. Skipping it
            // leaves an open line open.
            if (distance(cortes[k - 1], cortes[k]) < cerca) continue;
            if (estaDentro(midpoint(cortes[k - 1], cortes[k]))) {
                if (abierta) lineas.push_back(*abierta);
                abierta.reset();
            } else {
                // A piece in the open that follows another one lengthens it, so a mere crossing
                // does not break the line in two.
                abierta = Line{abierta ? abierta->start : cortes[k - 1], cortes[k]};
            }
        }
        if (abierta) lineas.push_back(*abierta);
    }
    return lineas;
}

// Changes nothing in the document. The contour is reckoned with the covering, and a round pillar
// or a thickness of zero gets its walls but no lines.
ObraPilar PlaneaPilar(const Document &documento, const Pilar &pilar, double grueso, const Transform &donde) {
    ObraPilar obra{.contorno = curves::transformed(ContornoPilar(pilar, grueso), donde)};
    const Box caja = curves::box(obra.contorno);
    obra.muros = MurosEn(documento, caja);
    const auto *lados = std::get_if<Polyline>(&obra.contorno);
    if (!lados || grueso <= 0) return obra;
    // A loop among wall ends closes only if all its sides are known, and some may lie outside the
    // box of the pillar. So the box takes in each wall end that touches it, and the walls are
    // looked for again.
    Box alrededor = caja; // with all walls that meet there
    for (const auto &[id, cara, opuesta] : obra.muros)
        for (const Box &extremo : {Box(cara.start, opuesta.start), Box(cara.end, opuesta.end)})
            if (extremo.meets(caja)) alrededor.add(extremo);
    // The contour has to have four corners here, as many as the array holds.
    std::array<Point, 4> esquinas;
    std::ranges::transform(lados->vertices, esquinas.begin(), &Vertex::at);
    obra.recubrimiento = Recubrimiento(MurosEn(documento, alrededor), esquinas, TomadoEn(documento, alrededor));
    return obra;
}

// The whole plan is made before anything changes. The covering looks like the first wall found,
// and is drawn before the walls are cut back.
void RodeaPilar(Document &documento, Id id, const Pilar &pilar, double grueso) {
    const ObraPilar obra = PlaneaPilar(documento, pilar, grueso, placement(*documento[id].as<Insert>(), {}));
    recubre(documento, obra.recubrimiento, grueso, obra.muros.empty() ? Id{} : obra.muros.front().id);
    RecortaPilar(documento, id, obra.contorno);
}

// For a pillar that already has its place but into whose contour walls reach again. False means
// that nothing was changed, and the caller may still have to renew the covering.
bool CortaCruzados(Document &documento, Id id) {
    const Entity &entidad = documento[id];
    const Insert &insercion = *entidad.as<Insert>();
    const auto pilar = OcupaSitio(entidad) ? LeePilar(documento, insercion.block) : std::nullopt;
    if (!pilar) return false;
    // Asked before the room is given back, since the pillar is to be surrounded with the same
    // thickness afterwards.
    const double grueso = GruesoRecubrimiento(documento, entidad);
    const Shape contorno = ContornoPilar(*pilar, insercion, grueso);
    if (SitioEnMuros(documento, contorno).empty()) return false;
    DevuelveSitio(documento, entidad);
    RodeaPilar(documento, id, *pilar, grueso);
    documento.bringToFront(id);
    return true;
}

void RehaceRecubrimiento(Document &documento, Id id) {
    if (CortaCruzados(documento, id)) return;
    const std::vector<Id> lineas = RecubrimientoDe(documento, documento[id]);
    const auto pilar = LeePilar(documento, documento[id].as<Insert>()->block);
    if (lineas.empty() || !pilar) return;
    const double grueso = documento[lineas.front()].properties().find(etiqueta::Recubrimiento)->real();
    const Transform donde = placement(*documento[id].as<Insert>(), {});
    // The plan is worked out on walls that have their room back, then all of that is undone; only
    // the planned lines are kept.
    Undo prueba(documento); // the walls as they are without it
    DevuelveSitio(documento, documento[id]);
    const ObraPilar obra = PlaneaPilar(documento, *pilar, grueso, donde);
    prueba.rollBack();
    const auto largo = [](double suma, const Line &linea) { return suma + distance(linea.start, linea.end); };
    double antes = 0;
    for (const Id linea : lineas)
        antes = largo(antes, *documento[linea].as<Line>());
    // The sum begins at minus the old length, so it ends at the difference. Old lines of 30 and 20
    // against new ones of 30 and 15 give -5 and are replaced; against 30 and 20 it is 0, and no
    // step is made.
    if (std::abs(std::accumulate(obra.recubrimiento.begin(), obra.recubrimiento.end(), -antes, largo)) < cerca) return;
    Undo paso(documento);
    // Before the old lines are removed, because the first of them is the model for the new ones.
    recubre(documento, obra.recubrimiento, grueso, lineas.front());
    for (const Id linea : lineas)
        documento.remove(linea);
    documento.bringToFront(id);
    paso.commit();
}

// Takes pillars out of their walls together with those next to them, runs `obra` while the walls
// are whole, and puts back the ones still in the document. The thickness and contour are noted
// beforehand, as the walls and coverings change on the way.
void RetiraPilares(Document &documento, std::span<const EntityPtr> borrados, const Box &aqui,
                   const std::function<void()> &obra) {
    struct Puesto {
        EntityPtr entidad;
        Pilar pilar;
        double grueso;
        Box caja;
    };
    std::vector<Puesto> puestos;
    const auto cuenta = [&](const EntityPtr &entidad) {
        const Insert *insercion = entidad->as<Insert>();
        const auto pilar = insercion ? LeePilar(documento, insercion->block) : std::nullopt;
        // One may be found from several boxes, but must give its room back only once.
        if (!pilar || std::ranges::any_of(puestos, [&](const Puesto &p) { return p.entidad->id == entidad->id; }))
            return;
        const double grueso = GruesoRecubrimiento(documento, *entidad);
        puestos.push_back({entidad, *pilar, grueso, curves::box(ContornoPilar(*pilar, *insercion, grueso))});
    };
    const auto cuentaEn = [&](const Box &caja) {
        for (const Id id : documento.in(caja, Reach::Crossing, PilaresLibres))
            if (OcupaSitio(documento[id])) cuenta(documento.find(id));
    };
    std::ranges::for_each(borrados, cuenta);
    if (!aqui.empty()) cuentaEn(aqui.grown(0.1 / MetrosPorUnidad())); // their coverings reach out
    // The list grows while it is walked, so neighbours of neighbours come in too; hence the index,
    // as iterators would not outlast the growth.
    for (std::size_t i = 0; i < puestos.size(); ++i)
        cuentaEn(Box(puestos[i].caja).grown(puestos[i].grueso));
    // The last one took what the others had left.
    std::ranges::sort(puestos, std::greater(), [](const Puesto &p) { return p.entidad->id.value; });
    // All of them give back before one is surrounded again, the highest id first; afterwards it
    // goes the other way round, from the lowest up.
    for (const Puesto &puesto : puestos)
        DevuelveSitio(documento, *puesto.entidad);
    if (obra) obra();
    for (const Puesto &puesto : puestos | std::views::reverse)
        if (const Id id = puesto.entidad->id; documento.find(id)) {
            RodeaPilar(documento, id, puesto.pilar, puesto.grueso);
            documento.bringToFront(id);
        }
}

// Pillars near the opening are taken out first, so that the pieces of wall are joined without gaps
// that belong to pillars.
void CierraHueco(Document &documento, Id mocheta) {
    RetiraPilares(documento, {}, CajaConPareja(documento, mocheta), [&] { UneTrasBorrar(documento, mocheta); });
}
