#include "muros_ocultos.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "grupos_capas.h"
#include "muros.h"
#include "ocultos.h"
#include "sitio_pilar.h"

using namespace engine;

std::set<LayerId> CapasDeOtraPlanta(const Document &documento, const std::set<LayerId> &unas) {
    std::set<LayerId> ajenas;
    for (const Layer &capa : documento.layers())
        if (!unas.empty() &&
            std::ranges::none_of(unas, [&](LayerId una) { return SeVenJuntas(documento, capa.id, una); }))
            ajenas.insert(capa.id);
    return ajenas;
}

std::set<LayerId> CapasDeOtraPlanta(const Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    std::set<LayerId> cambiadas;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && EsCaraMuro(*antes)) cambiadas.insert(antes->layer);
    return CapasDeOtraPlanta(documento, cambiadas);
}

// What ends at the covering of a pillar goes with that.
static Point conPilar(const Document &documento, const std::vector<StepObserver::Touched> &cambios, Point fin,
                      Point ya) {
    for (const auto &[antes, ahora, espacio] : cambios) {
        const Insert *era = antes ? antes->as<Insert>() : nullptr, *es = ahora ? ahora->as<Insert>() : nullptr;
        if (MismoPunto(fin, ya) && era && es && LeePilar(documento, era->block) && HizoSitio(*antes) &&
            curves::nearest(ContornoConRecubrimiento(documento, *antes), fin)->distance < cerca)
            return (placement(*es, {}) * placement(*era, {}).inverse())(fin);
    }
    return ya;
}

void SiguenMurosOcultos(Document &documento, const SitiosEnMuros &sitios) {
    if (sitios.donde().empty()) return;
    const std::vector<EntityPtr> ocultas = CarasOcultas(documento);
    // Beside a door of its own it goes on behind that.
    const auto sigue = [&](const Entity &cara, Point fin) {
        const Filter mochetas{.tags = {etiqueta::Mocheta}, .unseen = true};
        return std::ranges::any_of(documento.at(fin, cerca, mochetas), [&](Id id) {
            const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
            return documento[id].layer == cara.layer && otra && ExtremoEnPunto(fin, documento[id]) &&
                   std::ranges::any_of(ExtremosCara(*otra), [&](Point p) { return EstaEn(*CaraDe(cara.shape), p); });
        });
    };
    const auto suelto = [&](const Entity &cara, Point fin) {
        return !sigue(cara, fin) && std::ranges::none_of(ocultas, [&](const EntityPtr &otra) {
            return otra->id != cara.id && curves::nearest(otra->shape, fin)->distance < cerca &&
                   SeVenJuntas(documento, cara.layer, otra->layer);
        });
    };
    const std::vector<StepObserver::Touched> cambios = StepObserver::soFar(documento);
    const auto encima = [&](const Entity &cara, Point fin) { // along a wall that has changed, not at its end
        return std::ranges::any_of(cambios, [&](const StepObserver::Touched &cambio) {
            if (!cambio.before || !EsCaraMuro(*cambio.before) || ExtremoEnPunto(fin, *cambio.before)) return false;
            const Cara otra = *CaraDe(cambio.before->shape);
            return EstaEn(otra, fin) && EnLinea(otra, *CaraDe(cara.shape));
        });
    };
    // Only with those that some sheet shows beside them.
    std::map<LayerId, SitiosEnMuros> porCapa;
    const auto para = [&](LayerId capa) -> const SitiosEnMuros & {
        if (const auto ya = porCapa.find(capa); ya != porCapa.end()) return ya->second;
        std::vector<StepObserver::Touched> suyos = sitios.todos();
        std::erase_if(suyos, [&](const StepObserver::Touched &cambio) {
            return !SeVenJuntas(documento, capa, (cambio.before ? cambio.before : cambio.after)->layer);
        });
        return porCapa.try_emplace(capa, documento, std::move(suyos)).first->second;
    };
    std::set<Id> idas;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && ahora) idas.insert(ahora->id);
    Undo paso(documento);
    for (const EntityPtr &cara : ocultas) {
        const Line *antes = cara->as<Line>();
        if (!antes || idas.contains(cara->id) || documento.layers()[cara->layer].locked ||
            curves::length(*antes) < cerca || para(cara->layer).donde().empty())
            continue;
        const Point rumbo = antes->end - antes->start;
        const auto alli = [&](Point fin) {
            return suelto(*cara, fin) && !encima(*cara, fin)
                       ? conPilar(documento, cambios, fin, para(cara->layer).de(fin, rumbo))
                       : fin;
        };
        Line ahora{alli(antes->start), alli(antes->end)};
        if (MismosExtremos(ahora, *antes)) continue;
        const auto enSuLinea = [&](Point fin) {
            return std::abs(cross(fin - antes->start, rumbo)) < cerca * length(rumbo);
        };
        if (dot(ahora.end - ahora.start, rumbo) > 0 && enSuLinea(ahora.start) && enSuLinea(ahora.end))
            documento.change(cara->id, [&](Entity &una) { una.shape = ahora; });
    }
    paso.commit();
}
