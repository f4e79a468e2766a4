// What a hatch fills is read from the drawing as it was before the step: its loops are the outlines of walls and rooms
// there. What it fills now is planned for all of them first, and then written.
#include "tramas/tramas_en_muros.h"

#include "capa_oculta.h"
#include "caras_muro.h"
#include "en_dos_pasos.h"
#include "en_su_lugar.h"
#include "espera.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "grupos_capas.h"
#include "ocultos.h"
#include "pilares.h"
#include "render/printing.h"
#include "render/renderer.h"
#include "tramas/plan_trama.h"
#include "tramas/tramas_copiadas.h"

#include <functional>
#include <map>
#include <ranges>

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

// Walls, openings and pillars, as they were and as they are.
std::vector<Box> cambiadas(const Document &documento, const std::vector<Cambio> &cambios) {
    std::vector<Box> cajas;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (espacio != documento.space() || (antes && ahora && antes->shape == ahora->shape)) continue;
        for (const EntityPtr &una : {antes, ahora}) {
            const Insert *insercion = una ? una->as<Insert>() : nullptr;
            if (una && (EsCaraMuro(*una) || EsMocheta(*una) || (insercion && LeePilar(documento, insercion->block))))
                cajas.push_back(documento.box(*una).grown(Roce()));
        }
    }
    return cajas;
}

// What meets a wall on its other side is a part of where they meet.
void conSuOtraCara(const Document &documento, const std::vector<Box> &cajas, std::vector<Box> &todas) {
    std::set<Id> vistas;
    for (const Box &caja : cajas)
        for (const Id id : documento.in(caja, Reach::Crossing, CarasTodas))
            if (const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
                otra && vistas.insert(otra->id).second)
                todas.push_back(documento.box(*otra).grown(Roce()));
}

struct Vista { // of the walls, in the model or through a window of a sheet
    SpaceId espacio;
    const Viewport *ventana = nullptr;
    Transform aqui{}; // from the walls
};
std::vector<Vista> vistas(const Document &documento) {
    std::vector<Vista> todas{{documento.space()}};
    if (documento.space() != documento.model()) return todas;
    for (const Layout &hoja : documento.layouts())
        if (hoja.space != documento.model())
            for (const Id id : documento.all({.kinds = {Kind::Viewport}, .unseen = true}, hoja.space)) {
                const Viewport &ventana = *documento[id].as<Viewport>();
                todas.push_back({hoja.space, &ventana, viewportTransform(ventana)});
            }
    return todas;
}

std::vector<Id> tramasEn(const Document &documento, const Vista &vista, const std::vector<Box> &cajas) {
    static const Filter tramas{.kinds = {Kind::Hatch}, .unseen = true};
    std::set<Id> halladas, esperan;
    for (const Box &caja : cajas) {
        const Box alli = vista.aqui(caja);
        for (const auto &ids : {documento.in(alli, Reach::Crossing, tramas, 0, vista.espacio),
                                documento.at(alli.centre(), 0, tramas, 0, vista.espacio)})
            halladas.insert(ids.begin(), ids.end());
        // What closes an open room may stand beside what its hatch fills.
        std::vector<Box> donde{vista.aqui(caja.grown(3.0_m))};
        for (std::size_t i = 0; i < donde.size(); ++i) // with all that wait beside it
            for (const Id id : documento.in(donde[i], Reach::Crossing, tramas, 0, vista.espacio))
                if (Espera(documento[id]) && esperan.insert(id).second)
                    donde.push_back(documento.box(documento[id]).grown(0.5_m));
    }
    halladas.merge(esperan);
    return {halladas.begin(), halladas.end()};
}

std::vector<Loop> lazosDe(const Entity &trama, const Transform &por) {
    return std::get<Hatch>(curves::transformed(trama.shape, por)).loops;
}

struct Trama {
    EntityPtr antes, ahora;
    Vista vista;
};

} // namespace

// Those that have not gone with the walls that they lie on.
static int sinMuros(const Document &documento, std::vector<Cambio> cambios) {
    std::erase_if(cambios, [](const Cambio &cambio) { return !cambio.before; });
    std::set<Id> quedan;
    const std::vector<Box> cajas = cambiadas(documento, cambios);
    for (const Vista &vista : vistas(documento))
        for (const Id id : tramasEn(documento, vista, cajas))
            if (!documento[id].properties().has(printing::screenOnly)) quedan.insert(id);
    for (const Cambio &cambio : cambios)
        quedan.erase(cambio.before->id);
    return int(quedan.size());
}

// Those that were changed themselves, whose boxes come to the others, and those that lie in one.
static std::map<Id, Trama> tramasJunto(const Document &documento, const std::vector<Cambio> &cambios,
                                       std::vector<Box> &cajas) {
    std::map<Id, Trama> tramas;
    for (const auto &[antes, ahora, espacio] : cambios) {
        const EntityPtr queda =
            antes && ahora && antes->as<Hatch>() && espacio == documento.space() ? documento.find(antes->id) : nullptr;
        if (!queda) continue;
        cajas.push_back(documento.box(*antes));
        tramas[antes->id] = {antes, queda, {espacio}}; // that went with the walls
    }
    for (const Vista &vista : vistas(documento))
        for (const Id id : tramasEn(documento, vista, cajas))
            tramas.try_emplace(id, Trama{documento.find(id), documento.find(id), vista});
    std::erase_if(tramas, [&](const auto &una) { // the mark of what is measured
        return una.second.ahora->properties().has(printing::screenOnly);
    });
    return tramas;
}

// What hatches filled of walls that an earlier step has taken away, and in whose place others may have come.
static std::map<Id, std::vector<MuroIdo>> idosAntes(const Document &documento, const std::vector<Cambio> &cambios,
                                                    const std::vector<Cambio> &todos) {
    std::set<Id> deAhora;
    for (const Cambio &cambio : cambios)
        if (cambio.before) deAhora.insert(cambio.before->id);
    std::vector<EntityPtr> caras, tramas;
    for (const auto &[antes, ahora, espacio] : todos)
        if (antes && espacio == documento.space() && !deAhora.contains(antes->id)) {
            if (!ahora && antes->as<Line>() && EsCaraMuro(*antes)) caras.push_back(antes);
            if (ahora && antes->as<Hatch>()) tramas.push_back(antes);
        }
    std::map<Id, std::vector<MuroIdo>> idos;
    if (caras.empty() || tramas.empty()) return idos;
    const Document previo = beforeStep(documento, todos);
    for (const EntityPtr &trama : tramas) {
        const Piezas llenas(trama->as<Hatch>()->loops);
        for (const EntityPtr &cara : caras)
            if (const EntityPtr otra = EntidadEnlazada(previo, *cara);
                otra && otra->as<Line>() && cara->id < otra->id &&
                llenas.tiene(midpoint(curves::middle(cara->shape), curves::middle(otra->shape))))
                idos[trama->id].push_back(IdoDe(previo, *cara, *otra));
    }
    return idos;
}

// What hatches filled where new walls stand, before one of the last steps has broken that out of a wall.
static std::map<Id, Piezas> antiguas(const Document &documento, const Muros &nuevos) {
    std::map<Id, Piezas> piezas;
    Box zona;
    for (const Muro &muro : nuevos)
        zona.add(CajaDe(muro));
    for (std::size_t hace = 0, deMuros = 0; !zona.empty() && deMuros < pasosDeMuros; ++hace) {
        const auto paso = PasoAtras(documento, hace);
        if (!paso) break;
        deMuros += CambiaMuros(*paso);
        if (std::ranges::any_of(*paso, VaAparte)) continue; // their hatch has gone with them
        for (const auto &[antes, ahora, espacio] : *paso) {
            const Hatch *trama = antes && ahora && espacio == documento.space() ? antes->as<Hatch>() : nullptr;
            if (!trama || !documento.box(*antes).meets(zona)) continue;
            for (const Loop &lazo : trama->loops)
                if (Pieza pieza(lazo); pieza.caja.meets(zona)) piezas[antes->id].pon(std::move(pieza));
        }
    }
    return piezas;
}

// What each of them fills now; nothing for those that go on as they are.
static std::map<Id, PlanTrama> planea(const std::map<Id, Trama> &tramas, const CambioPlano &cambio,
                                      const SitiosEnMuros &sitios, const std::map<Id, std::vector<MuroIdo>> &idosAntes,
                                      const std::map<Id, Piezas> &antiguas) {
    std::map<Id, PlanTrama> planes;
    std::map<std::pair<SpaceId, bool>, std::vector<PlanTrama *>> porEspacio; // the hidden ones by themselves
    for (const auto &[id, trama] : tramas) {
        const Transform alli = trama.vista.aqui.inverse();
        PlanTrama &plan =
            planes.try_emplace(id, lazosDe(*trama.antes, alli), Espera(*trama.antes), trama.ahora).first->second;
        plan.estan = lazosDe(*trama.ahora, alli);
        if (const auto idos = idosAntes.find(id); idos != idosAntes.end()) plan.idos = idos->second;
        if (const auto suyas = antiguas.find(id); suyas != antiguas.end()) plan.antiguas = suyas->second;
        porEspacio[{trama.vista.espacio, cambio.ahora.documento.layers()[trama.ahora->layer].frozen}].push_back(&plan);
    }
    for (auto &[espacio, suyos] : porEspacio)
        ReuneIguales(suyos);
    for (const auto &[id, trama] : tramas) {
        SigueMuros(planes.at(id), cambio.antes, cambio.ahora);
        SigueSalas(planes.at(id), cambio, sitios);
    }
    for (auto &[espacio, suyos] : porEspacio)
        ReparteSalas(suyos);
    for (const auto &[id, trama] : tramas) {
        PlanTrama &plan = planes.at(id);
        plan.dudosa |= !plan.perdidas.empty();
        plan.igual = plan.dejadas() == plan.nuevas && (trama.antes == trama.ahora || plan.nuevas.empty());
        for (std::size_t i = 0; i < plan.estan.size(); ++i)
            if (i >= plan.van.size() || !plan.van[i]) plan.quedan.push_back(plan.estan[i]);
    }
    for (auto &[espacio, suyos] : porEspacio) {
        LlevaHuecos(suyos, cambio.idas);
        const std::vector<PlanTrama *> todos = suyos;
        std::erase_if(suyos, [](const PlanTrama *plan) { return plan->igual; });
        ReparteComunes(suyos);
        QuitaSobrantes(todos);
    }
    return planes;
}

// Gives false when it stays as it is although its walls have changed.
static bool aplica(Document &documento, Id id, const PlanTrama &plan, const Transform &aqui) {
    const bool bloqueada = documento.layers()[documento[id].layer].locked;
    std::vector<Loop> lazos = plan.quedan;
    for (const Pieza &pieza : plan.nuevas)
        lazos.push_back(pieza.lazo);
    const bool vacia = std::ranges::all_of(lazos, &Loop::cutOut);
    if ((plan.sobra || (plan.sinSuMuro && vacia)) && !bloqueada) return documento.remove(id);
    const auto sigue = [&](const Pieza &pieza) { return plan.nuevas.tiene(pieza); };
    const bool crece = std::ranges::all_of(plan.dejadas(), sigue); // on a locked layer it just takes in no others
    const bool fija = !plan.igual && (vacia || (bloqueada && !crece));
    if (plan.dudosa || plan.tomaOtra || fija) {
        PonEspera(documento, id, plan.deRecinto);
        return false;
    }
    if (!plan.igual && !bloqueada) {
        lazos = lazosDe({.shape = Hatch{std::move(lazos)}}, aqui);
        documento.change(id, [&](Entity &trama) { trama.as<Hatch>()->loops = std::move(lazos); });
    }
    if (!plan.igual || plan.deRecinto) PonEspera(documento, id, !plan.abiertas.empty());
    return true;
}

static bool cruzan(const Muros &nuevos, const Pieza &pieza) {
    return !pieza.lazo.cutOut && std::ranges::any_of(nuevos, [&](const Muro &muro) {
        return pieza.tiene(midpoint(curves::middle(FormaDe(muro.caras[0])), curves::middle(FormaDe(muro.caras[1]))));
    });
}

// Floors across which walls have come, and that fill rooms only with walls that are hidden, such as those that are torn
// down: they stay for the plan that shows these.
static int deOtroPlano(const Document &previo, const Muros &nuevos, const std::map<Id, PlanTrama> &planes) {
    std::optional<Document> entero;
    return int(std::ranges::count_if(planes, [&](const auto &una) {
        const auto &[id, plan] = una;
        if (!plan.igual || plan.deRecinto || previo.layers()[plan.trama->layer].frozen) return false;
        return std::ranges::any_of(plan.eran, [&](const Pieza &pieza) {
            if (!cruzan(nuevos, pieza)) return false;
            if (!entero) entero.emplace(ConLoOculto(previo));
            return LlenaSala(*entero, pieza);
        });
    }));
}

// A floor that is hidden, and that no sheet shows yet, goes with the plan of the walls that are hidden, too: no new
// wall parts it that does not stand in that.
static bool esDePlanoOculto(const Document &documento, const Muros &nuevos, const PlanTrama &plan) {
    const LayerId suya = plan.trama->layer;
    for (const Layout &hoja : documento.layouts())
        if (hoja.space != documento.model() && !OcultaEn(documento, hoja.id, suya)) return false;
    return documento.layers()[suya].frozen &&
           std::ranges::any_of(plan.eran, [&](const Pieza &pieza) { return cruzan(nuevos, pieza); }) &&
           !CarasOcultas(documento).empty();
}

// What a step has changed in a plan with other layers: walls come into it, or go, also as they pass to another layer.
static std::vector<Cambio> enPlano(const Document &plano, std::vector<Cambio> cambios) {
    const auto oculta = [&](const EntityPtr &una) {
        const Layer *capa = una && !una->as<Hatch>() ? plano.layers().find(una->layer) : nullptr;
        return capa && EstaOculta(*capa);
    };
    for (auto &[antes, ahora, espacio] : cambios) {
        if (oculta(antes)) antes = nullptr;
        if (oculta(ahora)) ahora = nullptr;
    }
    std::erase_if(cambios, [](const Cambio &cambio) { return !cambio.before && !cambio.after; });
    return cambios;
}

namespace {

// The plan that a hatch belongs to is that of the sheet which shows it, when that shows other walls than are seen here.
// Of several, or when it fills what only all walls make together, it is the one where it fills most of its walls and
// rooms.
class Hojas {
public:
    Hojas(const Document &d, const std::vector<Cambio> &c) : documento(d), cambios(c) {
        if (documento.space() != documento.model()) return;
        for (const Layout &hoja : documento.layouts()) {
            Filter muros = CarasTodas;
            muros.unseen = true;
            for (const Layer &capa : documento.layers())
                if (hoja.space != documento.model() && OcultaEn(documento, hoja.id, capa.id) != EstaOculta(capa))
                    muros.layers.push_back(capa.id);
            const auto era = [&](const Cambio &cambio) { // its last walls may have left a layer now
                return cambio.before && EsCaraMuro(*cambio.before) &&
                       std::ranges::count(muros.layers, cambio.before->layer);
            };
            if (!muros.layers.empty() &&
                (std::ranges::any_of(cambios, era) || !documento.all(muros, documento.model()).empty()))
                otras.push_back(hoja.id);
        }
    }
    using Hoja = std::optional<LayoutId>; // none: that which is seen here
    Hoja de(const Entity &trama, SpaceId espacio) {
        if (otras.empty()) return {};
        const auto [capa, nueva] = deCapas.try_emplace({trama.layer, espacio});
        if (nueva) capa->second = busca(trama.layer, espacio);
        const std::vector<LayoutId> &hojas = capa->second;
        if (hojas.empty()) return {};
        if (espacio != documento.model()) return hojas.front();
        const auto [suya, otra] = deTramas.try_emplace(trama.id);
        if (otra) suya->second = dondeLlena(trama, hojas);
        return suya->second;
    }
    const std::vector<LayoutId> &todas() const { return otras; }

private:
    std::vector<LayoutId> busca(LayerId capa, SpaceId espacio) const {
        std::vector<LayoutId> suyas;
        for (const Layout &hoja : documento.layouts()) {
            if (hoja.space == documento.model() || (espacio != documento.model() && espacio != hoja.space) ||
                OcultaEn(documento, hoja.id, capa))
                continue;
            if (!std::ranges::count(otras, hoja.id)) return {};
            suyas.push_back(hoja.id);
        }
        return suyas;
    }
    Hoja dondeLlena(const Entity &trama, const std::vector<LayoutId> &hojas) {
        const EntityPtr era = antes({}).find(trama.id);
        const Piezas piezas((era ? *era : trama).as<Hatch>()->loops);
        std::set<std::size_t> tocadas;
        for (const auto &[una, otra, donde] : cambios) // also by what only passes to another layer
            for (const EntityPtr &de : {una, otra}) {
                if (!de || donde != documento.model() || de->as<Hatch>()) continue;
                for (const std::size_t i : piezas.en(documento.box(*de).grown(Roce())))
                    if (!piezas[i].lazo.cutOut) tocadas.insert(i);
            }
        const auto llenas = [&](Hoja hoja) {
            return std::ranges::count_if(tocadas,
                                         [&](std::size_t i) { return LlenaMuroOSala(antes(hoja), piezas[i]); });
        };
        std::vector<Hoja> planos(hojas.begin(), hojas.end());
        if (!EstaOculta(documento.layers()[trama.layer])) { // first, when it is of no single sheet
            const bool deTodas = std::ssize(hojas) == documento.layouts().count() - 1;
            planos.insert(deTodas ? planos.begin() : planos.end(), Hoja());
        }
        Hoja suya = planos.front();
        auto mas = llenas(suya);
        for (const Hoja &otra : planos | std::views::drop(1)) {
            if (mas == std::ssize(tocadas)) break;
            if (const auto suyas = llenas(otra); suyas > mas) suya = otra, mas = suyas;
        }
        return suya;
    }
    const Document &antes(Hoja hoja) { // the plan before the step
        const auto ya = previos.find(hoja);
        if (ya != previos.end()) return ya->second;
        const Document plano = hoja ? ComoEnHoja(documento, documento.layouts()[*hoja]) : documento;
        return previos.emplace(hoja, beforeStep(plano, cambios)).first->second;
    }

    const Document &documento;
    const std::vector<Cambio> &cambios;
    std::vector<LayoutId> otras{}; // with other walls
    std::map<std::pair<LayerId, SpaceId>, std::vector<LayoutId>> deCapas{};
    std::map<Id, Hoja> deTramas{};
    std::map<Hoja, Document> previos{};
};

} // namespace

// Two rooms are one where the wall between them is torn down and hidden, though no wall has changed: their floors wait
// from when a new wall comes into that room, or one of them is erased. Gives them.
static std::set<Id> esperanSinOcultos(Document &documento, const Document &plano, const std::vector<Cambio> &cambios,
                                      const std::function<bool(const Entity &, SpaceId)> &suyas) {
    const std::vector<LayerId> ajenas = CapasDeOtroPlano(plano);
    std::set<Id> esperan;
    if (ajenas.empty() || documento.space() != documento.model()) return esperan;
    std::vector<Point> donde;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && !ahora && espacio == documento.space() && antes->as<Hatch>())
            for (const Loop &ida : antes->as<Hatch>()->loops)
                donde.push_back(EnMedio({ida}));
    for (const Muro &muro : MurosDibujados(plano, cambios))
        donde.push_back(midpoint(curves::middle(FormaDe(muro.caras[0])), curves::middle(FormaDe(muro.caras[1]))));
    if (donde.empty()) return esperan;
    const Document previo = beforeStep(plano, cambios);
    Document conOcultos(previo);
    const WithoutUndo callado(conOcultos);
    for (const LayerId capa : ajenas)
        conOcultos.change(capa, [](Layer &suya) { suya.frozen = false; });
    for (const Point aqui : donde) {
        const auto sala = SalaAlrededor(previo, aqui);
        if (!sala) continue;
        const Pieza entera(sala->lazos.front());
        const auto sinSala = [&](const Pieza &una) {
            return entera.tiene(EnMedio({una.lazo})) && !LlenaSala(previo, una) && LlenaSala(conOcultos, una);
        };
        for (const Vista &vista : vistas(documento))
            for (const Id id : tramasEn(documento, vista, {entera.caja}))
                if (suyas(documento[id], vista.espacio) &&
                    EsSoloDeEstePlano(plano, documento[id].layer, vista.espacio) &&
                    std::ranges::any_of(Piezas(lazosDe(documento[id], vista.aqui.inverse())), sinSala))
                    PonEspera(documento, id, true), esperan.insert(id);
    }
    return esperan;
}

// Those of one plan, whose hatches are `suyas`; `plano`: the drawing with the layers of that.
static int siguen(Document &documento, const Document &plano, const std::vector<Cambio> &cambios,
                  const SitiosEnMuros &sitios, const std::function<bool(const Entity &, SpaceId)> &suyas) {
    const bool enHoja = &documento != &plano;
    std::set<Id> esperan = esperanSinOcultos(documento, plano, cambios, suyas);
    std::vector<Box> cajas = cambiadas(documento, cambios);
    std::vector<Loop> idas; // where another one waits
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && !ahora && espacio == documento.space() && antes->as<Hatch>() && suyas(*antes, espacio)) {
            const Box alli = documento.box(*antes);
            const std::vector<Id> otras =
                documento.in(alli.grown(3.0_m), Reach::Crossing, {.kinds = {Kind::Hatch}, .unseen = enHoja});
            if (std::ranges::none_of(otras, [&](Id id) { return Espera(documento[id]); })) continue;
            std::ranges::copy(antes->as<Hatch>()->loops, std::back_inserter(idas));
            cajas.push_back(alli);
        }
    if (cajas.empty()) return 0;
    std::map<Id, Trama> tramas = tramasJunto(documento, cambios, cajas);
    std::erase_if(tramas, [&](const auto &una) { return !suyas(*una.second.ahora, una.second.vista.espacio); });
    std::set<Id> copiadas;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (!antes && tramas.erase(ahora->id) && espacio == documento.space()) copiadas.insert(ahora->id);
    if (tramas.empty() && copiadas.empty()) return 0;

    const Document previo = beforeStep(plano, cambios);
    std::vector<Box> alrededor = cajas;
    for (const Document *una : {&previo, &plano})
        conSuOtraCara(*una, cajas, alrededor);
    std::set<Id> carasIdas;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && !ahora && espacio == documento.space() && EsCaraMuro(*antes)) carasIdas.insert(antes->id);
    const MurosCerca antes(previo, alrededor, std::move(carasIdas)), ahora(plano, alrededor);
    PorSitio cambiado;
    for (const Box &caja : cajas)
        cambiado.pon(caja);
    const Muros nuevos = MurosDibujados(plano, cambios);
    const std::map<Id, PlanTrama> planes = planea(tramas, {antes, ahora, cambiado, idas}, sitios,
                                                  idosAntes(plano, cambios, sitios.todos()), antiguas(plano, nuevos));
    int quedan = enHoja ? 0 : deOtroPlano(previo, nuevos, planes);
    for (const auto &[id, plan] : planes)
        if (enHoja || !esDePlanoOculto(documento, nuevos, plan))
            quedan += !aplica(documento, id, plan, tramas.at(id).vista.aqui) ||
                      (esperan.contains(id) && documento.find(id) && Espera(documento[id]));
    AjustaCopiadas(documento, std::move(copiadas), ahora.muros);
    return quedan;
}

int SiguenTramas(Document &documento, const std::vector<Cambio> &cambios, const SitiosEnMuros &sitios) {
    const auto deMuros = [](const Cambio &cambio) {
        const Entity &una = cambio.before ? *cambio.before : *cambio.after;
        return EsCaraMuro(una) || EsMocheta(una) || una.as<Insert>() || una.as<Hatch>();
    };
    if (std::ranges::none_of(cambios, deMuros)) return 0;
    if (cambios.size() > 5000) return sinMuros(documento, cambios); // whole plans go as they are
    Hojas hojas(documento, cambios);
    const auto de = [&](std::optional<LayoutId> hoja) {
        return [&hojas, hoja](const Entity &trama, SpaceId espacio) { return hojas.de(trama, espacio) == hoja; };
    };
    int quedan = siguen(documento, documento, enPlano(documento, cambios), sitios, de({}));
    for (const LayoutId hoja : hojas.todas()) {
        const Document plano = ComoEnHoja(documento, documento.layouts()[hoja]);
        quedan += siguen(documento, plano, enPlano(plano, cambios), {plano, enPlano(plano, sitios.todos())}, de(hoja));
    }
    return quedan;
}
