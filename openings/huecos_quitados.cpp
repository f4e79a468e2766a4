#include "huecos_quitados.h"

#include "cara.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"

using namespace engine;

static Point medio(const EntityPtr &mocheta) {
    return curves::middle(mocheta->shape);
}

void HuecosQuitados::anota(const Cambios &cambios) {
    std::vector<EntityPtr> aberturas, mochetas;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && !ahora && antes->as<Insert>())
            aberturas.push_back(antes);
        else if (antes && !ahora && EsMocheta(*antes) && antes->as<Line>())
            mochetas.push_back(antes);
    if (aberturas.size() > 200) return; // whole plans go as they are
    for (const EntityPtr &abertura : aberturas)
        for (const EntityPtr &una : mochetas) {
            if (curves::nearest(una->shape, abertura->as<Insert>()->position)->distance > cerca) continue;
            const Id pareja = una->properties().find(etiqueta::Mocheta)->handle();
            if (const auto otra = std::ranges::find(mochetas, pareja, &Entity::id); otra != mochetas.end())
                quitados.push_back({abertura, {una, *otra}});
        }
}

HuecosQuitados::Cambios HuecosQuitados::con(const Document &documento, Cambios cambios) {
    anota(cambios);
    if (quitados.empty()) return cambios;
    for (const auto &[antes, nueva, espacio] : Cambios(cambios)) {
        const EntityPtr una = !antes && nueva->as<Insert>() ? MochetaDe(documento, *nueva->as<Insert>()) : nullptr;
        const EntityPtr otra = una ? EntidadEnlazada(documento, *una) : nullptr;
        if (!otra) continue;
        const Point desde = medio(una), rumbo = Unidad(medio(otra) - desde);
        const double ancho = distance(desde, medio(otra));
        std::erase_if(quitados, [&](const Quitado &quitado) {
            std::array<double, 2> donde{}; // along the new one
            for (const int i : {0, 1}) {
                const Point va = medio(quitado.mochetas[i]) - desde;
                if (std::abs(cross(rumbo, va)) > cerca) return false;
                donde[i] = dot(rumbo, va);
            }
            const auto [primera, ultima] = std::ranges::minmax(donde);
            const double comun = std::min(ultima, ancho) - std::max(primera, 0.0);
            if (comun < std::min(ultima - primera, ancho) / 2) return false; // it is another one
            Entity vieja = *quitado.abertura;                                // as if it began on the same side
            vieja.as<Insert>()->position = medio(quitado.mochetas[std::abs(donde[0]) < std::abs(donde[1]) ? 0 : 1]);
            cambios.push_back({EntityPtr(std::move(vieja)), nueva, espacio});
            for (const EntityPtr &mocheta : quitado.mochetas)
                cambios.push_back({mocheta, nullptr, espacio});
            return true;
        });
    }
    return cambios;
}
