#include "mudanza_recta.h"

#include "acaban_en_movido.h"
#include "caras_muro.h"
#include "muros.h"
#include "sitio_pilar.h"
#include "tiras.h"

#include <unordered_set>

using namespace engine;

std::optional<PlanMudanza> PlaneaMudanza(const Document &documento, const std::vector<Id> &caras, Point paso,
                                         const std::set<LayerId> &aparte) {
    PlanMudanza plan;
    std::vector<bool> van;
    std::unordered_set<Id> vistas;
    const auto anade = [&](Id id, bool va) {
        const auto muro = vistas.contains(id) ? std::nullopt : MuroDe(documento, id);
        if (!muro) return;
        vistas.insert(muro->ids.begin(), muro->ids.end());
        plan.antes.push_back(*muro);
        van.push_back(va);
    };
    const auto anadeEn = [&](const Box &caja) {
        for (const Id id : documento.in(caja, Reach::Crossing, CarasTodas))
            anade(id, false);
    };
    const auto sigue = [&](std::size_t cual, std::size_t hasta) { // a piece of a wall that was there before
        const auto enLinea = [&](const Muro &otro) {
            return std::ranges::any_of(otro.caras, [&](const Cara &cara) {
                return Largo(cara) > cerca && EnLinea(cara, plan.antes[cual].caras[0]);
            });
        };
        return std::any_of(plan.antes.begin(), plan.antes.begin() + std::ptrdiff_t(hasta), enLinea);
    };
    Box sitio;
    for (const Id id : caras) {
        anade(id, true);
        const Box suya = documento.box(documento[id]);
        for (const Box &aqui : {suya, Box(suya.min + paso, suya.max + paso)}) {
            for (const Id pilar : documento.in(aqui.grown(0.1_m), Reach::Crossing, PilaresTodos))
                if (OcupaSitio(documento[pilar])) return {};
            sitio.add(aqui);
        }
    }
    if (plan.antes.empty() || length(paso) < cerca) return {};
    for (const Muro &muro : plan.antes)
        if (muro.caras[0].radio || !VaDeTraves(muro, paso)) return {};
    anadeEn(sitio.grown(1 / MetrosPorUnidad()));
    const std::size_t cuantos = plan.antes.size();
    for (std::size_t i = 0; i < plan.antes.size(); ++i) // and those that end at these, whole as they are
        if (i < cuantos || sigue(i, cuantos)) anadeEn(CajaDe(plan.antes[i]).grown(cerca));
    const auto plano = LeeTiras(plan.antes, van);
    const auto ahora = plano ? MueveTiras(plano->tiras, dot(paso, plano->eje[1])) : std::nullopt;
    const auto despues = ahora ? DibujaTiras(*plano, *ahora) : std::nullopt;
    if (!despues) return {};
    plan.despues = *despues;
    for (std::size_t i = 0; i < plan.antes.size(); ++i) {
        const Layer &capa = documento.layers()[plan.antes[i].capa];
        if (capa.locked && !aparte.contains(capa.id) && !(plan.despues[i] == plan.antes[i])) return {};
    }
    return plan;
}
