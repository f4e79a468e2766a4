#include "ocultos.h"

#include "capa_oculta.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "elementos_activos.h"
#include "geometry/curves.h"
#include "muros.h"
#include "sitio_pilar.h"

#include <unordered_set>

using namespace engine;

static std::vector<EntityPtr> ocultas(const Document &documento, bool bloqueadas, bool (*son)(const Entity &)) {
    const EntityPtr ventana = documento.find(documento.activeViewport());
    std::unordered_set<LayerId> capas;
    for (const Layer &capa : documento.layers())
        if ((bloqueadas || !capa.locked) &&
            (EstaOculta(capa) || (ventana && std::ranges::count(*ventana->as<Viewport>()->frozen, capa.id) > 0)))
            capas.insert(capa.id);
    std::vector<EntityPtr> halladas;
    if (capas.empty()) return halladas;
    for (const EntityPtr &entidad : documento.entities(documento.space()))
        if (son(*entidad) && capas.contains(entidad->layer)) halladas.push_back(entidad);
    return halladas;
}

std::vector<EntityPtr> InsercionesOcultas(const Document &documento) {
    return ocultas(documento, false, [](const Entity &entidad) { return entidad.kind() == Kind::Insert; });
}

std::vector<EntityPtr> CarasOcultas(const Document &documento) {
    return ocultas(documento, true, [](const Entity &entidad) { return EsCaraMuro(entidad); });
}

std::vector<Id> ConOcultos(const Document &documento, std::vector<Id> ids) {
    if (ids.empty()) return ids;
    const std::unordered_set<Id> elegidas(ids.begin(), ids.end());
    const auto enMochetas = [&](const Entity &abertura) {
        const EntityPtr una = MochetaDe(documento, *abertura.as<Insert>()),
                        otra = una ? EntidadEnlazada(documento, *una) : nullptr;
        return otra && elegidas.contains(una->id) && elegidas.contains(otra->id);
    };
    const auto enMuros = [&](const Entity &entidad, const Pilar &pilar) { // or where they end
        const Transform donde = placement(*entidad.as<Insert>(), {});
        const Shape contorno =
            curves::transformed(ContornoPilar(pilar, GruesoRecubrimiento(documento, entidad)), donde);
        const auto muro = MuroEnPunto(documento, donde(Point{}));
        return (muro && elegidas.contains(muro->ids[0])) ||
               std::ranges::any_of(documento.in(curves::box(contorno).grown(cerca), Reach::Crossing),
                                   [&](Id id) { return elegidas.contains(id) && EsCaraMuro(documento[id]); });
    };
    for (const EntityPtr &oculta : InsercionesOcultas(documento)) {
        const auto pilar = LeePilar(documento, oculta->as<Insert>()->block);
        if (!elegidas.contains(oculta->id) &&
            (pilar ? enMuros(*oculta, *pilar) : EsCarpinteria(ClaseDe(documento, *oculta)) && enMochetas(*oculta)))
            ids.push_back(oculta->id);
    }
    // Jambs alone leave the door standing in a whole wall.
    const auto conMuro = [&](const Entity &mocheta) {
        return std::ranges::any_of(documento.at(curves::start(mocheta.shape), cerca),
                                   [&](Id id) { return elegidas.contains(id) && EsCaraMuro(documento[id]); });
    };
    std::vector<Id> mochetas; // one of each gap
    for (const Id id : elegidas)
        if (const EntityPtr una = documento.find(id); una && EsMocheta(*una))
            if (const EntityPtr otra = EntidadEnlazada(documento, *una);
                otra && id < otra->id && elegidas.contains(otra->id) && conMuro(*una) && conMuro(*otra))
                mochetas.push_back(id);
    std::ranges::sort(mochetas);
    for (const Id abertura : AberturasEntre(documento, mochetas))
        if (!elegidas.contains(abertura) && !std::ranges::count(ids, abertura)) ids.push_back(abertura);
    return ids;
}
