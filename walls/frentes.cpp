#include "frentes.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "longitud.h"
#include "muros.h"

using namespace engine;

std::vector<OtroFrente> OtrosFrentes(const Document &documento, const std::function<bool(Point)> &dentro,
                                     std::span<const Id> ids, Point paso) {
    const Point rumbo = Unidad(paso);
    Muros deTraves, alLargo;
    for (const Id id : ids) {
        const auto muro = documento.find(id) && EsCaraMuro(documento[id]) ? MuroDe(documento, id) : std::nullopt;
        if (!muro || muro->ids[0] != id || muro->caras[0].radio || !Entero(*muro)) continue;
        const double alLado = std::abs(cross(Direccion(*muro), rumbo));
        if (alLado > 0.9999) deTraves.push_back(*muro);
        if (alLado < 0.0001) alLargo.push_back(*muro);
    }
    const auto donde = [&](const Muro &muro) { // how far ahead its foremost face lies
        return std::max(dot(muro.caras[0].start, rumbo), dot(muro.caras[1].start, rumbo));
    };
    // On which side of a wall along the step another one begins that ends at it, or 0.
    const auto lado = [&](const Muro &medianera, const Muro &muro, int extremo) {
        const std::array aqui = FinalDe(muro, extremo);
        const auto toca = [&](Point p) {
            return std::ranges::any_of(medianera.caras, [&](const Cara &cara) { return PasaPor(cara, p); });
        };
        if (!toca(aqui[0]) && !toca(aqui[1])) return 0;
        const Point medio = midpoint(medianera.caras[0].start, medianera.caras[1].start);
        return cross(rumbo, ExtremoDe(muro.caras[0], 1 - extremo) - medio) > 0 ? 1 : -1;
    };
    const auto enLinea = [](const Muro &una, const Muro &otra) {
        return EnLinea(una.caras[0], otra.caras[0]) || EnLinea(una.caras[0], otra.caras[1]);
    };
    const auto esEsquina = [&](const Muro &muro, int extremo) { // one that goes on beyond only meets it there
        const std::array fin = FinalDe(muro, extremo);
        const auto sigue = [&](int k) {
            return std::ranges::any_of(documento.at(fin[k], cerca, CarasLibres), [&](Id id) {
                const Cara otra = *CaraDe(documento[id].shape); // what closes a step may be a mere point
                return !std::ranges::count(muro.ids, id) && Largo(otra) > cerca && EnLinea(muro.caras[k], otra);
            });
        };
        return std::abs(cross(rumbo, fin[1] - fin[0])) > cerca && !sigue(0) && !sigue(1);
    };
    // With which end a wall that goes whole ends across from there at the one between them. One of both ends with that.
    const auto vaEnfrente = [&](const Muro &muro, const Muro &medianera, int suyo, bool esquina) -> std::optional<int> {
        const auto va = [&](int extremo) { return std::ranges::all_of(FinalDe(muro, extremo), dentro); };
        for (const int extremo : {0, 1})
            if (va(0) && va(1) && (esquina || esEsquina(muro, extremo)) &&
                std::ranges::any_of(alLargo, [&](const Muro &parte) {
                    return enLinea(parte, medianera) && lado(parte, muro, extremo) == -suyo;
                }))
                return extremo;
        return {};
    };
    std::vector<OtroFrente> otros;
    for (const Muro &otro : deTraves)
        for (const int extremo : {0, 1}) {
            const std::array final = FinalDe(otro, extremo);
            if (!std::ranges::all_of(final, dentro) || std::ranges::any_of(FinalDe(otro, 1 - extremo), dentro))
                continue;
            const bool esquina = esEsquina(otro, extremo);
            for (const Muro &medianera : alLargo) {
                const int suyo = lado(medianera, otro, extremo);
                const Muro *frente = nullptr;
                int movido = 0;
                for (const Muro &muro : deTraves)
                    if (const auto alli = suyo ? vaEnfrente(muro, medianera, suyo, esquina) : std::nullopt;
                        alli && (!frente || donde(muro) > donde(*frente)))
                        frente = &muro, movido = *alli;
                if (!frente) continue;
                if (const double falta = donde(otro) - donde(*frente); std::abs(falta) > cerca)
                    otros.push_back({final, esquina, {frente->ids[0], movido}, falta});
                break;
            }
        }
    return otros;
}
