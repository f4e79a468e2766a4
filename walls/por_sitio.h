// Where things lie that are no entities, such as the pieces of walls: what is asked for all of a plan takes no longer
// for each of them when there are many.
#pragma once

#include "document/spatial_index.h"

class PorSitio {
public:
    void pon(const engine::Box &caja) { lugares.set({++cuantos}, {.box = caja}); } // of the next one
    std::vector<std::size_t> en(const engine::Box &caja) const {                   // those that meet it, in order
        std::vector<std::size_t> hallados;
        lugares.near(caja, 0, [&](engine::Id id, bool) { hallados.push_back(id.value - 1); });
        std::ranges::sort(hallados);
        return hallados;
    }

private:
    engine::SpatialIndex lugares;
    std::uint64_t cuantos = 0;
};
