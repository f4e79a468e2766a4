// The entities of a drawing by their ids. These mostly follow one another, so a row of them shares one place in the
// hash table.
#pragma once

#include "document/tables.h"

#include <array>
#include <boost/unordered/unordered_flat_map.hpp>
#include <deque>

namespace engine {

struct Placed {
    EntityPtr entity; // none: nothing has that id
    SpaceId space;
    std::int32_t order = 0; // the key in its space's draw order
};

class ById {
public:
    const Placed *find(Id id) const { // null when there is none; good until the next change
        const auto row = rows.find(id.value / length);
        if (row == rows.end()) return nullptr;
        const Placed &placed = places[row->second][id.value % length];
        return placed.entity ? &placed : nullptr;
    }
    void set(Id id, Placed placed) { // an empty one removes the entity
        const auto [row, isNew] = rows.try_emplace(id.value / length, std::uint32_t(places.size()));
        if (isNew) places.emplace_back();
        places[row->second][id.value % length] = std::move(placed);
    }
    template <class Visit>
    void each(Visit visit) const { // visit(const Entity &)
        for (const Row &row : places)
            for (const Placed &placed : row)
                if (placed.entity) visit(*placed.entity);
    }

private:
    static constexpr std::uint64_t length = 64;
    using Row = std::array<Placed, length>;
    boost::unordered_flat_map<std::uint64_t, std::uint32_t> rows;
    std::deque<Row> places; // a vector that moves as it grows would leave holes in the memory
};

} // namespace engine
