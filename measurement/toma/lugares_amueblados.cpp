// Rooms that were measured with their furniture have more or less of it now.
#include "ajustes.h"
#include "elementos_activos.h"
#include "geometry/curves.h"
#include "nota_lugar.h"

using namespace engine;

namespace medicion {

// Holds the place of each touched block before and after the step against the loops of the
// measured rooms, and gives the marks of rooms where the two differ. ComoSeMidio then decides the
// list: comoSeMidieron when it finds everything as measured, cambiados otherwise. Rooms in
// seguidos.enteros are passed over, for their loops already stand at the new place and the old
// positions would no longer fit them.
Revisados LugaresConOtrosObjetos(const Document &documento, const std::vector<StepObserver::Touched> &cambios,
                                 const Seguidos &seguidos) {
    Revisados revisados;
    if (!documento.properties().has(Nota::etiqueta)) return revisados;
    struct Bloque {
        BlockId cual{};
        std::optional<Point> donde{}; // none: it was not there, or is there no more
    };
    const auto bloque = [&](const EntityPtr &una) {
        if (!una || !una->as<Insert>() || una->properties().has(Nota::deMarca)) return Bloque();
        if (ClaseDe(documento, *una) != Clase::Bloques) return Bloque();
        return Bloque{una->as<Insert>()->block, documento.box(*una).centre() * ajustes.metrosPorUnidad()};
    };
    std::vector<std::array<Bloque, 2>> bloques;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (const std::array suyos{bloque(antes), bloque(ahora)};
            espacio == documento.model() && (suyos[0].donde || suyos[1].donde))
            bloques.push_back(suyos);
    if (bloques.empty()) return revisados;
    for (const Nota &escrita : NotasDe(documento)) {
        if (!escrita.es(Lugar::Recinto)) continue;
        if (std::ranges::count(seguidos.enteros, escrita.marca())) continue;
        // Exactly one loop must hold the centre: a block inside an inner loop is inside the outer
        // one too, counts two, and is not in the room.
        const auto cuenta = [&](const Bloque &uno) { // what the room has of it
            const auto dentro = [&](const Loop &l) { return curves::inside(Polyline{l.vertices, true}, *uno.donde); };
            return uno.donde && std::ranges::count_if(escrita.lazos, dentro) == 1 ? uno.cual : BlockId();
        };
        // Block ids are compared, so a table moved within the room changes nothing.
        if (std::ranges::any_of(bloques, [&](const auto &suyos) { return cuenta(suyos[0]) != cuenta(suyos[1]); }))
            (ComoSeMidio(documento, escrita).todo ? revisados.comoSeMidieron : revisados.cambiados)
                .push_back(escrita.marca());
    }
    return revisados;
}

} // namespace medicion
