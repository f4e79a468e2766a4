/*
 * Puts faces and jambs together into parts with an outline, a thickness and a direction, and finds
 * the areas left where walls meet. PartesDe pairs linked faces and hands the line at each wall end
 * to Finales, where lines shared by two walls cancel out and the rest are chained into areas.
 * Before that, TramosAbiertos supplies the lines missing behind pillars and hidden walls.
 * ConVecinos repeats the reading with the walls around, and Pasan uses the result, indexed by
 * place, to tell whether chosen walls run through a meeting.
 */
#include "lectura/partes.h"

#include "cara.h"
#include "caras_muro.h"
#include "geometry/curves.h"
#include "sitio_pilar.h"

#include <unordered_map>
#include <unordered_set>

using namespace engine;

namespace {

Polyline contorno(const Cara &una, const Cara &otra) {
    // The bulge of a segment is the tangent of a quarter of the angle it sweeps: a quarter circle
    // gives tan(22.5°) = 0.414. The second face is walked backwards, so its bulge changes sign. A
    // straight face has radius 0, which must not be divided by.
    const auto comba = [](const Cara &cara) { return cara.radio ? std::tan(Largo(cara) / cara.radio / 4) : 0; };
    return {{{una.start, comba(una)}, {una.end}, {otra.end, -comba(otra)}, {otra.start}}, true};
}

bool hayMocheta(const Document &documento, Point desde, Point hasta) {
    return std::ranges::any_of(documento.at(desde, cerca, {.tags = {etiqueta::Mocheta}}), [&](Id id) {
        const Shape &mocheta = documento[id].shape;
        return distance(curves::start(mocheta), hasta) < cerca || distance(curves::end(mocheta), hasta) < cerca;
    });
}

// The curved wall that a jamb ends, the face at which the jamb begins first; none: it is straight.
std::optional<Muro> curvoDe(const Document &documento, const Cara &mocheta) {
    for (const Id id : documento.at(mocheta.start, cerca, {.tags = {etiqueta::MuroCurvo}}))
        if (const EntityPtr otra = EntidadEnlazada(documento, documento[id]))
            if (const auto a = CaraDe(documento[id].shape), b = CaraDe(otra->shape); a && b) return Muro{{*a, *b}};
    return {};
}

// The lines that close walls at their ends. Where more than two walls meet, theirs go round the area between them.
class Finales {
public:
    // Equal lines cancel in pairs: the second marks the first as used and is not stored itself. A
    // corner of two walls leaves nothing; three walls around a triangle leave its three sides.
    void anade(Point a, Point b) {
        if (distance(a, b) < cerca) return;
        for (const auto &[otro, punta] : en(a)) // two walls share the line of their corner
            if (!lineas[otro].usada && distance(lineas[otro].puntas[1 - punta], b) < cerca) {
                lineas[otro].usada = true;
                return;
            }
        for (int punta = 0; punta < 2; ++punta) {
            const Point p = punta ? b : a;
            casillas.emplace(casilla(columna(p.x), columna(p.y)), Punta(lineas.size(), punta));
        }
        lineas.push_back({{a, b}});
    }
    // Has to be asked before `areas` runs, which marks every line as used.
    bool acabaSola(Point p) const { // one wall ends there, no other
        const auto aqui = en(p);
        return aqui.size() == 1 && !lineas[aqui.front().first].usada;
    }
    // Follows unused lines from end to end until back at the start. With AB, BC and CA the walk
    // notes A, B and C and stops on reaching A again. A chain that does not close, or has fewer
    // than three corners, gives no area.
    std::vector<Polyline> areas() {
        std::vector<Polyline> todas;
        for (Linea &primera : lineas) {
            if (std::exchange(primera.usada, true)) continue;
            Polyline area{{{primera.puntas[0]}}, true};
            Point aqui = primera.puntas[1];
            while (distance(aqui, primera.puntas[0]) > cerca) {
                const auto salidas = en(aqui);
                const auto libre = std::ranges::find_if(salidas, [&](auto s) { return !lineas[s.first].usada; });
                if (libre == salidas.end()) break;
                Linea &linea = lineas[libre->first];
                linea.usada = true;
                area.vertices.push_back({aqui});
                aqui = linea.puntas[1 - libre->second];
            }
            if (area.vertices.size() > 2 && distance(aqui, primera.puntas[0]) <= cerca) todas.push_back(area);
        }
        return todas;
    }

private:
    struct Linea {
        std::array<Point, 2> puntas;
        bool usada = false;
    };
    using Punta = std::pair<std::size_t, int>; // line, and which of its ends

    // Cells are 64 times `cerca` wide, so a search touches one column, or two near an edge: with
    // `cerca` as 1, a point at 31.5 looks from 30.5 to 32.5, columns 0 and 1.
    static qint64 columna(double x) { return std::llround(x / (64 * cerca)); }
    static qint64 casilla(qint64 columna, qint64 fila) { return columna * (qint64(1) << 32) + fila; }
    std::vector<Punta> en(Point p) const {
        std::vector<Punta> halladas;
        for (qint64 x = columna(p.x - cerca); x <= columna(p.x + cerca); ++x)
            for (qint64 y = columna(p.y - cerca); y <= columna(p.y + cerca); ++y)
                for (auto [it, fin] = casillas.equal_range(casilla(x, y)); it != fin; ++it)
                    if (distance(lineas[it->second.first].puntas[it->second.second], p) < cerca)
                        halladas.push_back(it->second);
        return halladas;
    }

    std::vector<Linea> lineas;
    std::unordered_multimap<qint64, Punta> casillas;
};

bool todoALaVista(const Document &documento) {
    for (const Layer &capa : documento.layers())
        if (capa.frozen || capa.off) return false;
    return true;
}

bool acabaSola(const Document &documento, Point p) {
    return documento.at(p, cerca, CarasTodas).size() <= 1;
}

} // namespace

// Say a hidden wall leaves one face ending at (2, 0) and the next going on from (2.1, 0), while
// both walls share (2, 0.2) on the far side. The search starts at that shared point and steps over
// to the ends of the other faces there, which gives the stretch from (2, 0) to (2.1, 0).
std::vector<TramoAbierto> TramosAbiertos(const Document &documento, const Entity &cara, const Entity &otra,
                                         bool trasPilares) {
    std::vector<TramoAbierto> tramos;
    if (!trasPilares && todoALaVista(documento)) return tramos; // each wall closes what it meets
    const Cara suya = *CaraDe(cara.shape);
    struct Enfrente {
        EntityPtr cara;
        Point hasta;
    };
    Filter tambienOcultas = CarasTodas;
    tambienOcultas.unseen = true;
    const auto enfrente = [&](Point en, Id salvo) { // of the walls that end there, their other faces
        std::vector<Enfrente> otras;
        for (const Id id : documento.at(en, cerca, tambienOcultas)) {
            const EntityPtr sigue = id == salvo ? nullptr : EntidadEnlazada(documento, documento[id]);
            if (!sigue || !CaraDe(sigue->shape)) continue;
            const bool primero = distance(PrimerExtremoCara(documento[id]), en) < cerca;
            otras.push_back({sigue, (primero ? PrimerExtremoCara : SegundoExtremoCara)(*sigue)});
        }
        return otras;
    };
    for (const auto extremo : {PrimerExtremoCara, SegundoExtremoCara}) {
        const Point desde = extremo(cara), dentro = extremo(otra);
        if (trasPilares && !acabaSola(documento, desde)) continue;
        // Hidden walls take part in the search, but the face that goes on must itself be visible,
        // and its end must not be where this one ends already.
        const auto vale = [&](const Enfrente &una) {
            return distance(desde, una.hasta) > cerca &&
                   std::ranges::count(documento.at(una.hasta, cerca, CarasTodas), una.cara->id) &&
                   !(trasPilares && !acabaSola(documento, una.hasta));
        };
        const auto enLinea = [&](const Enfrente &una) {
            const Cara sigue = *CaraDe(una.cara->shape);
            const bool escalon = Largo(sigue) < cerca; // between two walls that are offset
            // Two faces in line can each find the gap between them; the order of ids lets one of
            // them report it.
            return (escalon ? EstaEn(suya, una.hasta) : una.cara->id >= cara.id && EnLinea(suya, sigue)) && vale(una);
        };
        for (const Enfrente &una : enfrente(dentro, otra.id)) {
            if (enLinea(una)) {
                tramos.push_back({desde, una.hasta, dentro, una.cara->id});
                continue;
            }
            const std::vector<Enfrente> cruzadas = enfrente(una.hasta, una.cara->id); // past a wall on the far side
            if (const auto tras = std::ranges::find_if(cruzadas, enLinea); tras != cruzadas.end()) {
                tramos.push_back({desde, tras->hasta, dentro, tras->cara->id});
            } else if (const auto esquina = trasPilares && una.cara->id >= cara.id && vale(una)
                                                ? CorteCaras(suya, *CaraDe(una.cara->shape), desde)
                                                : std::nullopt) {
                // A pillar in a corner: a level face ending at (3, 0) and an upright one ending at
                // (3.4, 0.4) meet at (3.4, 0), and the gap goes round by that point in two
                // stretches.
                tramos.push_back({desde, *esquina, dentro, una.cara->id});
                tramos.push_back({*esquina, una.hasta, dentro, una.cara->id});
            }
        }
    }
    return tramos;
}

PartesMuros PartesDe(const Document &documento, std::span<const Id> ids) {
    PartesMuros todo;
    std::unordered_set<Id> vistas;
    Finales finales;
    for (const Id id : ids) {
        const EntityPtr una = documento.find(id);
        // The other face is marked as seen further down, so a pair gives one part whether one or
        // both of its ids are passed in.
        if (!una || (!EsCaraMuro(*una) && !EsMocheta(*una)) || !vistas.insert(id).second) continue;
        const EntityPtr otra = EntidadEnlazada(documento, *una);
        const auto a = CaraDe(una->shape), b = otra ? CaraDe(otra->shape) : std::nullopt;
        if (!a || !b) {
            todo.sinPareja.push_back(id);
            continue;
        }
        vistas.insert(otra->id);
        if (Largo(*a) < cerca || Largo(*b) < cerca) { // closes a step, or what a corner has left of a wall
            const Cara &larga = Largo(*a) < cerca ? *b : *a, &punta = &larga == &*b ? *a : *b;
            if (Largo(larga) < cerca) { // nothing is left of it between a corner and a jamb
                finales.anade(a->start, b->start);
                todo.restos.push_back({a->start, b->start});
                continue;
            }
            finales.anade(larga.start, larga.end);
            for (const Point hasta : {larga.start, larga.end}) // no wall ends at it where a jamb follows
                if (hayMocheta(documento, punta.start, hasta)) {
                    finales.anade(punta.start, hasta);
                    todo.restos.push_back({punta.start, hasta});
                }
            continue;
        }
        ParteMuro parte{.caras = {id, otra->id}, .contorno = contorno(*a, *b), .hueco = EsMocheta(*una)};
        parte.curva = a->radio > 0;
        parte.grueso = parte.hueco ? Largo(*a) : GruesoDe({{*a, *b}});
        // Jambs run along their door, in a curved wall slightly longer than its thickness.
        if (const auto muro = parte.hueco ? curvoDe(documento, *a) : std::nullopt) {
            parte.grueso = GruesoDe(*muro);
            parte.contorno = contorno(Entre(muro->caras[0], a->start, b->start), Entre(muro->caras[1], a->end, b->end));
        }
        // A jamb stands square to its wall, so 90 is added: one at 90° gives 180 and then 0, like
        // a wall at 0°. Rounding comes before the remainder, or 179.9999999 would stay far from 0.
        const double rumbo = angle(a->start, a->end) * 180 / pi + (parte.hueco ? 90 : 0);
        parte.orientacion = std::fmod(std::round(rumbo * 1e5) / 1e5, 180);
        if (!parte.hueco) {
            finales.anade(a->start, b->start);
            finales.anade(a->end, b->end);
            // A wall covered by a pillar is no part, but its end lines are in already, so the
            // areas next to it can still close.
            if (TapadoPorPilar(documento, {.caras = {*a, *b}})) continue;
        }
        todo.partes.push_back(std::move(parte));
    }
    // Runs once all ends are in: an end that looks alone earlier may still be met by a later wall.
    for (const ParteMuro &parte : todo.partes) {
        const auto sola = [&](const Vertex &punta) { return finales.acabaSola(punta.at); };
        if (parte.hueco || std::ranges::none_of(parte.contorno.vertices, sola)) continue;
        for (const int k : {0, 1})
            for (const TramoAbierto &tramo :
                 TramosAbiertos(documento, documento[parte.caras[k]], documento[parte.caras[1 - k]], true))
                finales.anade(tramo.desde, tramo.hasta); // the wall that stands there is hidden, or a pillar
    }
    todo.uniones = finales.areas();
    return todo;
}

PartesMuros ConVecinos(const Document &documento, const PartesMuros &muros) {
    const Filter caras{.tags = {etiqueta::Muro, etiqueta::MuroCurvo, etiqueta::Mocheta}};
    std::vector<Id> ids;
    for (const ParteMuro &parte : muros.partes)
        ids.insert(ids.end(), parte.caras.begin(), parte.caras.end());
    std::unordered_set<Id> vistas(ids.begin(), ids.end());
    // Each round looks only at what the one before added: if the two faces of a wall bring in
    // four, the second round goes from index 2 up to 6.
    for (std::size_t i = 0, vuelta = 0; vuelta < 3; ++vuelta)
        for (const std::size_t fin = ids.size(); i < fin; ++i) {
            const Shape &forma = documento[ids[i]].shape;
            for (const Point punta : {curves::start(forma), curves::end(forma)})
                for (const Id id : documento.at(punta, cerca, caras)) {
                    const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
                    if (!otra || !vistas.insert(id).second) continue;
                    ids.push_back(id);
                    if (vistas.insert(otra->id).second) ids.push_back(otra->id);
                }
        }
    // The given walls lead the list, so their parts keep their indexes and those of the neighbours
    // come after.
    return PartesDe(documento, ids);
}

MurosPorSitio::MurosPorSitio(PartesMuros muros) : PartesMuros(std::move(muros)) {
    // Boxes go in by index, and Pasan uses what a search returns as an index into these vectors,
    // so their order must not change afterwards.
    for (const ParteMuro &parte : partes)
        dondePartes.pon(curves::box(parte.contorno));
    for (const Polyline &encuentro : uniones)
        dondeUniones.pon(curves::box(encuentro));
    for (const auto &[una, otra] : restos)
        dondeRestos.pon({una, otra});
}

bool Pasan(const MurosPorSitio &muros, const Polyline &encuentro, const std::function<bool(std::size_t)> &suyo) {
    const auto esquina = [&](const Vertex &v) {
        return std::ranges::any_of(encuentro.vertices, [&](const Vertex &w) { return distance(v.at, w.at) < cerca; });
    };
    const Box aqui = curves::box(encuentro).grown(cerca);
    int cuantos = 0;
    double grueso = 0, ajeno = 0; // the largest of both
    for (const std::size_t i : muros.dondePartes.en(aqui)) {
        const ParteMuro &parte = muros.partes[i];
        // Two corners at the meeting mean that a whole end of the wall is there; touching it with
        // one is not enough.
        if (parte.hueco || std::ranges::count_if(parte.contorno.vertices, esquina) < 2) continue;
        double &mayor = suyo(i) ? grueso : ajeno;
        mayor = std::max(mayor, parte.grueso);
        cuantos += &mayor == &grueso;
    }
    // Needs the final `grueso`, so it follows the loop above: a rest counts only if it is as long
    // as the thickest of the chosen walls is thick.
    for (const std::size_t i : muros.dondeRestos.en(aqui)) { // it goes on beyond a jamb
        const auto &[una, otra] = muros.restos[i];
        cuantos += esquina({una}) && esquina({otra}) && std::abs(distance(una, otra) - grueso) < cerca;
    }
    // Two chosen walls of 0.2 pass another of 0.1; a single one does not pass it, however thick.
    // With two walls on each side and equal thickness, either side passes.
    return !ajeno || (cuantos > 1 && grueso > ajeno - cerca);
}
