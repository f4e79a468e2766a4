// Layers as the property bar and the layer commands change them.
#include "capas.h"

#include "capa_oculta.h"
#include "caras_muro.h"
#include "lista_capas.h"
#include "traduccion.h"

#include <algorithm>

using namespace engine;

namespace {

// Fills the layer list, shows and applies the states marked in it, and changes a layer's state or
// name or makes it current. States have two meanings: with an active viewport they say which
// layers are frozen in it, and without one they are the hidden and locked flags of the layers,
// packed as bits. InicializaCapas makes the rows that MuestraEstadosCapas and AplicaEstadosCapas
// go through, matching them to layers by name.
int estadoDe(const Layer &capa) {
    return (EstaOculta(capa) ? estadoCapa::Congelada : 0) | (capa.locked ? estadoCapa::Bloqueada : 0);
}

} // namespace

void InicializaCapas(const Document &documento, TLayerComboBox &lista) {
    // Pointers into the document, so no layer is copied for sorting; they are used only while the
    // document stays unchanged.
    std::vector<const Layer *> capas;
    for (const Layer &capa : documento.layers())
        capas.push_back(&capa);
    std::ranges::sort(capas, [](const Layer *a, const Layer *b) { return a->name.localeAwareCompare(b->name) < 0; });
    lista.clear();
    for (const Layer *capa : capas)
        lista.anade(capa->name, estadoDe(*capa));
}

void MuestraEstadosCapas(const Document &documento, TLayerComboBox &lista) {
    const EntityPtr ventana = documento.find(documento.activeViewport());
    // Without an active viewport the rows keep the states that InicializaCapas gave them.
    if (!ventana) return;
    const std::vector<LayerId> &congeladas = *ventana->as<Viewport>()->frozen;
    for (int fila = 0; fila < lista.count(); ++fila) {
        const bool congelada = std::ranges::count(congeladas, documento.layers().id(lista.itemText(fila)));
        lista.ponEstado(fila, congelada ? estadoCapa::Congelada : estadoCapa::Normal);
    }
}

void AplicaEstadosCapas(Document &documento, const TLayerComboBox &lista) {
    Undo paso(documento);
    const EntityPtr ventana = documento.find(documento.activeViewport());
    std::vector<LayerId> congeladas;
    for (int fila = 0; fila < lista.count(); ++fila) {
        const Layer *capa = documento.layers().find(lista.itemText(fila));
        if (!capa) continue;
        // The current layer counts as thawed and unlocked whatever its mark says. This holds for
        // the layers' own flags; the branch for a viewport reads the mark itself.
        const int estado = capa->id == documento.current().layer ? 0 : lista.estado(fila);
        if (ventana) {
            if (lista.estado(fila) & estadoCapa::Congelada) congeladas.push_back(capa->id);
        } else if (estado != estadoDe(*capa)) {
            PonEstadoCapa(documento, capa->id, estado & estadoCapa::Congelada, estado & estadoCapa::Bloqueada);
        }
    }
    if (ventana)
        documento.change(ventana->id, [&](Entity &e) {
            // With nothing frozen the value is cleared instead of storing an empty vector. The
            // void cast gives both branches of the conditional the same type.
            Rare<std::vector<LayerId>> &suyas = e.as<Viewport>()->frozen;
            congeladas.empty() ? suyas.clear() : void(suyas = congeladas);
        });
    paso.commit();
}

// Sets both flags on each call, so to change one the caller must pass the other as it is.
void PonEstadoCapa(Document &documento, LayerId capa, bool oculta, bool bloqueada) {
    documento.change(capa, [&](Layer &c) {
        PonOculta(c, oculta);
        c.locked = bloqueada;
    });
}

void PonCapaActual(Document &documento, LayerId capa) {
    Undo paso(documento);
    PonEstadoCapa(documento, capa, false, false);
    documento.changeCurrent([capa](Current &actual) { actual.layer = capa; });
    for (const Id marca : documento.all({.kinds = {Kind::Point}, .tags = {etiqueta::Segnal}}))
        documento.change(marca, [capa](Entity &e) { e.layer = capa; });
    paso.commit();
}

QString CambiaNombreCapa(Document &documento, LayerId capa, const QString &nombre) {
    const QString limpio = nombre.trimmed(), antes = documento.layers()[capa].name;
    // An empty answer also means that there was nothing to do: layer "0", a blank name or the same
    // name.
    if (antes == u"0" || limpio.isEmpty() || limpio == antes) return {};
    const Layer *otra = documento.layers().find(limpio);
    // The name may lead back to the layer itself, for instance if the lookup ignores case and only
    // the case changes; that is no clash.
    if (otra && otra->id != capa) return Traduce("Ya hay una capa con ese nombre: ") + otra->name;
    documento.change(capa, [&](Layer &c) { c.name = limpio; });
    return {};
}
