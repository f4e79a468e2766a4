#include "pilares_movidos.h"

#include "caras_muro.h"
#include "document/editing.h"
#include "geometry/curves.h"
#include "longitud.h"
#include "muros.h"
#include "recubrimiento.h"

#include <set>

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

// Hidden ones too, which stay where they are.
const Filter PilaresOcultos{.kinds = {Kind::Insert}, .blocks = {PrefijoPilar}, .unseen = true};

// A copy of a pillar for which walls have made room, or which has a covering.
void rodeaCopia(Document &documento, const Entity &copia) {
    const std::optional<Pilar> pilar = LeePilar(documento, copia.as<Insert>()->block);
    if (!pilar || !HizoSitio(copia)) return;
    const double grueso = GruesoRecubrimiento(documento, copia);
    OlvidaSitio(documento, copia.id);
    DevuelveSitio(documento, documento[copia.id]); // only what came of its covering
    RodeaPilar(documento, copia.id, *pilar, grueso);
    documento.bringToFront(copia.id);
}

// The wall that came with it has become one with another, which goes on there.
bool pasaMuro(const Document &documento, const Entity &pilar) {
    return std::ranges::any_of(TomadoPor(pilar), [&](const Line &tomado) {
        return !documento.at(midpoint(tomado.start, tomado.end), cerca, CarasTodas).empty();
    });
}

// What walls leave free where one without a place of its own stood belongs to another one, which stands there now.
bool esDeOtro(const Document &documento, const Entity &pilar) {
    return !HizoSitio(pilar) && std::ranges::any_of(documento.in(documento.box(pilar), Reach::Crossing, PilaresOcultos),
                                                    [&](Id id) { return id != pilar.id && HizoSitio(documento[id]); });
}

// Its walls went along when it was moved, but nobody had chosen the lines of its covering.
void llevaRecubrimiento(Document &documento, const Cambio &pilar, const std::vector<Cambio> &cambios) {
    if (FinalesEnPilar(documento, *pilar.after) <= FinalesEnPilar(documento, *pilar.before)) return;
    const Transform paso =
        placement(*pilar.after->as<Insert>(), {}) * placement(*pilar.before->as<Insert>(), {}).inverse();
    for (const Id linea : RecubrimientoDe(documento, *pilar.before))
        if (std::ranges::none_of(cambios,
                                 [&](const Cambio &cambio) { return cambio.after && cambio.after->id == linea; }))
            editing::transform(documento, std::array{linea}, paso);
}

void ajustaPilares(Document &documento, const std::vector<Cambio> &cambios) {
    std::vector<EntityPtr> idos;
    for (const Cambio &cambio : cambios) {
        const Insert *antes = cambio.before ? cambio.before->as<Insert>() : nullptr,
                     *ahora = cambio.after ? cambio.after->as<Insert>() : nullptr;
        if ((!antes && !ahora) || (antes && ahora && *antes == *ahora)) continue;
        // One that has moved with its walls has its place there. By their thickness: a face lies where the other one
        // did.
        const bool queda = antes && ahora && !esDeOtro(documento, *cambio.before);
        if (queda) llevaRecubrimiento(documento, cambio, cambios);
        const auto alli = queda ? SitioQueTiene(documento, *cambio.before) : 0,
                   aqui = ahora ? SitioQueTiene(documento, *cambio.after) : 0;
        if (antes && (!ahora || (alli && alli >= aqui)))
            idos.push_back(cambio.before);
        else if (aqui && (antes || !pasaMuro(documento, *cambio.after)))
            AsientaPilar(documento, cambio.after->id);
        else if (!antes)
            rodeaCopia(documento, *cambio.after);
        else if (HizoSitio(*cambio.after))
            idos.push_back(cambio.before); // a round one that stood free has no covering
    }
    if (!idos.empty()) RetiraPilares(documento, idos);
}

// What was copied of the covering of a pillar, without the pillar, goes; what was moved or stretched so goes back.
void juntaRecubrimientosSueltos(Document &documento, const std::vector<Cambio> &cambios) {
    for (const Cambio &cambio : cambios) {
        const Property *grueso = cambio.after && documento.find(cambio.after->id)
                                     ? cambio.after->properties().find(etiqueta::Recubrimiento)
                                     : nullptr;
        if (!grueso) continue;
        const Id linea = cambio.after->id;
        const auto esDePilar = [&] {
            const Box alrededor = documento.box(documento[linea]).grown(2 * grueso->real());
            return std::ranges::any_of(documento.in(alrededor, Reach::Crossing, PilaresOcultos), [&](Id pilar) {
                return std::ranges::count(RecubrimientoDe(documento, documento[pilar]), linea) > 0;
            });
        };
        const auto pon = [&](const Shape &forma) {
            documento.change(linea, [&](Entity &entidad) { entidad.shape = forma; });
        };
        if (esDePilar()) continue;
        if (!cambio.before)
            documento.remove(linea);
        else if (pon(cambio.before->shape), !esDePilar())
            pon(cambio.after->shape);
    }
}

// How far all walls went that ended at the pillar. None: one of them has stayed, or became one with another.
std::optional<Point> pasoDeSusMuros(const std::vector<Cambio> &cambios, const Entity &pilar) {
    std::optional<Point> paso;
    for (const Line &tomado : TomadoPor(pilar))
        for (const Point p : {tomado.start, tomado.end})
            for (const Cambio &cambio : cambios) {
                const auto extremo =
                    cambio.before && EsCaraMuro(*cambio.before) ? ExtremoEnPunto(p, *cambio.before) : std::nullopt;
                if (!extremo) continue;
                if (!cambio.after || !EsCaraMuro(*cambio.after)) return {};
                const Point suyo = ExtremosCara(*cambio.after)[*extremo] - p;
                if (paso && distance(*paso, suyo) > cerca) return {};
                paso = suyo;
            }
    return paso;
}

// Those on locked or hidden layers stay where they are when their walls go.
void dejaPilaresFijos(Document &documento, const std::vector<Cambio> &cambios) {
    std::set<Id> fijos;
    for (const Cambio &cambio : cambios)
        if (cambio.before && EsCaraMuro(*cambio.before))
            for (const Point fin : ExtremosCara(*cambio.before))
                for (const Id id : documento.in(Box(fin, fin).grown(0.1_m), Reach::Crossing, PilaresOcultos))
                    if (const Layer &capa = documento.layers()[documento[id].layer];
                        (capa.locked || capa.frozen) && OcupaSitio(documento[id]))
                        fijos.insert(id);
    for (const Id id : fijos) {
        const std::vector<Line> tomado = TomadoPor(documento[id]);
        const auto sigue = [&](const Line &tramo) {
            return std::ranges::any_of(documento.at(tramo.start, cerca, CarasTodas), [&](Id cara) {
                return ExtremoEnPunto(tramo.start, documento[cara]).has_value();
            });
        };
        if (tomado.empty() || std::ranges::any_of(tomado, sigue)) continue;
        if (const auto paso = pasoDeSusMuros(cambios, documento[id])) PierdeMuros(documento, id, *paso);
        RehaceRecubrimiento(documento, id);
    }
}

// A locked one is left alone only in a wall that is locked too.
bool seRodea(const Document &documento, const Entity &pilar) {
    const auto fija = [&](const Entity &entidad) { return documento.layers()[entidad.layer].locked; };
    return !fija(pilar) || std::ranges::none_of(TomadoPor(pilar), [&](const Line &tramo) {
        return std::ranges::any_of(documento.at(tramo.start, cerca, CarasTodas),
                                   [&](Id cara) { return fija(documento[cara]); });
    });
}

// Pillars at which a wall ended that has gone, or to which one has come, or come back.
void cierraPilares(Document &documento, const std::vector<Cambio> &cambios) {
    std::set<Id> cruzados, pilares;
    for (const Cambio &cambio : cambios)
        if (cambio.after && EsCaraMuro(*cambio.after))
            for (const Id id : documento.in(curves::box(cambio.after->shape), Reach::Crossing, PilaresTodos))
                if (seRodea(documento, documento[id])) cruzados.insert(id);
    for (const Id id : cruzados)
        if (!CortaCruzados(documento, id)) pilares.insert(id);
    for (const Cambio &cambio : cambios)
        for (const EntityPtr &cara : {cambio.before, cambio.after}) {
            if (!cara || !EsCaraMuro(*cara)) continue;
            for (const Point fin : ExtremosCara(*cara))
                for (const Id id : documento.in(Box(fin, fin).grown(0.1_m), Reach::Crossing, PilaresTodos))
                    if (seRodea(documento, documento[id])) pilares.insert(id);
        }
    for (const Id id : pilares)
        RehaceRecubrimiento(documento, id);
}

} // namespace

void AjustaPilares(Document &documento, const std::vector<Cambio> &todos, const std::vector<Cambio> &cambios) {
    ajustaPilares(documento, todos);
    juntaRecubrimientosSueltos(documento, cambios);
    dejaPilaresFijos(documento, todos);
    cierraPilares(documento, todos);
}

// A hatch that fills it, or leaves it out.
static bool trataDe(const Hatch &trama, const Box &pilar) {
    return std::ranges::any_of(trama.loops, [&](const Loop &lazo) {
        return pilar.contains(curves::box(Polyline{lazo.vertices, true}));
    });
}

void SubePilares(Document &documento, const std::vector<Cambio> &cambios) {
    std::set<Id> tapados;
    for (const auto &[antes, ahora, espacio] : cambios) {
        const EntityPtr nueva = !antes && espacio == documento.space() ? documento.find(ahora->id) : nullptr;
        const Hatch *trama = nueva ? nueva->as<Hatch>() : nullptr;
        if (!trama && !(nueva && EsCaraMuro(*nueva))) continue;
        for (const Id id : documento.concerning(documento.box(*nueva), PilaresTodos)) // also one that it lies in
            if (!OcupaSitio(documento[id]) && !(trama && trataDe(*trama, documento.box(documento[id]))))
                tapados.insert(id);
    }
    Undo paso(documento);
    for (const Id id : tapados)
        documento.bringToFront(id);
    paso.commit();
}
