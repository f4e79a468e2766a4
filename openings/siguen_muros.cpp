#include "siguen_muros.h"

#include "acortados.h"
#include "capas_aparte.h"
#include "capas_cambiadas.h"
#include "caras_muro.h"
#include "en_su_lugar.h"
#include "geometria_plana.h"
#include "muros_movidos.h"
#include "muros_ocultos.h"

#include <map>
#include <set>

using namespace engine;

namespace {

// Layers that no sheet shows with those whose walls a step has changed, such as that of new ones beside one that is
// torn down.
std::set<LayerId> ajenas(const Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    std::set<LayerId> suyas;
    for (const auto &[antes, ahora, espacio] : cambios)
        for (const EntityPtr &una : {antes, ahora})
            if (una && EsCaraMuro(*una)) suyas.insert(una->layer);
    return CapasDeOtraPlanta(documento, suyas);
}

// A wall that was whole for a while, without its window, may be cut in two again with the names of its pieces changed:
// they have not gone anywhere, unless one of its faces has.
std::vector<StepObserver::Touched> sinTrueques(std::vector<StepObserver::Touched> cambios) {
    const auto igual = [](const EntityPtr &una, const EntityPtr &otra) {
        return EsCaraMuro(*una) && EsCaraMuro(*otra) && una->layer == otra->layer && una->as<Line>() &&
               otra->as<Line>() && MismoPunto(una->as<Line>()->start, otra->as<Line>()->start) &&
               MismoPunto(una->as<Line>()->end, otra->as<Line>()->end);
    };
    std::vector<StepObserver::Touched *> nuevas, idas;
    for (StepObserver::Touched &uno : cambios)
        if (!uno.before != !uno.after) (uno.before ? idas : nuevas).push_back(&uno);
    if (nuevas.empty() || idas.empty()) return cambios;
    struct Trueque {
        Id pareja;
        std::array<StepObserver::Touched *, 3> suyos;
    };
    std::map<Id, Trueque> trueques;
    for (StepObserver::Touched &uno : cambios) {
        if (!uno.before || !uno.after) continue;
        const auto nueva = std::ranges::find_if(nuevas, [&](auto *otra) { return igual(otra->after, uno.before); });
        const auto ida = std::ranges::find_if(idas, [&](auto *otra) { return igual(otra->before, uno.after); });
        if (nueva != nuevas.end() && ida != idas.end())
            trueques[uno.after->id] = {ParejaDe(*uno.after), {&uno, *nueva, *ida}};
    }
    for (const auto &[id, trueque] : trueques)
        if (trueques.contains(trueque.pareja))
            for (StepObserver::Touched *uno : trueque.suyos)
                uno->before = uno->after = nullptr;
    std::erase_if(cambios, [](const auto &uno) { return !uno.before && !uno.after; });
    return cambios;
}

} // namespace

Ajuste SiguenMuros(Document &documento, const std::vector<StepObserver::Touched> &todos) {
    const auto hechos = sinTrueques(todos);
    // Hidden, the walls on these do not join.
    const Cambiadas otras(documento, ajenas(documento, hechos), [](Layer &capa) { capa.frozen = true; });
    CapasAparte quietas(documento, hechos);
    const auto cambios = QuitaAcortados(documento, hechos);
    const auto movidos = JuntaMurosMovidos(documento, cambios, quietas.todas());
    JuntaMurosLlegados(documento, cambios, movidos);
    LlegaAlNuevo(documento, cambios);
    quietas.abreHuecos(hechos);
    return AjustaMuros(documento, cambios);
}
