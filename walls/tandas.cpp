#include "tandas.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"

#include <unordered_set>

using namespace engine;

// An end of one lies within another one, or on its face: drawn so, that would be parted there.
static bool seCubren(const Document &documento, const std::vector<Id> &nuevas) {
    const std::unordered_set<Id> todas(nuevas.begin(), nuevas.end());
    return std::ranges::any_of(nuevas, [&](Id id) {
        const auto muro = MuroDe(documento, id);
        if (!muro || muro->ids[0] != id) return false;
        const auto acaba = [&](Point p) {
            return std::ranges::any_of(
                muro->caras, [&](const Cara &cara) { return MismoPunto(p, cara.start) || MismoPunto(p, cara.end); });
        };
        return std::ranges::any_of(documento.in(CajaDe(*muro), Reach::Crossing, CarasLibres), [&](Id otra) {
            if (!todas.contains(otra) || std::ranges::count(muro->ids, otra)) return false;
            const std::array fines = ExtremosCara(documento[otra]);
            return std::ranges::any_of(fines, [&](Point p) { return ContieneMuro(*muro, p) && !acaba(p); });
        });
    });
}

std::vector<std::vector<Id>> Tandas(const Document &documento, const std::vector<Id> &nuevas) {
    std::vector<Point> puntos;
    for (const Id id : nuevas)
        puntos.push_back(PrimerExtremoCara(documento[id])), puntos.push_back(SegundoExtremoCara(documento[id]));
    const auto repiten = [&](std::size_t cuantas, bool giradas) {
        const std::size_t paso = 2 * cuantas;
        for (std::size_t i = paso; i < puntos.size(); ++i) {
            const std::size_t primero = i - i % paso;
            const auto lejos = [&](std::size_t k) {
                return distance(puntos[i - primero], puntos[k]) - distance(puntos[i], puntos[primero + k]);
            };
            if (giradas ? std::max(std::abs(lejos(0)), std::abs(lejos(1))) > cerca
                        : distance(puntos[i] - puntos[primero], puntos[i - paso] - puntos[primero - paso]) > cerca)
                return false;
        }
        return true;
    };
    std::size_t cuantas;
    const auto busca = [&](bool giradas) {
        for (cuantas = 2; cuantas < nuevas.size() && (nuevas.size() % cuantas || !repiten(cuantas, giradas));)
            cuantas += 2;
        return cuantas < nuevas.size();
    };
    if (!busca(false) && seCubren(documento, nuevas)) busca(true);
    std::vector<std::vector<Id>> todas;
    for (std::size_t i = 0; i < nuevas.size(); i += cuantas)
        todas.emplace_back(nuevas.begin() + std::ptrdiff_t(i),
                           nuevas.begin() + std::ptrdiff_t(std::min(i + cuantas, nuevas.size())));
    return todas;
}
