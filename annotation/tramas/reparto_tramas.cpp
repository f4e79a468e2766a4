// What several hatches may fill goes to one of them.
#include "geometry/curves.h"
#include "tramas/plan_trama.h"
#include "tramas/recinto_seguido.h"

using namespace engine;

static void toma(PlanTrama &plan, std::size_t cual, const Contorno &nueva) {
    plan.van[cual] = true;
    plan.perdidas.erase(cual);
    if (AreaComun(nueva, plan.eran[cual].lazo) > 0.5 * AreaDe(nueva))
        plan.abiertas.erase(cual); // else others are there, too
    for (const Loop &lazo : nueva.lazos) {
        plan.toma(Pieza(lazo));
        plan.pon(Pieza(lazo));
    }
}

// Each goes to the one that filled most of it. One that waits does so until also the rest of its own room is filled.
void ReparteSalas(const std::vector<PlanTrama *> &planes) {
    Piezas eran, llenas;
    std::vector<Contorno> sueltas;
    for (const PlanTrama *plan : planes) {
        for (const std::size_t i : plan->salas)
            eran.pon(plan->eran[i]);
        for (const Pieza &nueva : plan->nuevas)
            llenas.pon(nueva);
    }
    const auto enHueco = [&](const Contorno &vista) { // of the room around it
        return std::ranges::any_of(llenas, [&](const Pieza &una) {
            return una.lazo.cutOut && AreaComun(vista, una.lazo) > 0.9 * AreaDe(vista);
        });
    };
    for (const PlanTrama *plan : planes)
        for (const Contorno &vista : plan->vistas)
            if (const Pieza pieza(vista.lazos.front());
                !llenas.tiene(pieza) && !llenas.cubren(pieza, 0.5) && eran.cubren(pieza, 0.3) && !enHueco(vista)) {
                llenas.pon(pieza);
                sueltas.push_back(vista);
            }
    for (const Contorno &suelta : sueltas) {
        const Box alli = Pieza(suelta.lazos.front()).caja;
        const auto parte = [&](const Pieza &una) { return una.caja.meets(alli) ? AreaComun(suelta, una.lazo) : 0; };
        const Pieza &era = *std::ranges::max_element(eran, {}, parte);
        for (PlanTrama *plan : planes)
            if (const auto cual = plan->eran.busca(era);
                cual && (!plan->abiertas.contains(*cual) || llenas.cubren(era, 0.25)))
                toma(*plan, *cual, suelta);
    }
}

static bool tieneMasQue(const PlanTrama &una, const PlanTrama &otra) {
    return std::ranges::count(una.quedan, false, &Loop::cutOut) ||
           std::ranges::any_of(una.nuevas, [&](const Pieza &pieza) { return !otra.nuevas.tiene(pieza); });
}

// The hatch that also fills others leaves it to the one that has only this.
static void reparte(PlanTrama &primera, PlanTrama &segunda) {
    PlanTrama *una = &primera, *otra = &segunda;
    const bool masQueOtra = tieneMasQue(*una, *otra), masQueUna = tieneMasQue(*otra, *una);
    const bool encuentro = masQueOtra && masQueUna && !una->deRecinto && !otra->deRecinto; // of walls of both
    if (masQueOtra == masQueUna && !encuentro) {
        una->dudosa = otra->dudosa = true;
        return;
    }
    if (encuentro ? una->dejadas().size() > otra->dejadas().size() : masQueUna) std::swap(una, otra);
    Piezas suyas;
    for (const Pieza &pieza : una->nuevas)
        if (!otra->nuevas.tiene(pieza)) suyas.pon(pieza);
    una->nuevas = std::move(suyas);
    una->tomaOtra = otra->tomaOtra = false;
}

void ReparteComunes(const std::vector<PlanTrama *> &planes) {
    PorSitio donde;
    std::vector<std::size_t> deQuien;
    for (std::size_t i = 0; i < planes.size(); ++i)
        for (const Pieza &nueva : planes[i]->nuevas) {
            donde.pon(nueva.caja);
            deQuien.push_back(i);
        }
    const auto llenabanLoMismo = [&](std::size_t una, std::size_t otra) {
        const Piezas suyas = planes[una]->dejadas(), otras = planes[otra]->dejadas();
        return std::ranges::any_of(suyas, [&](const Pieza &pieza) { return otras.tiene(pieza); });
    };
    std::set<std::pair<std::size_t, std::size_t>> juntas;
    for (std::size_t una = 0; una < planes.size(); ++una)
        for (const Pieza &nueva : planes[una]->nuevas)
            for (const std::size_t i : donde.en(nueva.caja))
                if (const std::size_t otra = deQuien[i]; una < otra && !juntas.contains({una, otra}) &&
                                                         planes[otra]->nuevas.tiene(nueva) &&
                                                         !llenabanLoMismo(una, otra))
                    juntas.emplace(una, otra);
    for (const auto &[una, otra] : juntas)
        reparte(*planes[una], *planes[otra]);
}
