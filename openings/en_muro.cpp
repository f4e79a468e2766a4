/*
 * Brings openings, their jambs and the walls around them back into agreement after a step, and
 * also while an opening is put in, taken out or slid. AjustaMuros runs the passes in a fixed
 * order: duplicates go, pillars are settled, then jambs, openings that a wall has covered, and
 * openings that came, left or moved. The passes share a CierraHuecos, which closes gaps at once
 * but joins walls at the end, and a set of openings without room, which the last pass may shorten.
 * Nearly every way into a wall leads through metePuesta. An opening that finds no place carries
 * the thickness of its former wall as a property, which later attempts read.
 */
#include "en_muro.h"

#include "abertura.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "muros.h"
#include "pilares_movidos.h"
#include "recubrimiento.h"
#include "tapados.h"

#include <set>

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

Point medioDe(const Entity &mocheta) {
    return curves::middle(mocheta.shape);
}

// Whether a wall ends at a jamb: not in the gap, where what is to be torn down may stand.
bool acabaMuro(const Document &documento, const Entity &mocheta, const Entity &enfrente,
               const Filter &caras = CarasLibres) {
    // Only the start of the jamb is tested, so the result is about the face that passes through
    // that point.
    const Line &una = std::get<Line>(mocheta.shape), &otra = std::get<Line>(enfrente.shape);
    // Points from this jamb to the one opposite, across the gap.
    const Point hueco = midpoint(otra.start, otra.end) - midpoint(una.start, una.end);
    return std::ranges::any_of(documento.at(una.start, cerca, caras), [&](Id id) {
        const Cara cara = *CaraDe(documento[id].shape);
        const auto fin = ExtremoEnPunto(una.start, documento[id]);
        // The sign turns the face so that it points out through the end that touches the jamb.
        // With a gap of 0.9 to the right, a face that comes from the left and ends here gives 0.9
        // > 0.45; one that starts here and runs into the gap gives -0.9. A face shorter than the
        // tolerance has no usable direction and counts as ending.
        return fin &&
               (Largo(cara) < cerca || dot(RumboEn(cara, una.start), hueco) * (*fin ? 1 : -1) > length(hueco) / 2);
    });
}

// Of a wall on a locked layer, which keeps its gap.
bool esFija(const Document &documento, const Entity &mocheta, const Entity &enfrente) {
    // The order of the two matters: it is the wall at the first jamb that is looked at. No free
    // face may end there, and then either the jamb's own layer is locked or a face turns up once
    // the filter lets all of them through.
    return !acabaMuro(documento, mocheta, enfrente) &&
           (documento.layers()[mocheta.layer].locked || acabaMuro(documento, mocheta, enfrente, CarasTodas));
}
bool esFija(const Document &documento, const std::array<Id, 2> &mochetas) {
    return esFija(documento, documento[mochetas[0]], documento[mochetas[1]]);
}

// What an opening was made into stays in its gap.
bool repuesto(const Document &documento, const Box &hueco, const std::vector<Cambio> &cambios) {
    // Relies on each change having at least one side: without a before, the after is read unasked.
    return std::ranges::any_of(cambios, [&](const Cambio &cambio) {
        return !cambio.before && !EsCaraMuro(*cambio.after) && !EsMocheta(*cambio.after) &&
               documento.box(*cambio.after).meets(hueco);
    });
}

// Whether a wall has been drawn in a gap.
bool tapiado(const Document &documento, const Muro &hueco, const std::vector<Cambio> &cambios) {
    // The middle of the new wall must lie in the gap. A long wall that merely runs through it,
    // with its middle elsewhere, does not count.
    return std::ranges::any_of(cambios, [&](const Cambio &cambio) {
        // The face may have been drawn in this step and be gone again by now, so it is looked up
        // before its wall is asked for.
        const bool nueva = !cambio.before && EsCaraMuro(*cambio.after) && documento.find(cambio.after->id);
        const auto muro = nueva ? MuroDe(documento, cambio.after->id) : std::nullopt;
        return muro && ContieneMuro(hueco, midpoint(curves::middle(FormaDe(muro->caras[0])),
                                                    curves::middle(FormaDe(muro->caras[1]))));
    });
}

// A jamb that was turned by next to nothing has not gone.
bool mismaMocheta(const Entity &una, const Entity &otra) {
    return MismosExtremos(std::get<Line>(una.shape), std::get<Line>(otra.shape));
}

// Whether there is a jamb in its place again.
bool hechaDeNuevo(const Document &documento, const Entity &mocheta) {
    // The new jamb has other ids, so it is recognised by place: candidates are those that touch
    // the old start, and then both ends are compared.
    const std::vector<Id> aqui = documento.at(std::get<Line>(mocheta.shape).start, cerca, MochetasTodas);
    return std::ranges::any_of(aqui, [&](Id id) { return mismaMocheta(documento[id], mocheta); });
}

// Whether something stands in that gap now: another opening, or what the old one was made into.
bool ocupado(const Document &documento, const std::array<Id, 2> &mochetas, const std::vector<Cambio> &cambios,
             bool borrada) {
    // The box spans both jambs, so that whatever stands between them is met.
    Box hueco = documento.box(documento[mochetas[0]]);
    hueco.add(documento.box(documento[mochetas[1]]));
    for (const Id id : documento.in(hueco, Reach::Crossing, {.kinds = {Kind::Insert}}))
        if (const auto otra = AberturaDe(documento, documento.find(id)))
            if (const auto suyas = MochetasPropias(documento, *otra);
                suyas && std::ranges::is_permutation(*suyas, mochetas))
                return true;
    // A replacement counts only when the opening was erased. If it was moved away, something new
    // in its gap does not keep the gap from being closed.
    return borrada && repuesto(documento, hueco, cambios);
}

// Empty in two cases that the caller cannot tell apart: no wall is there, or the wall has no room.
std::optional<PlanHueco> planPara(const Document &documento, const Abertura &abertura, double grueso, bool girada) {
    const auto muro = MuroQueOcupa(documento, abertura);
    return muro ? PlanEn(documento, *muro, abertura, grueso, girada) : std::nullopt;
}

const QString dejado = "GRUESO"; // on an opening that stands free: of the wall that it left
// metePuesta writes this when it finds no place and takes it off when it succeeds; gruesoDeOrigen
// and meteSinSitio read it.
void recuerdaGrueso(Document &documento, Id abertura, double grueso) {
    documento.change(abertura, [&](Entity &entidad) {
        entidad.editProperties([&](Properties &p) { p.set({dejado, Property::Real, grueso}); });
    });
}

// False: it stands in a wall, but does not fit there.
bool metePuesta(Document &documento, const Abertura &abertura, double grueso, bool girada, bool tapada = false) {
    // Only the search for the wall uses the shifted copy. The plan is still made from the place
    // where the opening really stands.
    Abertura enMedio = abertura; // what covers it stands over one end
    if (tapada) enMedio.insercion.position = midpoint(abertura.insercion.position, abertura.fin());
    const auto muro = MuroQueOcupa(documento, enMedio);
    const Point aqui = muro ? Pie(muro->cara, abertura.insercion.position) : Point{};
    auto plan = muro ? PlanEn(documento, *muro, abertura, grueso, girada) : std::nullopt;
    // Where its wall is as it was, it makes way for one across. At a corner that has another angle now, it misses its
    // place by a hair.
    if (!plan && muro) {
        // A covered opening may be put alongside, at whatever distance, if the wall is as thick
        // there as the one it stood in. In other cases the place alongside must be nearer than
        // Rendija().
        const bool haySitio = tapada && std::abs(distance(aqui, Pie(muro->opuesta, aqui)) - grueso) < cerca;
        const auto alLado = PlanAlLado(*muro, abertura, aqui, girada);
        if (alLado && (haySitio || distance(alLado->hueco->bloque.at, abertura.insercion.position) < Rendija()))
            plan = alLado;
    }
    if (!plan) {
        // 0 stands for an unknown thickness, and noting that would help nobody later.
        if (grueso > 0) recuerdaGrueso(documento, abertura.id, grueso);
        const auto llegaA = [&](Point p) { // from the gap of another one, where no wall is
            Abertura parte = abertura;
            parte.insercion.position = p;
            return MuroQueOcupa(documento, parte).has_value();
        };
        const Point fin = abertura.fin(), medio = midpoint(abertura.insercion.position, fin);
        // True means that it stands free, which is no failure. When it came out of a wall of known
        // thickness, its middle and its end must be clear of walls and gaps, too: with its
        // insertion point in the gap of another door and its end in the wall beyond, the result is
        // false.
        return !muro && !(grueso > 0 && (llegaA(medio) || llegaA(fin) || EnHueco(documento, medio)));
    }
    // From here on it succeeds. The gap is cut first, and the insertion is then made from the same
    // plan.
    CortaHueco(documento, *plan);
    Insert puesta = Puesta(documento, *plan);
    // A block of its own keeps the size it was scaled to, while the plan decides the side: a plan
    // with xScale -1 and an old scale of 1.5 give -1.5. The old signs are dropped, or a mirrored
    // block would be mirrored twice.
    if (std::holds_alternative<Propia>(plan->pieza)) { // its block is not made anew
        puesta.xScale *= std::abs(abertura.insercion.xScale);
        puesta.yScale = std::abs(abertura.insercion.yScale);
    }
    documento.change(abertura.id, [&](Entity &entidad) {
        entidad.shape = puesta;
        // It has a wall again, so the note must go: meteTapadas passes over openings that carry
        // it, and meteSinSitio would try them anew.
        if (entidad.properties().has(dejado)) entidad.editProperties([](Properties &p) { p.removeAll(dejado); });
    });
    documento.bringToFront(abertura.id);
    return true;
}

// A gap without joinery is nothing but its jambs: it goes where they go. False: there is no room for it.
bool meteHueco(Document &documento, Id mocheta, Id otra) {
    // Copies, because the jambs themselves are removed further down.
    const Line una = std::get<Line>(documento[mocheta].shape), fin = std::get<Line>(documento[otra].shape);
    const Point borde = midpoint(una.start, una.end), medio = midpoint(borde, midpoint(fin.start, fin.end));
    auto aqui = MuroEnPunto(documento, medio);
    if (!aqui) aqui = MuroEnPunto(documento, borde); // in a curved one
    const auto muro = aqui ? CarasDe(documento, aqui->ids[0]) : std::nullopt;
    if (!muro) return false;
    const Point principio = Pie(muro->cara, una.start), rumbo = Pie(muro->cara, fin.start) - principio;
    // The width comes from the distance between the jambs, the thickness from the wall where they
    // have arrived, not from the wall that they left.
    const Vano vano{length(rumbo), GruesoDe(*aqui)};
    const auto sitio = SitioEn(*muro, vano.ancho, dot(rumbo, RumboEn(muro->cara, principio)) > 0, principio);
    // Of the two ways to lay the gap, the one is taken whose face runs the same way as the old
    // jambs did, from the first to the second.
    for (const bool espejo : {false, true})
        if (const auto hueco = sitio ? Situa(*muro, vano, {Modo::Fijo}, *sitio, espejo) : std::nullopt;
            hueco && dot(hueco->cara[1] - hueco->cara[0], rumbo) > 0) {
            // CortaHueco gives the gap jambs of its own, so the old pair has to go. After true,
            // the ids that were passed in are no longer valid.
            CortaHueco(documento, {vano, muro, hueco});
            documento.remove(mocheta);
            documento.remove(otra);
            return true;
        }
    return false;
}

// Where a wall was erased up to a door, and the new one goes on through its gap.
std::vector<std::array<Id, 2>> mochetasCubiertas(const Document &documento, const std::vector<Cambio> &cambios) {
    // The smaller id comes first in each pair, so that a gap met from both of its jambs is entered
    // once.
    std::set<std::array<Id, 2>> todas;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (antes || !EsCaraMuro(*ahora) || !documento.find(ahora->id)) continue;
        const auto muro = MuroDe(documento, ahora->id);
        // A new wall shows up with each of its two faces; it is handled for the first alone.
        if (!muro || muro->ids[0] != ahora->id) continue;
        for (const Id id : documento.in(CajaDe(*muro), Reach::Crossing, MochetasLibres)) {
            const EntityPtr una = documento.find(id), otra = EntidadEnlazada(documento, *una);
            // The jamb may run from either face to the other, so both directions are tried.
            const auto cubre = [&](const EntityPtr &mocheta) { // as thick as the wall was
                const Line &linea = *mocheta->as<Line>();
                return (EstaEn(muro->caras[0], linea.start) && EstaEn(muro->caras[1], linea.end)) ||
                       (EstaEn(muro->caras[1], linea.start) && EstaEn(muro->caras[0], linea.end));
            };
            // Where walls still end at both jambs, the sum is 2 and the gap is whole. With the
            // wall erased on one side it is 1, and the new wall may take the gap over.
            if (otra && una->layer == ahora->layer && cubre(una) && cubre(otra) &&
                ContieneMuro(*muro, midpoint(medioDe(*una), medioDe(*otra))) &&
                acabaMuro(documento, *una, *otra) + acabaMuro(documento, *otra, *una) < 2)
                todas.insert({std::min(id, otra->id), std::max(id, otra->id)});
        }
    }
    return {todas.begin(), todas.end()};
}

// Closes gaps. Walls that ended in one join the wall that is whole there, once all openings stand where they belong.
class CierraHuecos {
public:
    explicit CierraHuecos(Document &d) : documento(d) {}
    void cierra(const std::array<Id, 2> &mochetas) {
        const Line &una = *documento[mochetas[0]].as<Line>(), &otra = *documento[mochetas[1]].as<Line>();
        // The walls beside the gap must be gathered before it is closed, for they are found by
        // means of its jambs.
        std::ranges::copy(AcabanAlLado(documento, EntreMochetas(una, otra)), std::back_inserter(acababan));
        CierraHueco(documento, mochetas[0]);
    }
    // To be called once, after the last gap has been closed or cut; joining earlier would work on
    // faces that are still going to change.
    void une() {
        for (const auto &[cara, extremo] : acababan)
            if (const EntityPtr una = documento.find(cara)) {
                // The face may have been lengthened or shortened since, so its end is read afresh.
                // It finds itself at that point, and only a second face there makes a junction.
                const Point fin = extremo ? SegundoExtremoCara(*una) : PrimerExtremoCara(*una);
                if (documento.at(fin, cerca, CarasLibres).size() > 1) RehaceUniones(documento, cara, extremo);
            }
    }

private:
    Document &documento;
    // A face and which of its ends: 0 is the first, anything else the second.
    std::vector<std::pair<Id, int>> acababan;
};

// Jambs that went without their walls left the gap open, and lie across a whole wall where they have arrived. Gives
// whether one stays, as its wall does.
bool ajustaMochetas(Document &documento, const std::vector<Cambio> &insertados, const std::vector<Cambio> &cambios,
                    CierraHuecos &huecos, std::set<Id> &sinHueco) {
    bool fijo = false;
    // Points into `cambios`, which must stay as it is while this map is in use.
    std::unordered_map<Id, const Cambio *> tocadas;
    for (const Cambio &cambio : cambios)
        if (const Entity &una = cambio.before ? *cambio.before : *cambio.after; una.as<Line>() && EsMocheta(una))
            tocadas.emplace(una.id, &cambio);
    std::vector<std::array<Entity, 2>> dejadas;
    std::vector<std::array<Id, 2>> sueltas;
    for (const auto &[id, cambio] : tocadas) {
        const Id pareja = ParejaDe(cambio->before ? *cambio->before : *cambio->after);
        const auto otro = tocadas.find(pareja);
        // One jamb was moved alone while its partner stayed, at a gap whose wall is locked.
        if (otro == tocadas.end() && cambio->before && cambio->after && documento.find(pareja) &&
            !mismaMocheta(*cambio->before, *cambio->after) && esFija(documento, *cambio->before, documento[pareja])) {
            documento.change(id, [&](Entity &una) { una.shape = cambio->before->shape; }); // the wall has not followed
            fijo = true;
        }
        // A pair is handled once, from its smaller id, and only when the step has touched both
        // jambs.
        if (otro == tocadas.end() || pareja < id) continue;
        const auto &[antes, ahora, espacio] = *cambio;
        const auto &[otraAntes, otraAhora, otroEspacio] = *otro->second;
        const bool hubo = antes && otraAntes, hay = ahora && otraAhora;
        // Nothing to do when both are where they were, nor when both are gone but others stand in
        // their place.
        if (hubo && hay && mismaMocheta(*antes, *ahora) && mismaMocheta(*otraAntes, *otraAhora)) continue;
        if (hubo && !hay && hechaDeNuevo(documento, *antes) && hechaDeNuevo(documento, *otraAntes)) continue;
        const auto acaba = [&](const Entity &una, const Entity &otra) {
            return acabaMuro(documento, una, otra, CarasTodas);
        };
        // The pair has moved away, yet another one stands in its old place, as when a copy was
        // left behind. The gap there is in use.
        const bool hayOtras = hubo && hay && hechaDeNuevo(documento, *antes) && hechaDeNuevo(documento, *otraAntes);
        // Walls still end on both sides of the old place, so it was left open. Those on locked
        // layers count here; whether it may be closed is decided later.
        if (hubo && !hayOtras && acaba(*antes, *otraAntes) && acaba(*otraAntes, *antes)) {
            Box hueco = documento.box(*antes);
            hueco.add(documento.box(*otraAntes));
            // Jambs that moved leave a gap to close in any case. If they were erased, what was
            // drawn in the gap may be what the user wants there.
            if (hay || (!repuesto(documento, hueco, cambios) &&
                        !tapiado(documento, EntreMochetas(*antes->as<Line>(), *otraAntes->as<Line>()), cambios)))
                dejadas.push_back({*antes, *otraAntes});
        }
        // On how many sides a free wall ends where the jambs are now. Jambs that are gone get 2,
        // so that they are not taken for loose ones.
        const int cierran =
            hay ? acabaMuro(documento, *ahora, *otraAhora) + acabaMuro(documento, *otraAhora, *ahora) : 2;
        // 0: the pair was dropped in the middle of a whole wall, or stands free. 1 is loose only
        // if a wall runs through the middle between them, as when one jamb has landed on the end
        // of that wall.
        if (!cierran || (cierran == 1 && MuroEnPunto(documento, midpoint(medioDe(*ahora), medioDe(*otraAhora)))))
            sueltas.push_back({id, pareja});
    }
    for (const auto &mochetas : mochetasCubiertas(documento, cambios))
        if (!tocadas.contains(mochetas[0]) && !tocadas.contains(mochetas[1])) sueltas.push_back(mochetas);
    for (auto &[una, otra] : dejadas) {
        if (DejaHuecos::vivos) break;
        // The old jambs come back as new entities, because CierraHueco works from a jamb in the
        // drawing. They are cleared of their ids, added and linked, and the gap is then closed by
        // way of the first. At a locked wall they stay.
        una.id = otra.id = {};
        const Id mocheta = documento.add(una), pareja = documento.add(otra);
        EnlazaMochetas(documento, mocheta, pareja);
        if (!esFija(documento, {mocheta, pareja})) huecos.cierra({mocheta, pareja});
    }
    const bool soloCopias =
        std::ranges::all_of(cambios, [](const Cambio &cambio) { return !cambio.before && EsMocheta(*cambio.after); });
    for (const auto &mochetas : sueltas) {
        // Jambs that belong to an opening which came in this step are simply removed below. That
        // opening then has none of its own, and ajustaAberturas cuts the wall for it.
        const bool conPieza = std::ranges::any_of(insertados, [&](const Cambio &cambio) {
            const auto abertura = AberturaDe(documento, cambio.after);
            const auto suyas = abertura ? MochetasPropias(documento, *abertura) : std::nullopt;
            return suyas && std::ranges::is_permutation(*suyas, mochetas);
        });
        const auto tocada = tocadas.find(mochetas[0]);
        // True for jambs that existed before the step, touched or not. When they find no room they
        // stay where they are; only new ones are removed.
        const bool movidas = tocada == tocadas.end() || tocada->second->before;
        if (!conPieza && (meteHueco(documento, mochetas[0], mochetas[1]) || movidas)) continue;
        if (!conPieza && !soloCopias) sinHueco.insert(mochetas[0]); // a wall has come over it
        for (const Id id : mochetas) // a door cuts the wall for itself, and a gap is nothing without one
            documento.remove(id);
    }
    return fijo;
}

// What came with the wall beside it, but without its jambs, gets them: that on its other side may stay in a reform.
bool poneMochetas(Document &documento, const Abertura &abertura) {
    // Straight faces alone, on whatever layer they lie.
    static const Filter caras{.kinds = {Kind::Line}, .tags = {etiqueta::Muro}};
    // For an opening 1.2 wide that is 0.0024, unless the general tolerance is larger.
    const double holgura = std::max<double>(cerca, 0.002 * Largo(abertura.pieza)); // its block's name is rounded
    const Point medio = midpoint(abertura.insercion.position, abertura.fin());
    std::vector<Entity> mochetas;
    for (const bool fin : {false, true}) {
        const Point aqui = fin ? abertura.fin() : abertura.insercion.position;
        const Point afuera = abertura.eje({fin ? 1.0 : -1.0, 0});
        for (const Id id : documento.at(aqui, holgura, caras)) {
            const EntityPtr una = documento.find(id), otra = EntidadEnlazada(documento, *una);
            const std::array extremos = ExtremosCara(*una);
            // The end of the face that is nearer to the opening is where the jamb starts.
            const bool segundo = distance(extremos[1], aqui) < distance(extremos[0], aqui);
            const Point borde = extremos[segundo], lejos = extremos[!segundo];
            // The face needs a partner, must end here, and must run almost straight away from the
            // opening. One that runs past it or turns off is no wall that stops at it.
            if (!otra || distance(borde, aqui) > holgura || MismoPunto(lejos, borde) ||
                dot(lejos - borde, afuera) < 0.99 * distance(lejos, borde))
                continue;
            if (std::ranges::any_of(documento.at(medio, holgura, caras), [&](Id cara) { // it was bricked up
                    return documento[cara].layer == una->layer;
                }))
                return false;
            // Layer and looks are copied from the face. Its properties are not, or the jamb would
            // be taken for a wall face linked to another.
            Entity mocheta = *una; // looks like the wall
            mocheta.id = {};
            mocheta.editProperties([](Properties &p) { p.items.clear(); });
            // The partner is taken at the end of the same number, so the jamb goes straight across
            // the wall.
            const Line hasta{borde, segundo ? SegundoExtremoCara(*otra) : PrimerExtremoCara(*otra)};
            mocheta.shape = hasta;
            if (!EntraEnMuro(abertura, hasta) || hechaDeNuevo(documento, mocheta)) return false;
            mochetas.push_back(mocheta);
            break;
        }
    }
    // Nothing has been added to the drawing so far, so each return of false leaves it untouched.
    if (mochetas.size() != 2) return false;
    const auto fija = [&](const Entity &una) { return documento.layers()[una.layer].locked; };
    if (fija(mochetas[0]) && fija(mochetas[1])) return false;
    // A jamb on a locked layer takes layer and looks from the other one and keeps only its own
    // shape.
    for (const int k : {0, 1})
        if (fija(mochetas[k])) {
            const Shape suya = mochetas[k].shape;
            mochetas[k] = mochetas[1 - k];
            mochetas[k].shape = suya;
        }
    const Id una = documento.add(mochetas[0]), otra = documento.add(mochetas[1]);
    EnlazaMochetas(documento, una, otra);
    return true;
}

// Of the wall that an opening left before, or in which the one stands of which it is a copy. 0: unknown.
double gruesoDeOrigen(const Document &documento, const Entity &llegada, std::map<BlockId, double> &copiadas) {
    // What was noted when it lost its wall comes before any guess from its copies.
    if (const Property *libre = llegada.properties().find(dejado)) return libre->real();
    const BlockId bloque = llegada.as<Insert>()->block;
    // The result is kept for each block, 0 included, so that many copies pasted at once search the
    // drawing only once.
    const auto [hallada, nueva] = copiadas.try_emplace(bloque, 0);
    if (nueva)
        for (const Id id : documento.all({.kinds = {Kind::Insert}, .blocks = {documento.blocks()[bloque].name}}))
            if (id != llegada.id && (hallada->second = GruesoEn(documento, *documento[id].as<Insert>()))) break;
    return hallada->second;
}

// Gives whether a gap stays without what stood in it.
bool ajustaAberturas(Document &documento, const std::vector<Cambio> &insertados, const std::vector<Cambio> &cambios,
                     CierraHuecos &huecos, std::set<Id> &sinHueco) {
    struct Llegada {
        Abertura abertura;
        double grueso = 0; // of the wall that it left
        bool girada = false;
    };
    // Arrivals are gathered first, then the old gaps are closed, and only then is anything put in.
    // An opening that moves along its own wall needs that wall whole before it can be cut again.
    std::vector<Llegada> llegadas;
    std::map<BlockId, double> copiadas;
    std::vector<std::array<Id, 2>> dejadas;
    for (const Cambio &cambio : insertados) {
        const auto antes = AberturaDe(documento, cambio.before), ahora = AberturaDe(documento, cambio.after);
        // Only its looks or properties have changed.
        if (antes && ahora && antes->insercion == ahora->insercion) continue;
        const auto mochetas = antes ? MochetasPropias(documento, *antes) : std::nullopt;
        if (mochetas && !DejaHuecos::vivos && !ocupado(documento, *mochetas, cambios, !cambio.after))
            dejadas.push_back(*mochetas);
        // It is settled if its jambs came along or could be made at its sides. What is left has to
        // cut a wall.
        if (!ahora || MochetasPropias(documento, *ahora) || poneMochetas(documento, *ahora)) continue;
        Llegada llegada{*ahora};
        if (mochetas) {
            const Line &linea = std::get<Line>(documento[(*mochetas)[0]].shape);
            // A jamb goes straight across its wall, so its length is the thickness.
            llegada.grueso = distance(linea.start, linea.end);
            if (dot(antes->eje({1, 0}), ahora->eje({1, 0})) < -0.97) { // turned over about some point of its gap
                const Point traves = Unidad(linea.end - linea.start);
                // How far the middle of the wall lies from the insertion point, measured across.
                // With a jamb from y = 0 to 0.2 and the opening turned over to y = -0.1, this is
                // 0.2, less than 1.5 × 0.2, and the opening is put back at y = 0.1.
                const double lejos = dot(medioDe(documento[(*mochetas)[0]]) - ahora->insercion.position, traves);
                if (std::abs(lejos) < 1.5 * llegada.grueso + cerca)
                    llegada.abertura.insercion.position = ahora->insercion.position + traves * lejos;
            }
            // The piece gives no width, so it is measured in the gap that it left, from its
            // insertion point to the second jamb.
            if (Largo(ahora->pieza) <= 0) {
                const auto &otra = documento[(*mochetas)[1]].shape;
                llegada.abertura.pieza = Propia{documento.blocks()[ahora->insercion.block].name,
                                                curves::nearest(otra, antes->insercion.position)->distance};
            }
        } else {
            llegada.grueso = gruesoDeOrigen(documento, *cambio.after, copiadas);
            // Its old jambs can no longer be asked for, but the changes still hold how they were:
            // the one that touched the old insertion point gives the thickness.
            for (const Cambio &otro : cambios) // its jambs have gone along
                if (!llegada.grueso && antes && otro.before && EsMocheta(*otro.before) &&
                    curves::nearest(otro.before->shape, antes->insercion.position)->distance < cerca)
                    llegada.grueso = curves::length(otro.before->shape);
        }
        // The limit is about two and a half degrees. What was turned on purpose is not reported
        // below when it finds no place.
        llegada.girada = antes && dot(antes->eje({1, 0}), ahora->eje({1, 0})) < 0.999;
        llegadas.push_back(llegada);
    }
    bool abierto = false;
    for (const auto &mochetas : dejadas) {
        // Closing another gap may have taken this one along.
        if (!documento.find(mochetas[0])) continue;
        if (esFija(documento, mochetas))
            abierto = true;
        else
            huecos.cierra(mochetas);
    }
    for (const Llegada &llegada : llegadas)
        if (!metePuesta(documento, llegada.abertura, llegada.grueso, llegada.girada) && !llegada.girada)
            sinHueco.insert(llegada.abertura.id);
    return abierto;
}

// What stood in a wall over which a thicker one came stands in that, unless the tool has found no room for it. Gives
// how many stand elsewhere along their wall now.
std::size_t meteTapadas(Document &documento, const std::vector<Cambio> &cambios, std::set<Id> &sinHueco) {
    std::size_t apartadas = 0;
    // Without a wall face that was drawn or changed, nothing can have been covered.
    if (std::ranges::none_of(cambios, [](const Cambio &c) { return c.after && EsCaraMuro(*c.after); })) return 0;
    for (const Cambio &cambio : cambios) {
        // Only jambs erased in this step are of interest: they show where an opening lost its gap,
        // and how thick its wall was.
        const Line *mocheta =
            cambio.before && !cambio.after && EsMocheta(*cambio.before) ? cambio.before->as<Line>() : nullptr;
        if (!mocheta || cambio.space != documento.space()) continue;
        for (const Id id : documento.in(documento.box(*cambio.before), Reach::Crossing, {.kinds = {Kind::Insert}})) {
            const auto abertura = AberturaDe(documento, documento.find(id));
            // It must stand on the erased jamb to within a millimetre, have no jambs now, and not
            // be marked as one that has already lost its wall.
            if (!abertura || curves::nearest(*mocheta, abertura->insercion.position)->distance >= 0.001_m ||
                MochetasPropias(documento, *abertura) || documento[id].properties().has(dejado))
                continue;
            if (!metePuesta(documento, *abertura, distance(mocheta->start, mocheta->end), true, true))
                sinHueco.insert(id);
            // Compares the place before and after, along the opening only. Moved by 0.05 across,
            // to suit the thicker wall, it does not count; moved by 0.12 along the wall, it does.
            const Point ida = documento[id].as<Insert>()->position - abertura->insercion.position;
            apartadas += std::abs(dot(ida, Unidad(abertura->eje({1, 0})))) > 0.001_m;
        }
    }
    return apartadas;
}

// What had found no room for its gap takes it where a wall has been closed: the door or the wall in its way has gone.
void meteSinSitio(Document &documento, std::set<Id> &sinHueco) {
    // Asked for again, because the passes before this one have closed gaps themselves. It is a
    // copy, so what is put in below does not disturb the loop.
    const std::vector<Cambio> hechos = StepObserver::soFar(documento);
    // Faces from 0 to 2 and from 3 to 5 that became one from 0 to 5 have left the ends 2 and 3
    // inside it. Ends that coincide with those of the new face prove nothing.
    const auto seHaCerrado = [&](const Cara &nueva) { // another face ended there
        return std::ranges::any_of(hechos, [&](const Cambio &cambio) {
            return cambio.before && EsCaraMuro(*cambio.before) &&
                   std::ranges::any_of(ExtremosCara(*cambio.before), [&](Point fin) {
                       return EstaEn(nueva, fin) && !MismoPunto(fin, nueva.start) && !MismoPunto(fin, nueva.end);
                   });
        });
    };
    for (const auto &[antes, ahora, espacio] : hechos) {
        const EntityPtr cara = ahora && EsCaraMuro(*ahora) ? documento.find(ahora->id) : nullptr;
        if (!cara || !EsCaraMuro(*cara) || espacio != documento.space()) continue;
        const Cara nueva = *CaraDe(cara->shape);
        // A face that has not grown has closed nothing. New faces have no earlier length and pass.
        if (antes && EsCaraMuro(*antes) && Largo(nueva) < Largo(*CaraDe(antes->shape)) + cerca) continue;
        for (const Id id : documento.in(documento.box(*cara), Reach::Crossing, {.kinds = {Kind::Insert}})) {
            const Property *libre = documento[id].properties().find(dejado);
            const auto abertura = libre ? AberturaDe(documento, documento.find(id)) : std::nullopt;
            // metePuesta also gives true for what stands free, so only jambs of its own prove that
            // it has found a wall. Then it is taken off the list of those without room.
            if (abertura && !MochetasPropias(documento, *abertura) && seHaCerrado(nueva) &&
                metePuesta(documento, *abertura, libre->real(), true) &&
                MochetasPropias(documento, *AberturaDe(documento, documento.find(id))))
                sinHueco.erase(id);
        }
    }
}

} // namespace

// Copied onto the place of its like, an opening would count twice; so would a window that is mirrored onto itself.
static bool estaYa(const Document &documento, const EntityPtr &nueva) {
    const auto suya = AberturaDe(documento, nueva);
    if (!suya) return false;
    // What has a hand, or is a block of its own, looks different when its ends are exchanged. For
    // the rest, one that runs from 1 to 0 covers one that runs from 0 to 1, provided both face the
    // same side.
    const bool tieneReves = TieneMano(suya->pieza) || std::holds_alternative<Propia>(suya->pieza);
    const double holgura = std::max<double>(cerca, 0.002 * Largo(suya->pieza)); // its block's name is rounded
    return std::ranges::any_of(
        documento.in(documento.box(*nueva), Reach::Crossing, {.kinds = {Kind::Insert}}), [&](Id id) {
            // Only an older one counts, so of two that arrive together on one spot the first
            // stays.
            const auto otra = id < nueva->id ? AberturaDe(documento, documento.find(id)) : std::nullopt;
            const auto va = [&](Point desde, Point hasta) {
                return distance(otra->insercion.position, desde) < holgura && distance(otra->fin(), hasta) < holgura;
            };
            return otra && documento[id].layer == nueva->layer && otra->insercion.block == suya->insercion.block &&
                   dot(otra->fuera(), suya->fuera()) > 0.99 &&
                   (va(suya->insercion.position, suya->fin()) ||
                    (!tieneReves && va(suya->fin(), suya->insercion.position)));
        });
}

// Takes the changes of the step and gives whether a gap had to stay open, how many found no room,
// and how many were shifted along their wall. Only the active space is adjusted.
Ajuste AjustaMuros(Document &documento, const std::vector<Cambio> &todos) {
    std::vector<Cambio> cambios = todos, aqui, insertados;
    // Duplicates go before anything else, or they would cut the wall a second time or be counted
    // as without room.
    for (const Cambio &cambio : cambios)
        if (!cambio.before && cambio.after && cambio.space == documento.space() && documento.find(cambio.after->id) &&
            estaYa(documento, cambio.after))
            documento.remove(cambio.after->id);
    for (Cambio &cambio : cambios) // it lay upon another one, and is gone already
        if (cambio.after && !documento.find(cambio.after->id)) cambio.after = nullptr;
    // The passes read one side when the other is empty, so a change with neither must not reach
    // them.
    std::erase_if(cambios, [](const Cambio &cambio) { return !cambio.before && !cambio.after; });
    const auto esInsercion = [](const Cambio &cambio) {
        return (cambio.before ? cambio.before : cambio.after)->as<Insert>();
    };
    for (const Cambio &cambio : cambios)
        if (cambio.space == documento.space()) aqui.push_back(cambio);
    // Taken after the duplicates are gone and before the passes, which therefore do not see each
    // other's work in it.
    const std::vector<Cambio> hechos = StepObserver::soFar(documento);
    std::vector<Cambio> todosAqui; // walls have taken some openings along, and closed gaps
    std::ranges::copy_if(hechos, std::back_inserter(todosAqui),
                         [&](const Cambio &cambio) { return cambio.space == documento.space(); });
    std::ranges::copy_if(todosAqui, std::back_inserter(insertados), esInsercion);
    AjustaPilares(documento, todosAqui, aqui);
    // A set, because several passes may report the same opening, and the last one may take it out
    // again.
    std::set<Id> sinHueco;
    CierraHuecos huecos(documento);
    // Jambs come first: those that an arriving opening brought along are removed here, and
    // ajustaAberturas then sees that it has to cut the wall.
    bool fijo = ajustaMochetas(documento, insertados, todosAqui, huecos, sinHueco);
    const std::size_t apartadas = meteTapadas(documento, hechos, sinHueco);
    fijo |= ajustaAberturas(documento, insertados, cambios, huecos, sinHueco);
    // Only now are all gaps cut or closed, so the ends of the faces are final.
    huecos.une();
    meteSinSitio(documento, sinHueco);
    return {fijo, sinHueco.size(), apartadas};
}

// Takes out of their walls the openings that the region cuts through, and closes the wall behind
// them. The result says for each whether the middle of its gap lies inside, so that the caller
// knows which side it belongs to.
std::map<Id, bool> SacaDeMuros(Document &documento, std::span<const Id> ids, const std::function<bool(Point)> &dentro) {
    std::map<Id, bool> partidas;
    std::vector<Id> todas(ids.begin(), ids.end()), mochetasPartidas; // what stands between these may lie elsewhere
    for (const Id id : ids)
        if (const EntityPtr otra = EsMocheta(documento[id]) ? EntidadEnlazada(documento, documento[id]) : nullptr) {
            const std::array suyas{ExtremosCara(documento[id]), ExtremosCara(*otra)};
            // A pair that lies wholly inside needs no search for its opening; one point outside is
            // enough to start it.
            if (std::ranges::any_of(suyas, [&](const auto &fin) { return !dentro(fin[0]) || !dentro(fin[1]); }))
                mochetasPartidas.push_back(id);
        }
    std::ranges::copy(AberturasEntre(documento, mochetasPartidas), std::back_inserter(todas));
    for (const Id id : todas) {
        const auto abertura = AberturaDe(documento, documento.find(id));
        const auto mochetas = abertura ? MochetasPropias(documento, *abertura) : std::nullopt;
        if (!mochetas || esFija(documento, *mochetas)) continue;
        // Copies, as the jambs are used up when the gap is closed.
        const Line una = std::get<Line>(documento[(*mochetas)[0]].shape),
                   otra = std::get<Line>(documento[(*mochetas)[1]].shape);
        const std::array puntos{una.start, una.end, otra.start, otra.end, abertura->insercion.position};
        // With 0 or all 5 points inside, the opening is not cut and stays in its wall. With 3 of 5
        // it is taken out.
        const auto cuantos = std::ranges::count_if(puntos, dentro);
        if (!cuantos || cuantos == std::ssize(puntos)) continue;
        partidas[id] = dentro(midpoint(midpoint(una.start, una.end), midpoint(otra.start, otra.end)));
        // The thickness must be noted while it is known, so that the opening can find room in a
        // wall again later.
        recuerdaGrueso(documento, id, distance(una.start, una.end));
        CierraHueco(documento, (*mochetas)[0]);
    }
    return partidas;
}

// True, too, for what is no opening, since there is nothing to put in.
bool MeteEnMuro(Document &documento, Id id) {
    const auto puesta = [&] {
        const auto abertura = AberturaDe(documento, documento.find(id));
        return !abertura || MochetasPropias(documento, *abertura);
    };
    // Thickness 0: if it fails, no note is left on the opening. The outcome is then read from the
    // jambs, because metePuesta also accepts one that stands free.
    if (!puesta()) metePuesta(documento, *AberturaDe(documento, documento.find(id)), 0, true);
    return puesta();
}

// Works out a preview and leaves the document as it is. Empty when the opening has no gap of its
// own or no place is found near the pointer.
std::optional<Deslizada> Desliza(const DrawingView &vista, const Entity &antes, Point hasta) {
    const Document &documento = vista.document();
    const auto abertura = AberturaDe(documento, documento.find(antes.id));
    const auto mochetas = abertura ? MochetasPropias(documento, *abertura) : std::nullopt;
    const auto entero = mochetas ? MuroSinHueco(documento, (*mochetas)[0]) : std::nullopt;
    if (!entero) return {};
    // The wall as it would be without this gap, so that the opening can also slide over its own
    // old place. It is not in the drawing like that and has no ids.
    const CarasMuro suyo{{}, entero->caras[0], entero->caras[1]};
    const auto lejos = [&](Point a) { return distance(a, hasta); };
    // In a wall 0.2 thick, with 0.01 to the pixel, this is 0.4. Zoomed out to 0.05 to the pixel it
    // is 1.5, so that the opening does not jump off its wall at the least move of the hand.
    const double alcance = std::max(2 * GruesoDe(*entero), 30 * vista.pixelSize());
    const Point pie = curves::nearest(FormaDe(suyo.cara), hasta)->point;

    std::optional<PlanHueco> plan;
    if (lejos(Pie(suyo.cara, hasta)) < alcance) plan = PlanAlLado(suyo, *abertura, hasta);
    // Another wall replaces the plan only if the opening fits there; otherwise a place already
    // found in its own wall is kept.
    if (!plan || lejos(pie) > alcance) { // another wall, or beyond what stands beside it
        Abertura alli = *abertura;
        alli.insercion.position = hasta;
        if (const auto otro = planPara(documento, alli, 0, false)) plan = otro;
    }
    if (!plan) return {};
    Deslizada deslizada{antes, MuestraHueco(documento, *plan, hasta, {})};
    Insert &insercion = *deslizada.abertura.as<Insert>();
    insercion.position = plan->hueco->bloque.at;
    insercion.rotation = plan->hueco->bloque.rotation;
    // The plan gives the side, the opening keeps its size: 1.2 with a plan of -1 becomes -1.2.
    insercion.xScale = std::copysign(insercion.xScale, plan->hueco->bloque.xScale);
    insercion.yScale = std::abs(insercion.yScale);
    // For each face, the stretch between the two ends of the opening as it stands in the document.
    for (const Cara &una : entero->caras) // closed where it stood
        deslizada.plan.nuevo.push_back(
            {.shape = FormaDe(Entre(una, Pie(una, abertura->insercion.position), Pie(una, abertura->fin())))});
    return deslizada;
}
