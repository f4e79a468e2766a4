/*
 * Undoes the mark that walls left on others when they went away, once their faces are back in the
 * same place. VuelvenMuros walks back through finished steps and hands each to a Vuelta, which
 * splits it into what was erased and what remained, checks both against the document as it is now,
 * and then puts the earlier state back under the ids of today. The two functions at the end work
 * on layers: one searches past steps for the layers that returning faces had before, the other
 * picks layers that are not seen together with given ones.
 */
#include "muros_vueltos.h"

#include "caras_muro.h"
#include "document/steps.h"
#include "en_su_lugar.h"
#include "geometry/curves.h"
#include "grupos_capas.h"
#include "muros.h"
#include "sitio_pilar.h"

#include <unordered_map>
#include <unordered_set>

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

bool esDeMuro(const Entity &entidad) {
    return EsCaraMuro(entidad) || EsMocheta(entidad);
}
// The clipboard may bring them back a hair aside.
bool mismoSitio(const Entity &una, const Entity &otra) {
    return una.kind() == otra.kind() && distance(PrimerExtremoCara(una), PrimerExtremoCara(otra)) < cerca &&
           distance(SegundoExtremoCara(una), SegundoExtremoCara(otra)) < cerca;
}

class Vuelta {
public:
    // Changes in another space are dropped here, so the checks and the restoring work on the
    // current space alone.
    Vuelta(Document &d, const std::vector<Id> &caras, const std::vector<Cambio> &paso)
        : documento(d), llegadas(caras.begin(), caras.end()) {
        for (const Cambio &cambio : paso)
            if (cambio.space == documento.space()) (cambio.after ? quedaron : idas).push_back(cambio);
    }

    bool haz() {
        if (idas.size() < llegadas.size() || !todoComoQuedo() || !reconoce()) return false;
        if (quedaron.empty()) return false; // it met none, as a locked one: now it may
        std::vector<Entity> unidas;         // pieces that had become parts of others
        for (const auto &[antes, despues, espacio] : idas)
            if (esDeMuro(*antes) && !vueltas.contains(antes->id)) unidas.push_back(*antes);
        const std::vector<Id> nuevas = documento.addCopies(unidas);
        // Paired by position, and before any linking, because enlaza needs to know the new id of
        // every piece that came back.
        for (std::size_t i = 0; i < nuevas.size(); ++i)
            vueltas[unidas[i].id] = nuevas[i];
        for (const auto &[antes, despues, espacio] : quedaron)
            if (antes)
                documento.put(*antes);
            else
                documento.remove(despues->id);
        // Matching allows a gap of up to cerca, so the exact old shape is written back over the
        // one that arrived. Links come last, when the faces made by the step have been removed and
        // can't be linked to.
        for (const auto &[antes, despues, espacio] : idas)
            if (const auto suya = vueltas.find(antes->id); suya != vueltas.end()) {
                documento.change(suya->second, [&](Entity &e) { e.shape = antes->shape; });
                enlaza(*antes, suya->second);
            }
        return true;
    }

private:
    // Only what belongs to walls has changed, and nobody has touched it since.
    bool todoComoQuedo() {
        // Other things changed in the same step don't block the return, and they are not put back
        // either. What stays is parts of walls and what had made room for them.
        std::erase_if(quedaron,
                      [](const Cambio &c) { return !esDeMuro(*c.after) && !(c.before && HizoSitio(*c.before)); });
        return std::ranges::all_of(quedaron, [&](const Cambio &cambio) {
            const EntityPtr ahora = documento.find(cambio.after->id);
            return ahora && *ahora == *cambio.after && !documento.layers()[ahora->layer].locked;
        });
    }
    // Each one that came is one that had gone. The others that went have become a part of a wall, or of a joint.
    bool reconoce() {
        // Counts the erased pieces matched to an arrival; at the end it must equal the arrivals,
        // so one face too many, drawn elsewhere, rejects the step.
        std::size_t cuantas = 0;
        double masGrueso = 0;
        for (const Id id : llegadas)
            masGrueso = std::max(masGrueso, GruesoMuro(documento, documento[id]));
        for (const Cambio &cambio : quedaron)
            masGrueso = std::max(masGrueso, GruesoMuro(documento, *cambio.after));
        // Short pieces are let through, as joints make and swallow them. With a thickest wall of
        // 30 the limit is 60: a face of 55 is not examined, one of 61 must be accounted for.
        const auto larga = [&](const EntityPtr &cara) { return curves::length(cara->shape) > 2 * masGrueso; };
        for (const auto &[antes, despues, espacio] : quedaron) // else another wall has taken their place
            if (!antes && larga(despues) && !habia(*despues)) return false;
        for (const auto &[antes, despues, espacio] : idas) {
            if (antes->properties().has(etiqueta::Recubrimiento)) return false;
            if (!esDeMuro(*antes)) continue;
            if (const Id suya = igual(*antes)) {
                vueltas[antes->id] = suya;
                cuantas += llegadas.contains(suya);
            } else if (EsMocheta(*antes) || (larga(antes) && !sigueHabiendo(*antes))) {
                return false;
            }
        }
        return cuantas == llegadas.size();
    }
    // A face has to be among the arrivals, while for an end piece whatever stands there now will
    // do, since the caller hands over faces. Without a match the id is empty, which reads as
    // false.
    Id igual(const Entity &antes) const {
        for (const Id id : documento.at(PrimerExtremoCara(antes), cerca, {.kinds = {antes.kind()}}))
            if ((EsCaraMuro(antes) ? llegadas.contains(id) : EsMocheta(documento[id])) &&
                mismoSitio(documento[id], antes))
                return id;
        return {};
    }
    static bool sigue(const Entity &cara, const Entity &otra) { // the second one runs over the middle of the first
        return EsCaraMuro(otra) && EnLinea(*CaraDe(cara.shape), *CaraDe(otra.shape)) &&
               curves::nearest(otra.shape, curves::middle(cara.shape))->distance < cerca;
    }
    // Arrivals are left out: one lying over the old place doesn't show that a wall which stayed
    // had taken the piece in.
    bool sigueHabiendo(const Entity &antes) const {
        return std::ranges::any_of(documento.at(curves::middle(antes.shape), cerca, CarasTodas),
                                   [&](Id id) { return !llegadas.contains(id) && sigue(antes, documento[id]); });
    }
    bool habia(const Entity &ahora) const {
        const auto era = [&](const Cambio &cambio) { return cambio.before && sigue(ahora, *cambio.before); };
        return std::ranges::any_of(idas, era) || std::ranges::any_of(quedaron, era);
    }
    // The old properties name ids from before the erasing. If 7 came back as 21, a link to 7
    // becomes one to 21; a neighbour 9 that never left keeps its number, and a partner that no
    // longer exists is skipped.
    void enlaza(const Entity &antes, Id ahora) {
        for (const QString &tag : {etiqueta::Muro, etiqueta::MuroCurvo, etiqueta::Mocheta})
            if (const Property *dato = antes.properties().find(tag)) {
                const auto suya = vueltas.find(dato->handle());
                const Id otra = suya == vueltas.end() ? dato->handle() : suya->second;
                if (documento.find(otra))
                    (tag == etiqueta::Mocheta ? EnlazaMochetas : EnlazaCarasMuro)(documento, ahora, otra);
            }
    }

    Document &documento;
    const std::unordered_set<Id> llegadas;
    std::vector<Cambio> idas, quedaron;
    std::unordered_map<Id, Id> vueltas; // what they were, and what they are now
};

} // namespace

// Returns true if a step was taken back. Steps that change no walls don't use up pasosDeMuros,
// though they are tried too.
bool VuelvenMuros(Document &documento, const std::vector<Id> &caras) {
    Box sitio;
    for (const Id id : caras)
        sitio.add(documento.box(documento[id]));
    for (std::size_t hace = 0, deMuros = 0; deMuros < pasosDeMuros; ++hace) {
        const auto paso = StepObserver::finished(documento, hace);
        if (!paso) return false;
        deMuros += CambiaMuros(*paso);
        if (Vuelta(documento, caras, *paso).haz()) return true;
        // Comes after the attempt, as the step being sought touches this very place. Once a later
        // change to walls here has failed to match, older steps describe a state that is gone.
        for (const auto &[antes, despues, espacio] : *paso)
            for (const EntityPtr &entidad : {antes, despues})
                if (entidad && espacio == documento.space() && esDeMuro(*entidad) &&
                    sitio.meets(documento.box(*entidad)))
                    return false; // it is another place now
    }
    return false;
}

// Going backwards, the erasing is met before the change of layer that preceded it. If face 12 was
// erased on layer 5, and an older step had moved it from 3 to 5, the result holds 3.
std::set<LayerId> CapasDejadas(const Document &documento, const std::vector<Id> &caras) {
    std::unordered_set<Id> idas;
    std::set<LayerId> capas;
    const auto vuelve = [&](const Entity &antes) {
        return std::ranges::any_of(
            caras, [&](Id id) { return documento[id].layer == antes.layer && mismoSitio(documento[id], antes); });
    };
    for (std::size_t hace = 0, deMuros = 0; capas.empty() && deMuros < pasosDeMuros; ++hace) {
        const auto paso = PasoAtras(documento, hace);
        if (!paso) break;
        deMuros += CambiaMuros(*paso);
        for (const auto &[antes, despues, espacio] : *paso) {
            if (!antes || espacio != documento.space() || !EsCaraMuro(*antes)) continue;
            if (!despues && vuelve(*antes))
                idas.insert(antes->id);
            else if (despues && antes->layer != despues->layer && idas.contains(antes->id))
                capas.insert(antes->layer);
        }
        // The latest step that changed walls must already show one of these faces erased, or the
        // search ends with nothing.
        if (deMuros && idas.empty()) break;
    }
    return capas;
}

// One layer of unas that isn't seen with it is enough to include a layer. With unas empty the
// result is empty.
std::set<LayerId> CapasDelOtroPlano(const Document &documento, const std::set<LayerId> &unas,
                                    const std::set<LayerId> &comunes) {
    std::set<LayerId> capas;
    for (const Layer &capa : documento.layers())
        if (!comunes.contains(capa.id) &&
            std::ranges::any_of(unas, [&](LayerId una) { return !SeVeCon(documento, una, capa.id); }))
            capas.insert(capa.id);
    return capas;
}
