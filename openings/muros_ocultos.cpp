#include "muros_ocultos.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "ocultos.h"

#include <set>

using namespace engine;

void SiguenMurosOcultos(Document &documento, const SitiosEnMuros &sitios) {
    if (sitios.donde().empty()) return;
    const std::vector<EntityPtr> ocultas = CarasOcultas(documento);
    const auto suelto = [&](const Entity &cara, Point fin) {
        return std::ranges::none_of(ocultas, [&](const EntityPtr &otra) {
            return otra->id != cara.id && curves::nearest(otra->shape, fin)->distance < cerca;
        });
    };
    std::set<Id> idas;
    for (const auto &[antes, ahora, espacio] : StepObserver::soFar(documento))
        if (antes && ahora) idas.insert(ahora->id);
    Undo paso(documento);
    for (const EntityPtr &cara : ocultas) {
        const Line *antes = cara->as<Line>();
        if (!antes || idas.contains(cara->id) || documento.layers()[cara->layer].locked ||
            curves::length(*antes) < cerca)
            continue;
        const Point rumbo = antes->end - antes->start;
        const auto alli = [&](Point fin) { return suelto(*cara, fin) ? sitios.de(fin, rumbo) : fin; };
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
