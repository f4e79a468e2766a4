/*
 * Corrects the faces of walls after a stretch, so that a slanted wall cut in two by a partition
 * keeps its direction. It compares the lines as they were with those in the document, looks for
 * partitions moved at both ends, and slides the joint along the wall instead of by the full step.
 * All positions come from the old lines, so it must run after the ends were moved.
 */
#include "rectos.h"

#include "cara.h"
#include "caras_muro.h"
#include "geometria_plana.h"

#include <map>

using namespace engine;

namespace {

// `suelto` and `fijo` give old places, and mean something only when exactly one end was moved:
// with `movida` {false, true} the loose one is the end and the fixed one the start.
struct Estirada {
    Id id;
    Line antes;
    std::array<bool, 2> movida; // its ends

    bool entera() const { return movida[0] && movida[1]; }
    bool anclada() const { return movida[0] != movida[1]; }
    Point fin(int k) const { return k ? antes.end : antes.start; }
    Point suelto() const { return fin(movida[1]); }
    Point fijo() const { return fin(movida[0]); }
    Point rumbo() const { return Unidad(antes.end - antes.start); }
};

} // namespace

void DejaRectos(Document &documento, const std::vector<EntityPtr> &antes, Point paso) {
    std::map<Id, Estirada> caras;
    for (const EntityPtr &cara : antes)
        if (const EntityPtr ahora = documento.find(cara->id); ahora && ahora->as<Line>() && cara->as<Line>()) {
            const Line &linea = *cara->as<Line>(), &suya = *ahora->as<Line>();
            // Without a length there is no direction to reckon with below.
            if (Largo(linea) > cerca)
                caras[cara->id] = {cara->id, linea, {!(linea.start == suya.start), !(linea.end == suya.end)}};
        }
    const auto pon = [&](const Estirada &cara, int k, Point donde) {
        documento.change(cara.id, [&](Entity &e) { (k ? e.as<Line>()->end : e.as<Line>()->start) = donde; });
    };
    const auto desliza = [&](Id id, Point hasta) {
        if (const auto cara = caras.find(id); cara != caras.end() && cara->second.anclada())
            pon(cara->second, cara->second.movida[1], cara->second.suelto() + hasta);
    };
    for (const auto &[id, tabique] : caras)
        for (const int k : {0, 1}) {
            if (!tabique.entera()) continue;
            // The wall that it ends at goes on beyond it: one piece begins here, the other at its second face.
            const Point aqui = tabique.fin(k), rumbo = tabique.rumbo();
            for (const auto &[una, muro] : caras) {
                // Both directions have length one, so this is the sine of the angle between them;
                // under 0.1 they are nearly parallel and the division below would throw the joint
                // far away.
                const double cruce = cross(muro.rumbo(), rumbo);
                if (!muro.anclada() || !MismoPunto(muro.suelto(), aqui) || std::abs(cruce) < 0.1) continue;
                // The other piece must have its fixed end on the opposite side of the joint;
                // otherwise the wall merely ends here and may turn.
                const bool sigue = std::ranges::any_of(caras, [&](const auto &otra) {
                    return otra.second.anclada() && EnLinea(muro.antes, otra.second.antes) &&
                           dot(muro.fijo() - aqui, otra.second.fijo() - aqui) < 0;
                });
                if (!sigue) continue;
                // Where the moved partition meets the old line of the wall. Wall along (0.8, 0.6),
                // partition along (0, 1), step (4, 0): 4 / 0.8 = 5, so the joint goes by (4, 3).
                const Point hasta = muro.rumbo() * (cross(paso, rumbo) / cruce);
                pon(tabique, k, aqui + hasta);
                desliza(una, hasta);
                // The opposite face of the wall takes the same shift, or its thickness would
                // change.
                if (const EntityPtr pareja = EntidadEnlazada(documento, documento[una])) desliza(pareja->id, hasta);
            }
        }
}
