#include "escalones.h"

#include "cara.h"
#include "caras_muro.h"
#include "document/steps.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"
#include "sitio_pilar.h"

using namespace engine;

static bool sobra(const Document &documento, const Muro &muro) {
    if (muro.cerrado[0] || muro.cerrado[1]) return false;
    const auto [corta, larga] =
        std::minmax(muro.caras[0], muro.caras[1], [](const Cara &a, const Cara &b) { return Largo(a) < Largo(b); });
    if (Largo(corta) > cerca || Largo(larga) < cerca) return false;
    const auto otras = [&](Point p, const Filter &cuales) {
        std::vector<Id> hay = documento.at(p, cerca, cuales);
        std::erase_if(hay, [&](Id id) {
            return std::ranges::count(muro.ids, id) || curves::length(documento[id].shape) < cerca;
        });
        return hay;
    };
    const auto suelta = [&](Point p) { return otras(p, {.kinds = {Kind::Line, Kind::Arc}}).empty(); };
    const auto seEncuentran = [&](Point p) { // there, or one goes on past it
        const std::vector<Id> caras = otras(p, CarasLibres);
        const auto acaban =
            std::ranges::count_if(caras, [&](Id id) { return ExtremoEnPunto(p, documento[id]).has_value(); });
        return acaban == 2 || (acaban == 0 && !caras.empty());
    };
    const auto esSuya = [&](const Line &tomado) { return MismosExtremos(tomado, larga); };
    return suelta(larga.start) || suelta(larga.end) || (seEncuentran(larga.start) && seEncuentran(larga.end)) ||
           std::ranges::any_of(TomadoEn(documento, {larga.start, larga.end}), esSuya);
}

void QuitaEscalones(Document &documento) {
    for (bool hay = true; hay;) { // one may have kept the next
        hay = false;
        for (const auto &[antes, ahora, espacio] : StepObserver::soFar(documento)) {
            const bool nueva =
                !antes && espacio == documento.space() && EsCaraMuro(*ahora) && documento.find(ahora->id);
            const auto muro = nueva ? MuroDe(documento, ahora->id) : std::nullopt;
            if (!muro || !sobra(documento, *muro)) continue;
            for (const Id id : muro->ids)
                documento.remove(id);
            hay = true;
        }
    }
}
