#include "capas/capas_enteras.h"

#include "bloques.h"
#include "caras_muro.h"
#include "document/references.h"

using namespace engine;

namespace {

// An entity that names one of these layers names "0" from now on. Viewports only hide them, and forget them.
void sueltaCapas(Document &documento, Id id, std::span<const LayerId> capas) {
    const auto seVa = [&](LayerId capa) { return std::ranges::count(capas, capa) > 0; };
    const LayerId cero = documento.layers().at(0).id;
    documento.change(id, [&](Entity &entidad) {
        if (auto *ventana = entidad.as<Viewport>(); ventana && ventana->frozen)
            ventana->frozen.edit([&](std::vector<LayerId> &ocultas) { std::erase_if(ocultas, seVa); });
        references(entidad, [&](auto &&nombrado) {
            if constexpr (std::same_as<std::remove_cvref_t<decltype(nombrado)>, LayerId>)
                if (seVa(nombrado)) nombrado = cero;
        });
    });
}

} // namespace

void BorraCapas(Document &documento, std::span<const LayerId> capas) {
    Undo paso(documento);
    for (const Layout &presentacion : documento.layouts())
        for (const Id id : documento.ids(presentacion.space))
            if (std::ranges::count(capas, documento[id].layer)) documento.remove(id);
    for (const SpaceId espacio : Espacios(documento))
        for (const Id id : documento.ids(espacio))
            sueltaCapas(documento, id, capas);
    for (const LayerId capa : capas)
        documento.remove(capa);
    paso.commit();
}

void CopiaCapas(Document &documento, std::span<const LayerId> capas, const QString &destino) {
    Undo paso(documento);
    const LayerId capa = CreaCapaSiFalta(documento, destino);
    std::vector<Id> ids;
    if (!capas.empty()) ids = documento.all({.layers = {capas.begin(), capas.end()}, .locked = false});
    const BlockId zona = documento.blocks().id(u"VARKO_ZONAB"); // comes with its text, or not at all
    std::erase_if(ids, [&](Id id) {
        const auto *insercion = documento[id].as<Insert>();
        return insercion && insercion->block == zona;
    });
    std::vector<Entity> copias;
    for (const Id id : AgrupaEnlazados(documento, ids))
        copias.emplace_back(documento[id]).layer = capa;
    documento.addCopies(std::move(copias));
    paso.commit();
}
