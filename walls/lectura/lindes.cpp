/*
 * Reads the drawing bit by bit into lines and arcs that can bound a room, and tells which of them
 * may reach into a box. A query first reads the entities around the box that no earlier one has
 * read, and files each bound under the ids it came from, two of them where it joins two entities.
 * Long bounds are also kept in a list of their own. What has been read stays, so indexes remain
 * good, but an entity is not read again if the drawing changes.
 */
#include "lectura/lindes.h"

#include "ajustes.h"
#include "cara.h"
#include "caras_muro.h"
#include "geometry/curves.h"
#include "lectura/partes.h"
#include "lectura/plano_ajeno.h"
#include "pilares.h"
#include "render/printing.h"
#include "sitio_pilar.h"

using namespace engine;

namespace {

constexpr double Alcance = 1.5; // metres

// On which side of a line or arc a point lies, seen along it: 1 left, -1 right.
int ladoDe(const Shape &forma, Point p) {
    if (const auto *arco = std::get_if<Arc>(&forma)) return distance(arco->centre, p) < arco->radius ? 1 : -1;
    const auto &linea = std::get<Line>(forma);
    return cross(linea.end - linea.start, p - linea.start) > 0 ? 1 : -1;
}

// The open end of a wall: no other one goes on from there.
bool acabaMuro(const Document &documento, Point p) {
    static const Filter muros{.tags = {etiqueta::Muro, etiqueta::MuroCurvo, etiqueta::Mocheta}};
    const std::vector<Id> ahi = documento.in(Box(p, p).grown(cerca), Reach::Crossing, muros);
    if (ahi.size() != 1) return false;
    const Shape &cara = documento[ahi.front()].shape;
    return distance(curves::start(cara), p) < 2 * cerca || distance(curves::end(cara), p) < 2 * cerca;
}

} // namespace

std::vector<std::size_t> Lindes::en(const Box &caja) {
    // The ends of a wall and the faces of an opening are no lines of the drawing: they are found by what they join.
    const double alcance = Alcance / MetrosPorUnidad();
    static const Filter lineas{.kinds = {Kind::Line, Kind::Arc}},
        curvas{.kinds = {Kind::Line, Kind::Arc, Kind::Polyline, Kind::Rectangle, Kind::Circle, Kind::Insert}},
        figuras{.kinds = {Kind::Insert, Kind::Polyline, Kind::Rectangle, Kind::Circle}};
    // A bound of up to 3 m that enters the box has an end at most 1.5 m from where it does, so
    // growing the box by that much finds the entity it joins.
    std::vector<Id> ids = documento.concerning(caja.grown(alcance), que == Muros ? lineas : curvas);
    const std::vector<Id> otros = documento.concerning(caja, figuras);
    ids.insert(ids.end(), otros.begin(), otros.end());
    std::vector<std::size_t> halladas;
    for (const Id id : ids) {
        // An entity is marked before it is read, and read once. A plan is looked at on each call,
        // since it is read only as far as the box reaches.
        if (!std::exchange(leidas[id], true)) lee(documento[id]);
        leePlano(documento[id], caja);
        if (const auto suyas = deEntidad.find(id); suyas != deEntidad.end())
            for (const std::size_t cual : suyas->second)
                if (lindes[cual].caja.meets(caja)) halladas.push_back(cual);
    }
    for (const std::size_t cual : largos) // its ends may lie far off
        if (lindes[cual].caja.meets(caja)) halladas.push_back(cual);
    // A bound filed under two entities, or a long one, can be found more than once. Sorting by
    // index also gives the order in which they were read.
    std::ranges::sort(halladas);
    halladas.erase(std::ranges::unique(halladas).begin(), halladas.end());
    return halladas;
}

// Has to run before `en` for these to be found near their middle: once read, such a bound is over
// 3 m long and goes to `largos`, which each query goes through.
void Lindes::leeHuecosAnchos(const Box &caja) {
    static const Filter mochetas{.kinds = {Kind::Line}, .tags = {etiqueta::Mocheta, etiqueta::MochetaCurva}};
    for (const Id id : documento.concerning(caja.grown(10 / MetrosPorUnidad()), mochetas)) {
        const Entity &una = documento[id];
        const EntityPtr otra = EntidadEnlazada(documento, una);
        const bool ancho =
            otra && distance(curves::start(una.shape), curves::start(otra->shape)) * MetrosPorUnidad() > 2 * Alcance;
        if (ancho && !std::exchange(leidas[id], true)) lee(una);
    }
}

// Counts axes read so far, so the room's surroundings must have been through `en` first. One that
// ends inside cuts the outline once and is left out.
int Lindes::ejesPor(const Polyline &recinto) const {
    return int(std::ranges::count_if(
        ejes, [&](Id eje) { return curves::intersections(recinto, documento[eje].shape).size() > 1; }));
}

void Lindes::anade(const Shape &forma, std::initializer_list<Id> de, std::optional<Point> macizo) {
    const double largo = curves::length(forma);
    if (!(largo > 0)) return;
    // A full circle of radius 2 is 12.57 long, above the limit of 6.35, and becomes two halves of
    // 6.28. The margin of 1 % keeps rounding from splitting a half again.
    if (const auto *arco = std::get_if<Arc>(&forma); arco && largo > 1.01 * pi * arco->radius) { // has two ends
        const double medio = arco->start + largo / arco->radius / 2;
        anade(Arc{arco->centre, arco->radius, arco->start, medio}, de, macizo);
        return anade(Arc{arco->centre, arco->radius, medio, arco->start + largo / arco->radius}, de, macizo);
    }
    // The index is that of the bound pushed at the end, so nothing may be pushed in between.
    for (const Id id : de)
        deEntidad[id].push_back(lindes.size());
    if (largo > 2 * Alcance / MetrosPorUnidad()) largos.push_back(lindes.size());
    lindes.push_back({forma, largo, curves::box(forma), macizo ? ladoDe(forma, *macizo) : 0});
}

void Lindes::lee(const Entity &entidad) {
    if (entidad.properties().has(printing::screenOnly)) return; // the outline of a measured room, as it was
    if (entidad.as<Insert>()) return leePilar(entidad);
    if (EsMocheta(entidad)) return leeMocheta(entidad);
    if (EsCaraMuro(entidad)) return leeCara(entidad);
    const Shape &forma = entidad.shape;
    // When only walls are wanted, a loose figure is tried as a pillar, unless it is covering or a
    // line that closes the space between two walls: those go on as plain bounds.
    if (que == Muros && !entidad.properties().has(etiqueta::Recubrimiento) && !cierraMuros(forma)) {
        const auto figura = FiguraConOtras(documento, entidad);
        return leePilarAjeno(figura ? Shape(*figura) : forma, entidad.id);
    }
    if (que == Todo) {
        if (EsEje(documento, entidad)) return ejes.push_back(entidad.id);
        // The closing lines are added before the test for doors, which leaves without adding the
        // arc itself.
        if (const auto *arco = entidad.as<Arc>())
            for (const Line &cierre : CierresDe(documento, *arco))
                anade(cierre, {entidad.id});
        if (EsPuerta(documento, entidad)) return;
    }
    if (const auto *linea = std::get_if<Polyline>(&forma); linea && linea->smooth) return;
    for (const Shape &tramo : curves::pieces(forma))
        anade(tramo, {entidad.id});
}

void Lindes::leeCara(const Entity &cara) {
    const EntityPtr otra = EntidadEnlazada(documento, cara);
    if (!otra || otra->kind() != cara.kind() || EsEscalonMuro(cara, *otra)) return anade(cara.shape, {cara.id});
    const auto *arco = cara.as<Arc>();
    // A point on the wall's side. With radii 3 and 3.2, the inner face gets one at 6 from the
    // centre, outside its circle, so the wall is on its right; the outer face gets the centre, so
    // it is on its left.
    anade(cara.shape, {cara.id},
          arco && arco->radius < otra->as<Arc>()->radius ? polar(arco->centre, arco->start, 2 * arco->radius)
          : arco                                         ? arco->centre
                                                         : curves::middle(otra->shape));
    // The face read second finds the other one marked: the ends are closed already.
    if (leidas[otra->id]) return;
    anade(Line{PrimerExtremoCara(cara), PrimerExtremoCara(*otra)}, {cara.id, otra->id});
    anade(Line{SegundoExtremoCara(cara), SegundoExtremoCara(*otra)}, {cara.id, otra->id});
    cierraEncuentros(cara, *otra);
    cierraEncuentros(*otra, cara);
}

// They bound the room also while the wall that stands there is hidden.
void Lindes::cierraEncuentros(const Entity &cara, const Entity &otra) {
    for (const TramoAbierto &tramo : TramosAbiertos(documento, cara, otra))
        anade(tramoEntre(tramo.desde, tramo.hasta), {cara.id, tramo.sigue}, tramo.dentro);
}

// Along the arc of a curved wall.
Shape Lindes::tramoEntre(Point a, Point b) const {
    Shape forma = Line{a, b};
    for (const Id id : documento.at(a, cerca, {.kinds = {Kind::Arc}, .tags = {etiqueta::MuroCurvo}}))
        if (const Cara arco = *CaraDe(documento[id].shape); EstaEn(arco, b)) forma = FormaDe(Entre(arco, a, b));
    return forma;
}

// Its opening is closed on both faces of the wall.
void Lindes::leeMocheta(const Entity &mocheta) {
    anade(mocheta.shape, {mocheta.id});
    const EntityPtr otra = EntidadEnlazada(documento, mocheta);
    const Line *una = mocheta.as<Line>(), *enfrente = otra ? otra->as<Line>() : nullptr;
    if (!una || !enfrente || leidas[otra->id]) return;
    // The inner point lies on the opposite face, so the opening counts as solid, like the wall.
    // From (0, 0) to (0.9, 0) with the inner point at (0.45, 0.2) the cross product is 0.18: left.
    const auto cierra = [&](Point a, Point b, Point dentro) {
        anade(tramoEntre(a, b), {mocheta.id, otra->id}, dentro);
    };
    cierra(una->start, enfrente->start, midpoint(una->end, enfrente->end));
    cierra(una->end, enfrente->end, midpoint(una->start, enfrente->start));
}

void Lindes::leePilar(const Entity &pilar) {
    const Insert &insercion = *pilar.as<Insert>();
    const auto medidas = LeePilar(documento, insercion.block);
    if (!medidas) {
        for (const Shape &figura : FigurasDe(documento, insercion))
            leePilarAjeno(figura, pilar.id);
        if (que == Todo)
            for (const Line &cierre : CierresDe(documento, insercion))
                anade(cierre, {pilar.id});
        return;
    }
    for (const Shape &tramo : curves::pieces(ContornoPilar(*medidas, insercion)))
        anade(tramo, {pilar.id}, insercion.position);
}

// The pillars that the engineer's plan has there.
void Lindes::leePlano(const Entity &plano, const Box &caja) {
    const Insert *insercion = plano.as<Insert>();
    const Block *bloque = insercion ? documento.blocks().find(insercion->block) : nullptr;
    if (!bloque || !EsPlano(documento, *bloque)) return;
    const Transform donde = placement(*insercion, bloque->base), vuelta = donde.inverse();
    Box alli;
    // All corners are needed where the plan is turned: at 45° and equal scale, a box 1 wide
    // becomes one 1.41 wide. What this finds in excess is dropped by the box test in `en`.
    for (const Point esquina : caja.corners())
        alli.add(vuelta(esquina));
    static const Filter figuras{.kinds = {Kind::Polyline, Kind::Rectangle, Kind::Circle}};
    for (const Id id : documento.concerning(alli, figuras, bloque->space))
        if (dePlanos.insert({plano.id, id}).second)
            leePilarAjeno(curves::transformed(documento[id].shape, donde), plano.id);
}

// What other programs draw as a pillar is known by two walls that end at it, or by one and another that it stands in:
// furniture does neither.
void Lindes::leePilarAjeno(const Shape &figura, Id id) {
    const double metro = 1 / MetrosPorUnidad();
    const Box caja = curves::box(figura);
    if (!curves::isClosed(figura) || std::max(caja.width(), caja.height()) > Alcance * metro) return;
    const auto toca = [&](Point a, Point b) {
        return std::ranges::all_of(std::array{a, b}, [&](Point p) {
            const auto toque = curves::nearest(figura, p);
            return toque && toque->distance < Roce * metro && acabaMuro(documento, p);
        });
    };
    const auto cruza = [&](const Shape &cara) { // not only its corners reach into it
        return std::ranges::any_of(curves::intersections(figura, cara), [&](Point p) {
            return std::ranges::all_of(curves::pieces(figura), [&](const Shape &lado) {
                return std::min(distance(curves::start(lado), p), distance(curves::end(lado), p)) > Roce * metro;
            });
        });
    };
    int acaban = 0;
    bool dentro = false;
    for (const Id una : documento.in(caja.grown(Roce * metro), Reach::Crossing, CarasTodas)) {
        const Entity &cara = documento[una];
        const EntityPtr otra = EntidadEnlazada(documento, cara);
        if (!otra || otra->kind() != cara.kind()) continue;
        const int suyas = toca(PrimerExtremoCara(cara), PrimerExtremoCara(*otra)) +
                          toca(SegundoExtremoCara(cara), SegundoExtremoCara(*otra));
        // A wall comes up by both faces; its ends are counted at the one with the lower id.
        if (otra->id > una) acaban += suyas;
        dentro |= !suyas && cruza(cara.shape);
    }
    // Two ends make 2, an end and a wall running through make 1 + 1. Walls running through count
    // as one together, so without an end they are not enough.
    if (acaban + dentro < 2) return;
    for (const Shape &tramo : curves::pieces(figura))
        anade(tramo, {id}, caja.centre());
}

// A line from the open end of one wall to that of another.
bool Lindes::cierraMuros(const Shape &forma) const {
    return (std::holds_alternative<Line>(forma) || std::holds_alternative<Arc>(forma)) &&
           acabaMuro(documento, curves::start(forma)) && acabaMuro(documento, curves::end(forma));
}
