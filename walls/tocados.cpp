#include "tocados.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "muros.h"

#include <set>

using namespace engine;

namespace {

// How many faces of two walls lie in one line.
int enLinea(const Muro &uno, const Muro &otro) {
    int cuantas = 0;
    for (const Cara &una : uno.caras)
        cuantas += EnLinea(una, otro.caras[0]) || EnLinea(una, otro.caras[1]);
    return cuantas;
}

// Whether all those that are only touched can stay: they are square to the others, and go on behind them.
bool puedenQuedar(const Muros &enteros, const Muros &tocados, const std::function<bool(Point)> &dentro) {
    bool enrasado = false;
    for (const Muro &uno : tocados) {
        const double giro = std::abs(cross(Direccion(uno), Direccion(enteros[0])));
        if (giro > 0.0001 && giro < 0.9999) return false;
        for (const Muro &otro : enteros) {
            const int cuantas = enLinea(uno, otro);
            if (cuantas == 2) return false;
            enrasado = enrasado || cuantas == 1;
        }
        const auto acaba = [&](int extremo) {
            return dentro(ExtremoDe(uno.caras[0], extremo)) && dentro(ExtremoDe(uno.caras[1], extremo));
        };
        const auto esSuParte = [&](const Muro &otro) {
            return !std::ranges::count(otro.ids, uno.ids[0]) && enLinea(uno, otro) == 2;
        };
        if ((acaba(0) || acaba(1)) && std::ranges::none_of(tocados, esSuParte)) return false;
    }
    return enrasado;
}

} // namespace

std::vector<Id> SoloTocados(const Document &documento, const std::function<bool(Point)> &dentro,
                            std::span<const Id> ids) {
    std::set<Id> enteras, tocadas;
    Muros enteros, tocados;
    for (const Id id : ids) {
        const auto muro = EsCaraMuro(documento[id]) && !enteras.contains(id) ? MuroDe(documento, id) : std::nullopt;
        if (!muro) continue;
        const auto &[una, otra] = muro->caras;
        if (una.radio) return {};
        const auto cuantas = std::ranges::count_if(std::array{una.start, una.end, otra.start, otra.end}, dentro);
        if (cuantas == 4) {
            enteros.push_back(*muro);
            enteras.insert(muro->ids.begin(), muro->ids.end());
        } else if (cuantas) {
            tocados.push_back(*muro);
            tocadas.insert(id);
        }
    }
    if (enteros.empty() || !puedenQuedar(enteros, tocados, dentro)) return {};

    const auto sigue = [&](Id cara, Id otra) {
        return std::abs(cross(RumboEn(*CaraDe(documento[cara].shape), {}),
                              RumboEn(*CaraDe(documento[otra].shape), {}))) < 0.001;
    };
    std::vector<Point> puntas; // where those that go whole end
    for (const Muro &muro : enteros)
        for (const int extremo : {0, 1}) {
            const std::array aqui{ExtremoDe(muro.caras[0], extremo), ExtremoDe(muro.caras[1], extremo)};
            const auto siguen = [&](int lado) {
                return std::ranges::any_of(documento.at(aqui[lado], cerca, CarasLibres), [&](Id id) {
                    return id != muro.ids[lado] && enteras.contains(id) && sigue(id, muro.ids[lado]);
                });
            };
            if (!siguen(0) && !siguen(1)) puntas.insert(puntas.end(), aqui.begin(), aqui.end());
        }
    for (const Id id : tocadas)
        for (const Point p : {PrimerExtremoCara(documento[id]), SegundoExtremoCara(documento[id])}) {
            if (!dentro(p) || std::ranges::any_of(puntas, [&](Point q) { return MismoPunto(p, q); })) continue;
            const std::vector<Id> aqui = documento.at(p, cerca, CarasLibres); // no corner is seen where a face goes on
            if (aqui.size() < 2 || !std::ranges::all_of(aqui, [&](Id otra) { return sigue(id, otra); })) return {};
        }
    return {tocadas.begin(), tocadas.end()};
}
