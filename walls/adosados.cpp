#include "adosados.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "muros.h"
#include "muros_idos.h"

#include <map>
#include <unordered_set>

using namespace engine;

static Point lejos() {
    return {1e6 / MetrosPorUnidad(), 0};
}
// Also where it waits for its turn.
static void pon(Document &documento, const Muro &muro, Point aparte = {}) {
    for (const int k : {0, 1})
        documento.change(muro.ids[k], [&](Entity &cara) {
            cara.shape = curves::transformed(FormaDe(muro.caras[k]), Transform::move(aparte));
        });
}
// Whether a face goes from that end of another one beside it.
static bool vaAlLado(const Cara &cara, int extremo, const Entity &otra) {
    const Point fin = ExtremoDe(cara, extremo);
    const auto suyo = ExtremoEnPunto(fin, otra);
    const Cara suya = *CaraDe(otra.shape);
    return suyo && EnLinea(cara, suya) &&
           dot(ExtremoDe(suya, 1 - *suyo) - fin, ExtremoDe(cara, 1 - extremo) - fin) > cerca;
}

// With earlier ones, from one end to the other, and with nothing else that came: no corner or piece of its own is
// there.
static bool vaJunto(const Document &documento, const Muro &muro, const std::unordered_set<Id> &llegadas,
                    const std::unordered_set<Id> &antes) {
    std::array<bool, 2> junto{};
    for (const int extremo : {0, 1})
        for (const int k : {0, 1}) {
            for (const Id id : documento.at(ExtremoDe(muro.caras[k], extremo), cerca, CarasLibres)) {
                if (std::ranges::count(muro.ids, id) || !llegadas.contains(id)) continue;
                if (!vaAlLado(muro.caras[k], extremo, documento[id])) return false;
                junto[extremo] |= antes.contains(id);
            }
        }
    return junto[0] && junto[1];
}

void UnoTrasOtro(Document &documento, const std::vector<Id> &caras,
                 const std::function<void(const std::vector<Id> &)> &llegan) {
    const std::unordered_set<Id> llegadas(caras.begin(), caras.end());
    std::unordered_set<Id> antes;
    Muros esperan;
    for (const Id id : caras) {
        const auto muro = documento.find(id) ? MuroDe(documento, id) : std::nullopt;
        if (!muro || muro->ids[0] != id || muro->cerrado[0] || muro->cerrado[1] || !Entero(*muro)) continue;
        if (vaJunto(documento, *muro, llegadas, antes)) esperan.push_back(*muro);
        antes.insert(muro->ids.begin(), muro->ids.end());
    }
    std::vector<Id> primeras = caras;
    std::erase_if(primeras, [&](Id id) {
        return std::ranges::any_of(esperan, [&](const Muro &muro) { return std::ranges::count(muro.ids, id) > 0; });
    });
    for (const Muro &muro : esperan)
        pon(documento, muro, lejos());
    llegan(primeras);
    for (const Muro &muro : esperan)
        pon(documento, muro), llegan({muro.ids[0], muro.ids[1]});
}

Muros ApartaAdosados(Document &documento, std::vector<FinalLlevado> &finales) {
    Muros apartados;
    std::map<Id, Shape> aparte;
    std::vector<Id> suyas;
    const auto esAdosado = [&](const FinalLlevado &llevado) {
        const Muro muro = *MuroDe(documento, llevado.cara);
        return !muro.cerrado[0] && !muro.cerrado[1] && std::ranges::any_of(finales, [&](const FinalLlevado &otro) {
            const Muro suyo = *MuroDe(documento, otro.cara);
            const bool primero = suyo.cerrado[0] || suyo.cerrado[1] || suyo.ids[0] < muro.ids[0];
            return primero && std::ranges::any_of(std::array{0, 1, 2, 3}, [&](int k) {
                       return vaAlLado(muro.caras[k / 2], llevado.extremo, documento[suyo.ids[k % 2]]);
                   });
        });
    };
    std::vector<FinalLlevado> quedan;
    for (const FinalLlevado &llevado : finales) {
        if (!esAdosado(llevado)) {
            quedan.push_back(llevado);
            continue;
        }
        Muro muro = *MuroDe(documento, llevado.cara);
        for (const int k : {0, 1}) {
            suyas.push_back(muro.ids[k]);
            aparte.emplace(muro.ids[k], curves::transformed(FormaDe(muro.caras[k]), Transform::move(lejos())));
            ExtremoDe(muro.caras[k], llevado.extremo) = llevado.hasta[std::size_t(k)];
        }
        apartados.push_back(muro);
    }
    if (apartados.empty()) return {};
    finales = std::move(quedan);
    SacaMuros(documento, suyas, aparte);
    return apartados;
}

void VuelvenAdosados(Document &documento, const Muros &apartados) {
    for (const Muro &muro : apartados) {
        pon(documento, muro);
        PreparaHuecos(documento, muro);
        for (const int extremo : {0, 1})
            RehaceUniones(documento, muro.ids[0], extremo);
    }
}
