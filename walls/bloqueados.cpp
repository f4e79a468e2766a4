#include "bloqueados.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"

#include <algorithm>

using namespace engine;

static std::optional<Muro> bloqueado(const Document &documento, Id cara) {
    return documento.layers()[documento[cara].layer].locked ? MuroDe(documento, cara) : std::nullopt;
}

// Where the faces of a wall run into another one at that end: at the face that they meet first, then at the other.
static std::vector<std::array<Point, 2>> encuentros(const Muro &muro, int extremo, const Muro &fijo) {
    const auto en = [&](int k) { return ExtremoDe(muro.caras[k], extremo); };
    const Point otro = ExtremoDe(muro.caras[0], 1 - extremo);
    const auto corte = [&](int k, const Cara &fija) -> std::optional<Point> {
        const std::vector<Point> todos = Cortes(muro.caras[k], fija);
        const auto mejor = std::ranges::min_element(todos, {}, [&](Point p) { return distance(p, en(k)); });
        if (mejor == todos.end() || distance(*mejor, en(k)) > distance(*mejor, otro)) return {};
        return *mejor;
    };
    std::array suyas = fijo.caras;
    std::ranges::sort(suyas, {}, [&](const Cara &cara) { return distance(Pie(cara, otro), otro); });
    std::vector<std::array<Point, 2>> hallados;
    for (const Cara &cara : suyas) {
        const auto una = corte(0, cara), otra = corte(1, cara);
        if (una && otra)
            hallados.push_back({*una, *otra});
        else if (una || otra) // beside a gap it does not go on to what lies behind
            break;
    }
    return hallados;
}

bool ApoyaEn(Muro &muro, int extremo, const Muro &fijo) {
    const auto hallados = encuentros(muro, extremo, fijo);
    for (const int k : {0, 1})
        if (!hallados.empty()) ExtremoDe(muro.caras[k], extremo) = hallados.front()[k];
    return !hallados.empty();
}

bool AcabaJuntoACierre(const Document &documento, const Muro &muro, const Muro &vecino) {
    const auto final = [](const Muro &uno, int extremo) {
        return Line{ExtremoDe(uno.caras[0], extremo), ExtremoDe(uno.caras[1], extremo)};
    };
    const auto llega = [&](const Line &fin, const Muro &fijo) {
        return std::ranges::any_of(std::array{final(muro, 0), final(muro, 1)}, [&](const Line &suyo) {
            return std::ranges::any_of(std::array{suyo.start, suyo.end}, [&](Point p) {
                return std::min(distance(p, fin.start), distance(p, fin.end)) < GruesoDe(muro) + cerca &&
                       ContieneMuro(fijo, p);
            });
        });
    };
    return std::ranges::any_of(std::array{final(vecino, 0), final(vecino, 1)}, [&](const Line &fin) {
        return std::ranges::any_of(documento.at(fin.start, cerca, CarasTodas), [&](Id id) {
            const auto fijo = bloqueado(documento, id);
            return fijo && AcabaEn(*fijo, fin) && llega(fin, *fijo);
        });
    });
}

bool EntranEnBloqueado(const Document &documento, const Muros &antes, const Muros &despues) {
    const auto medio = [](const Muro &muro, int extremo) {
        return midpoint(ExtremoDe(muro.caras[0], extremo), ExtremoDe(muro.caras[1], extremo));
    };
    const auto entra = [&](const Muro &muro, int extremo) {
        const Point fin = medio(muro, extremo), dentro = fin + Unidad(medio(muro, 1 - extremo) - fin) * (3 * cerca);
        const Box aqui = Box(dentro, dentro).grown(1 / ajustes.metrosPorUnidad());
        return std::ranges::any_of(documento.in(aqui, Reach::Crossing, CarasTodas), [&](Id id) {
            const auto fijo = bloqueado(documento, id);
            return fijo && ContieneMuro(*fijo, dentro);
        });
    };
    for (std::size_t i = 0; i < antes.size(); ++i)
        for (const int extremo : {0, 1})
            if (!despues[i].borrado && !MismoPunto(medio(antes[i], extremo), medio(despues[i], extremo)) &&
                entra(despues[i], extremo))
                return true;
    return false;
}

// Flush with an end of that one at which nothing else ends, it closes that with its face.
static void cierraEsquina(const Document &documento, Muro &muro, int extremo, const Muro &fijo) {
    for (const int suyo : {0, 1})
        for (const int k : {0, 1}) {
            const std::array fin = FinalDe(fijo, suyo);
            Point &punta = ExtremoDe(muro.caras[k], extremo);
            const int lejos = MismoPunto(punta, fin[0]);
            const auto libre = [&](Point p) {
                return std::ranges::all_of(documento.at(p, cerca, CarasTodas), [&](Id id) {
                    return std::ranges::count(fijo.ids, id) || std::ranges::count(muro.ids, id);
                });
            };
            if (!muro.caras[k].radio && !fijo.cerrado[suyo] && MismoPunto(punta, fin[1 - lejos]) &&
                EstaEn(muro.caras[k], fin[lejos]) && libre(fin[0]) && libre(fin[1])) {
                punta = fin[lejos];
                return;
            }
        }
}

bool EncajaEnBloqueado(const Document &documento, Muro &muro, int extremo, double alcance) {
    const auto en = [&](int k) -> Point & { return ExtremoDe(muro.caras[k], extremo); };
    const Point otro = ExtremoDe(muro.caras[0], 1 - extremo);
    const auto alcanza = [&](int k, Point p) { // from there on
        return distance(p, en(k)) < alcance && dot(p - en(k), en(0) - otro) > 0;
    };
    const auto encaja = [&](Point p, bool dentro) {
        for (const Id id : documento.in(Box(p, p).grown(1 / ajustes.metrosPorUnidad()), Reach::Crossing, CarasTodas)) {
            const auto fijo = bloqueado(documento, id);
            if (!fijo || (dentro && !ContieneMuro(*fijo, p))) continue;
            for (const auto &[una, otra] : encuentros(muro, extremo, *fijo))
                if (dentro || alcanza(0, una) || alcanza(1, otra)) {
                    en(0) = una, en(1) = otra;
                    cierraEsquina(documento, muro, extremo, *fijo);
                    return true;
                }
        }
        return false;
    };
    if (muro.borrado || muro.cerrado[extremo]) return false;
    const std::array posibles{en(0), midpoint(en(0), en(1)), en(1)}; // one of these is what the user gave
    return std::ranges::any_of(std::array{true, false}, [&](bool dentro) {
        return (dentro || alcance > 0) && std::ranges::any_of(posibles, [&](Point p) { return encaja(p, dentro); });
    });
}
