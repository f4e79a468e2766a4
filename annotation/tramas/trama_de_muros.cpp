#include "tramas/trama_de_muros.h"

#include "capa_oculta.h"
#include "caras_muro.h"
#include "render/printing.h"
#include "tramas/contorno_elegido.h"
#include "tramas/piezas_trama.h"

#include <map>
#include <ranges>

using namespace engine;

std::vector<Loop> LazosDeMuros(const Document &documento, const PartesMuros &partes) {
    std::vector<Loop> lazos;
    for (const ParteMuro &parte : partes.partes)
        lazos.push_back(Lazo(parte.contorno));
    const MurosPorSitio todas(ConVecinos(documento, partes));
    for (const Polyline &encuentro : todas.uniones)
        if (Pasan(todas, encuentro, [&](std::size_t i) { return i < partes.partes.size(); }))
            lazos.push_back(Lazo(encuentro));
    return lazos;
}

void PonAlFondo(Document &documento, Id trama) {
    const Box suya = documento.box(documento[trama]), aqui = suya.grown(-Roce());
    std::vector<Id> suelos;
    for (const Id id : documento.concerning(suya, {.except = {trama}, .unseen = true})) {
        const Entity &una = documento[id];
        const Rare<Fill> *relleno = fillOf(una.shape);
        const bool tapa = una.as<ImageReference>() || (relleno && ((*relleno)->kind != Fill::None || (*relleno)->mask));
        if (tapa && documento.box(una).contains(aqui)) suelos.push_back(id);
    }
    documento.sendToBack(trama);
    for (const Id suelo : suelos | std::views::reverse)
        documento.sendToBack(suelo);
}

static void lleva(Document &documento, Id trama, const Piezas &muros, LayerId capa) {
    std::vector<Loop> van, quedan;
    for (const Loop &lazo : documento[trama].as<Hatch>()->loops)
        (muros.tiene(Pieza(lazo)) ? van : quedan).push_back(lazo);
    if (van.empty()) return;
    const Id suya = quedan.empty() ? trama : documento.addCopies({documento[trama]}).front();
    documento.change(suya, [&](Entity &una) { una.as<Hatch>()->loops = std::move(van), una.layer = capa; });
    if (suya == trama) return;
    documento.change(trama, [&](Entity &una) { una.as<Hatch>()->loops = std::move(quedan); });
    PonAlFondo(documento, suya);
}

void LlevaTramasDeCapa(Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    std::map<std::pair<LayerId, LayerId>, std::vector<Id>> caras;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && ahora && espacio == documento.space() && EsCaraMuro(*ahora) && antes->layer != ahora->layer &&
            documento.find(ahora->id) && !EstaOculta(documento.layers()[ahora->layer]))
            caras[{antes->layer, ahora->layer}].push_back(ahora->id);
    Undo paso(documento);
    for (const auto &[capas, suyas] : caras) {
        const std::vector<Id> tramas =
            documento.all({.kinds = {Kind::Hatch}, .layers = {capas.first}, .locked = false, .unseen = true});
        if (tramas.empty()) continue;
        const Piezas muros(LazosDeMuros(documento, PartesDe(documento, suyas)));
        for (const Id trama : tramas)
            if (!documento[trama].properties().has(printing::screenOnly)) // the mark of what is measured
                lleva(documento, trama, muros, capas.second);
    }
    paso.commit();
}
