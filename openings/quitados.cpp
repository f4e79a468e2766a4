#include "quitados.h"

#include "caras_muro.h"
#include "geometry/curves.h"

using namespace engine;

static Point medio(const EntityPtr &linea) {
    return curves::middle(linea->shape);
}

void Quitados::anota(const Cambios &cambios) {
    std::vector<EntityPtr> inserciones, mochetas;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (!antes || ahora) continue;
        std::erase_if(aberturas, [&](const Abertura &vieja) { // what went last counts
            return vieja.ahora == antes->id || vieja.insercion->id == antes->id;
        });
        if (antes->as<Insert>())
            inserciones.push_back(antes);
        else if (antes->as<Line>() && EsMocheta(*antes))
            mochetas.push_back(antes);
    }
    if (inserciones.size() > 200) return; // whole plans go as they are
    for (const EntityPtr &insercion : inserciones)
        for (const EntityPtr &una : mochetas) {
            if (curves::nearest(una->shape, insercion->as<Insert>()->position)->distance > cerca) continue;
            const Property *enlace = una->properties().find(etiqueta::Mocheta);
            const auto otra = enlace ? std::ranges::find(mochetas, enlace->handle(), &Entity::id) : mochetas.end();
            if (otra != mochetas.end()) aberturas.push_back({insercion, {una, *otra}});
        }
}

Quitados::Cambios Quitados::con(const Document &documento, Cambios cambios) {
    anota(cambios);
    if (!aberturas.empty()) ponAberturas(documento, cambios);
    return cambios;
}

void Quitados::ponAberturas(const Document &documento, Cambios &cambios) {
    for (const auto &[antes, nueva, espacio] : Cambios(cambios)) {
        const EntityPtr una = !antes && nueva->as<Insert>() ? MochetaDe(documento, *nueva->as<Insert>()) : nullptr;
        const EntityPtr otra = una ? EntidadEnlazada(documento, *una) : nullptr;
        if (!otra) continue;
        const Point desde = medio(una), rumbo = Unidad(medio(otra) - desde);
        const double ancho = distance(desde, medio(otra));
        for (Abertura &quitada : aberturas) {
            if (documento.find(quitada.ahora)) continue;
            std::array<double, 2> donde{}; // along the new one
            bool enLinea = true;
            for (const int i : {0, 1}) {
                const Point va = medio(quitada.mochetas[i]) - desde;
                enLinea = enLinea && std::abs(cross(rumbo, va)) <= cerca;
                donde[i] = dot(rumbo, va);
            }
            const auto [primera, ultima] = std::ranges::minmax(donde);
            const double comun = std::min(ultima, ancho) - std::max(primera, 0.0);
            if (!enLinea || comun < std::min(ultima - primera, ancho) / 2) continue; // it is another one
            Entity vieja = *quitada.insercion;                                       // as if it began on the same side
            vieja.as<Insert>()->position = medio(quitada.mochetas[std::abs(donde[0]) < std::abs(donde[1]) ? 0 : 1]);
            cambios.push_back({EntityPtr(std::move(vieja)), nueva, espacio});
            for (const EntityPtr &mocheta : quitada.mochetas)
                cambios.push_back({mocheta, nullptr, espacio});
            quitada.ahora = nueva->id;
        }
    }
}
