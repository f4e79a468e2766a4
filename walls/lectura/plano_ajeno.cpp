/*
 * Tells by geometry and linetype what plain strokes and blocks of a drawing stand for: grid axes,
 * door swings and leaves, closed figures, and the lines that shut an opening. A door starts from
 * an arc: CierresDe picks a side of the swing, stretches it to the jambs and hands that line to
 * cierra, which lays it on both wall faces. EsPuerta comes down to whether that answer is empty.
 * Blocks go through partesDe first, which places their parts in the drawing. Nothing is kept
 * between calls, and limits in metres become drawing units when divided by MetrosPorUnidad().
 */
#include "lectura/plano_ajeno.h"

#include "ajustes.h"
#include "cara.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "geometria_plana.h"
#include "geometry/curves.h"

#include <set>

using namespace engine;

namespace {

constexpr double GruesoMaximo = 0.6; // of a wall, in metres
constexpr double HojaMaxima = 2;     // of a door

const Filter trazos{.kinds = {Kind::Line, Kind::Arc, Kind::Polyline, Kind::Rectangle}};

// No arcs: the search for jambs in CierresDe compares the directions of straight sides.
const Filter trazosRectos{.kinds = {Kind::Line, Kind::Polyline, Kind::Rectangle}};

double roce() {
    // In a drawing in millimetres, 0.02 / 0.001 gives 20 units.
    return Roce / MetrosPorUnidad();
}

// A polyline passes only when open, with two vertices and no bulge; with a third vertex it gives
// nothing, even if all lie in a row.
std::optional<Line> rectaDe(const Entity &entidad) {
    if (const auto *linea = entidad.as<Line>()) return *linea;
    const auto *trazo = entidad.as<Polyline>();
    if (!trazo || trazo->closed || trazo->vertices.size() != 2 || trazo->vertices[0].bulge) return {};
    return Line{trazo->vertices[0].at, trazo->vertices[1].at};
}

// Gives 0, 1 or 2. The entity itself is excepted, or it would be found at its own ends and none
// would be loose.
int puntasSueltas(const Document &documento, const Entity &entidad) {
    Filter otros = trazos;
    otros.except = {entidad.id};
    return int(std::ranges::count_if(std::array{curves::start(entidad.shape), curves::end(entidad.shape)},
                                     [&](Point p) { return documento.some(1, p, roce(), otros).empty(); }));
}

// Faces of a wall that were drawn too long run beside each other; an axis is alone.
bool tieneGemela(const Document &documento, const Line &linea, const Entity &otra) {
    const auto suya = rectaDe(otra);
    // The cross product of unit vectors is the sine of their angle, so 0.001 allows about 0.06
    // degrees, whichever way each line was drawn.
    if (!suya || std::abs(cross(Unidad(linea.end - linea.start), Unidad(suya->end - suya->start))) > 0.001)
        return false;
    const double lejos = DistanciaPuntoRecta(suya->start, suya->end, linea.start);
    // The lower bound keeps a copy that lies on the line from counting as its twin.
    return lejos > roce() && lejos < GruesoMaximo / MetrosPorUnidad() && puntasSueltas(documento, otra) == 2;
}

// Two lines that follow closely are the faces of a wall.
bool cruzaMuros(const Document &documento, const Line &linea, Id suya) {
    const double metro = 1 / MetrosPorUnidad();
    std::vector<double> cruces;
    for (const Id id : documento.in(curves::box(linea).grown(GruesoMaximo * metro), Reach::Crossing, trazos)) {
        if (id == suya) continue;
        // One twin settles it, whatever was crossed before.
        if (tieneGemela(documento, linea, documento[id])) return false;
        for (const Point p : curves::intersections(linea, documento[id].shape))
            cruces.push_back(distance(linea.start, p));
    }
    std::ranges::sort(cruces);
    // Crossings at 3.0 and 3.2 m are a wall 0.2 m thick; 3.0 and 4.0 m are not. Two on the same
    // spot, where strokes meet, are too close to count.
    const auto esMuro = [&](double una, double otra) {
        return otra - una > roce() && otra - una < GruesoMaximo * metro;
    };
    return std::ranges::adjacent_find(cruces, esMuro) != cruces.end();
}

// Empty for an unknown block, for one whose name TipoDe recognises and for one as large as a plan;
// FigurasDe and CierresDe then find nothing in it.
std::vector<Shape> partesDe(const Document &documento, const Insert &insercion) {
    const Block *bloque = documento.blocks().find(insercion.block);
    if (!bloque || TipoDe(bloque->name) || EsPlano(documento, *bloque)) return {};
    std::vector<Shape> partes;
    for (const EntityPtr &parte : documento.entities(bloque->space))
        partes.push_back(curves::transformed(parte->shape, placement(insercion, bloque->base)));
    return partes;
}

// Where so many meet is no jamb and no pillar's corner: the whole of a plan that was given too small a unit.
std::vector<Id> juntasEn(const Document &documento, Point p, const Filter &filtro) {
    // One more than the limit is asked for, which is enough to know that it was passed.
    std::vector<Id> ids = documento.some(21, p, roce(), filtro);
    if (ids.size() > 20) ids.clear();
    return ids;
}

std::vector<Line> ladosEn(const Document &documento, Point p) {
    std::vector<Line> lados;
    for (const Id id : juntasEn(documento, p, trazos))
        for (const Shape &lado : curves::pieces(documento[id].shape))
            if (const auto *linea = std::get_if<Line>(&lado); linea && curves::nearest(lado, p)->distance < roce())
                lados.push_back(*linea);
    return lados;
}
// Length alone decides; where the direction matters, the callers test it.
bool esMocheta(const Line &lado) {
    return distance(lado.start, lado.end) < GruesoMaximo / MetrosPorUnidad();
}

// From one jamb to the other, drawn anywhere in the wall: it is closed on both faces. Steps of a stair end elsewhere.
std::vector<Line> cierra(const Document &documento, const Line &hueco) {
    std::vector<Line> cierres{hueco};
    for (const Point p : {hueco.start, hueco.end}) {
        const std::vector<Line> lados = ladosEn(documento, p);
        // A long line that merely runs through an end does not hold it. One end left like that
        // rejects the whole gap, even after the other has given closures.
        if (std::ranges::none_of(lados, [&](const Line &lado) {
                return esMocheta(lado) || distance(lado.start, p) < roce() || distance(lado.end, p) < roce();
            }))
            return {};
        // The first jamb more than 60 degrees off the gap moves it onto both faces. A gap at y = 0
        // with a jamb from y = -0.1 to 0.1 gives two lines, at y = -0.1 and y = 0.1. Further jambs
        // change nothing then; without any, the gap itself is the one closure.
        for (const Line &lado : lados)
            if (cierres.size() < 2 && esMocheta(lado) &&
                std::abs(dot(Unidad(lado.end - lado.start), Unidad(hueco.end - hueco.start))) < 0.5)
                cierres = {{hueco.start + (lado.start - p), hueco.end + (lado.start - p)},
                           {hueco.start + (lado.end - p), hueco.end + (lado.end - p)}};
    }
    return cierres;
}

// From the hinge to where the swing begins, and no longer: a wall may run there, too.
bool esHoja(const Shape &forma, const Arc &giro) {
    const Box caja = curves::box(forma);
    const auto toca = [&](Point p) { return curves::nearest(forma, p)->distance < roce(); };
    // The diagonal of the box serves as length for lines and thin rectangles alike. Touching the
    // centre is not enough, as other strokes may start at the hinge.
    return std::hypot(caja.width(), caja.height()) < giro.radius + 2 * roce() && toca(giro.centre) &&
           (toca(curves::start(giro)) || toca(curves::end(giro)));
}

} // namespace

bool EsPuerta(const Document &documento, const Entity &entidad) {
    if (const auto *giro = entidad.as<Arc>()) return !CierresDe(documento, *giro).empty();
    const Box caja = curves::box(entidad.shape);
    // The longest leaf with a tenth to spare, 2.2 m; longer strokes are spared the search for
    // arcs.
    if (std::hypot(caja.width(), caja.height()) > 1.1 * HojaMaxima / MetrosPorUnidad()) return false;
    return std::ranges::any_of(documento.concerning(caja, {.kinds = {Kind::Arc}}), [&](Id id) {
        const Arc &giro = *documento[id].as<Arc>();
        return esHoja(entidad.shape, giro) && !CierresDe(documento, giro).empty();
    });
}

bool EsEje(const Document &documento, const Entity &entidad) {
    const auto recta = rectaDe(entidad);
    if (!recta && !entidad.as<Arc>()) return false;
    // ByBlock is not resolved here; below it counts like a continuous line.
    const LinetypeCode tipo =
        entidad.linetype == linetypeByLayer ? documento.layers()[entidad.layer].linetype : entidad.linetype;
    const int sueltas = puntasSueltas(documento, entidad);
    // Another linetype is a sign in itself, so one loose end will do. A continuous line looks like
    // any other stroke and must also be straight, loose at both ends and cross a wall.
    if (tipo != linetypeContinuous && tipo != linetypeByBlock) return sueltas > 0;
    return sueltas == 2 && recta && cruzaMuros(documento, *recta, entidad.id);
}

bool EsPlano(const Document &documento, const Block &bloque) {
    return documento.entities(bloque.space).size() > 50;
}

std::vector<Shape> FigurasDe(const Document &documento, const Insert &insercion) {
    std::vector<Shape> figuras, lineas;
    for (const Shape &parte : partesDe(documento, insercion)) {
        if (std::holds_alternative<Line>(parte) || std::holds_alternative<Arc>(parte)) lineas.push_back(parte);
        if (curves::isClosed(parte)) figuras.push_back(parte);
    }
    // The join may give nothing or a chain that stays open; neither is a figure.
    if (const auto unidas = curves::join(lineas, roce()); unidas && unidas->closed) figuras.push_back(*unidas);
    return figuras;
}

std::optional<Polyline> FiguraConOtras(const Document &documento, const Entity &linea) {
    if (!linea.as<Line>()) return {};
    struct Brazo {
        Id id;
        Point fin; // away from where it was found
    };
    const auto desde = [&](Point p) {
        std::vector<Brazo> lados;
        // EsMocheta takes an entity and is not the esMocheta above, which measures a Line; the
        // names differ in one capital.
        for (const Id id : juntasEn(documento, p, {.kinds = {Kind::Line}, .except = {linea.id}}))
            if (const Line &otra = *documento[id].as<Line>(); !EsCaraMuro(documento[id]) && !EsMocheta(documento[id]))
                for (const auto &[aqui, alli] : {std::pair{otra.start, otra.end}, {otra.end, otra.start}})
                    if (distance(aqui, p) < roce()) lados.push_back({id, alli});
        return lados;
    };
    std::optional<Polyline> mayor; // what crosses it inside makes smaller ones
    const auto &[a, b] = *linea.as<Line>();
    // For a line from (0,0) to (4,0), `una` may end at (0,3) and `otra` at (4,3); `enfrente` then
    // has to lead from the one to the other.
    for (const Brazo &una : desde(a))
        for (const Brazo &otra : desde(b))
            for (const Brazo &enfrente : desde(una.fin)) {
                // The same line can turn up as two arms, which would fold the figure onto itself.
                if (std::set{una.id, otra.id, enfrente.id}.size() < 3 || distance(enfrente.fin, otra.fin) > roce())
                    continue;
                const Polyline figura{{{a}, {b}, {otra.fin}, {una.fin}}, true};
                if (std::min({una.id, otra.id, enfrente.id}) > linea.id &&
                    (!mayor || curves::area(figura) > curves::area(*mayor)))
                    mayor = figura;
            }
    return mayor;
}

std::vector<Line> CierresDe(const Document &documento, const Insert &insercion) {
    std::vector<Line> cierres;
    const auto pon = [&](const std::vector<Line> &otros) { cierres.insert(cierres.end(), otros.begin(), otros.end()); };
    for (const Shape &parte : partesDe(documento, insercion)) {
        if (const auto *arco = std::get_if<Arc>(&parte)) pon(CierresDe(documento, *arco));
        if (!curves::isCurve(parte)) continue;
        // Each straight side is tried as a gap; cierra gives nothing for those whose ends are not
        // held.
        for (const Shape &lado : curves::pieces(parte))
            if (const auto *linea = std::get_if<Line>(&lado)) pon(cierra(documento, *linea));
    }
    return cierres;
}

std::vector<Line> CierresDe(const Document &documento, const Arc &hoja) {
    if (hoja.radius > HojaMaxima / MetrosPorUnidad()) return {}; // a curved wall
    const auto parte = [&](Id id) { return !EsEje(documento, documento[id]); };
    // Behind its frame, and behind a second leaf, stand the jambs.
    const auto mocheta = [&](Point p, Point rumbo, double hasta) {
        const Line tramo{p, p + rumbo * hasta};
        Point halla = p;
        double lejos = hasta;
        for (const Id id : documento.in(curves::box(tramo), Reach::Crossing, trazosRectos)) {
            if (esHoja(documento[id].shape, hoja) || !parte(id)) continue;
            for (const Shape &lado : curves::pieces(documento[id].shape))
                if (const auto *linea = std::get_if<Line>(&lado);
                    linea && std::abs(cross(Unidad(linea->end - linea->start), rumbo)) > 0.5)
                    for (const Point q : curves::intersections(tramo, lado))
                        if (distance(p, q) < lejos) lejos = distance(p, q), halla = q;
        }
        return halla;
    };
    const double metro = 1 / MetrosPorUnidad(), marco = 0.1 * metro;
    // Its leaf fills the other side. Where a threshold is drawn, too, a jamb tells them apart: no leaf is so thick.
    const auto acabaEnMocheta = [&](const Line &hueco) {
        return std::ranges::any_of(ladosEn(documento, hueco.end), [&](const Line &lado) {
            return esMocheta(lado) && distance(lado.start, lado.end) > 0.055 * metro &&
                   std::abs(cross(Unidad(lado.end - lado.start), Unidad(hueco.end - hueco.start))) > 0.5;
        });
    };
    // First the side with nothing drawn halfway between the hinge and the end of the arc, then the
    // one where something is, which needs a jamb as proof. In the other order an open leaf could
    // be taken for the gap.
    for (const bool vacio : {true, false})
        for (const Point p : {curves::start(hoja), curves::end(hoja)}) {
            if (std::ranges::none_of(documento.at(midpoint(hoja.centre, p), roce(), trazos), parte) != vacio) continue;
            const Point rumbo = Unidad(p - hoja.centre);
            // With a leaf of 0.8 m the search goes 0.1 m behind the hinge and 0.9 m beyond the
            // swing, far enough for the jamb behind a second leaf of the same width.
            const Line hueco{mocheta(hoja.centre, rumbo * -1, marco), mocheta(p, rumbo, hoja.radius + marco)};
            if (!vacio && !acabaEnMocheta(hueco)) continue;
            if (const std::vector<Line> cierres = cierra(documento, hueco); !cierres.empty()) return cierres;
        }
    return {};
}
