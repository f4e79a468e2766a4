#include "mudanza_recta.h"

#include "acaban_en_movido.h"
#include "caras_muro.h"
#include "hueco_muro.h"
#include "muros.h"
#include "sitio_pilar.h"
#include "tiras.h"

#include <unordered_set>

using namespace engine;

static std::optional<PlanMudanza> planea(const Document &documento, const std::vector<Id> &caras, Point paso,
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
    if (plan.antes.empty()) return {};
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

// Whether the wall of a gap goes on behind one that meets it. Else it ends there, and gets longer or shorter.
static bool sigueDetras(const Document &documento, const Muro &hueco, const Muro &muro) {
    const Point aqui = hueco.caras[0].start, alli = Pie(hueco.caras[0], muro.caras[0].start),
                rumbo = Unidad(alli - aqui);
    const double lejos = std::max(dot(muro.caras[0].start, rumbo), dot(muro.caras[1].start, rumbo));
    Box sitio = CajaDe(hueco);
    sitio.add(alli);
    const std::vector<Id> cercanas = documento.in(sitio.grown(GruesoDe(muro)), Reach::Crossing, CarasLibres);
    return std::ranges::all_of(hueco.caras, [&](const Cara &lado) {
        return std::ranges::any_of(cercanas, [&](Id id) {
            const Cara cara = *CaraDe(documento[id].shape);
            return EnLinea(cara, lado) && std::max(dot(cara.start, rumbo), dot(cara.end, rumbo)) > lejos + cerca;
        });
    });
}

// An opening in the way of one at which its wall ends is cut anew beside that.
static bool cierraHuecos(Document &documento, const std::vector<Id> &caras, Point paso) {
    bool cerrado = false;
    for (const Id id : caras) {
        const auto muro = documento.find(id) ? MuroDe(documento, id) : std::nullopt;
        if (!muro || muro->ids[0] != id) continue;
        const Box suya = CajaDe(*muro);
        Box sitio = suya;
        sitio.add(Box(suya.min + paso, suya.max + paso));
        sitio = sitio.grown(0.1_m);
        for (const Id mocheta : documento.in(sitio.grown(3 / MetrosPorUnidad()), Reach::Crossing, MochetasLibres)) {
            const auto hueco = documento.find(mocheta) ? EntreMochetas(documento, mocheta) : std::nullopt;
            if (!hueco || !CajaDe(*hueco).meets(sitio) || !VanJuntos(Direccion(*hueco), Unidad(paso)) ||
                sigueDetras(documento, *hueco, *muro))
                continue;
            CierraPorAhora(documento, mocheta);
            cerrado = true;
        }
    }
    return cerrado;
}

std::optional<PlanMudanza> PlaneaMudanza(Document &documento, const std::vector<Id> &caras, Point paso,
                                         const std::set<LayerId> &aparte) {
    if (length(paso) < cerca) return {};
    if (auto plan = planea(documento, caras, paso, aparte)) return plan;
    Undo cerrados(documento);
    if (!cierraHuecos(documento, caras, paso)) return {};
    std::vector<Id> quedan = caras;
    std::erase_if(quedan, [&](Id id) { return !documento.find(id); });
    auto plan = planea(documento, quedan, paso, aparte);
    if (plan) cerrados.commit();
    return plan;
}
