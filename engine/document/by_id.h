// The entities of a drawing by their ids. These mostly follow one another, so a row of them shares one place in the
// hash table.
#pragma once

#include "document/tables.h"

#include <array>
#include <boost/unordered/unordered_flat_map.hpp>
#include <deque>

namespace engine {

struct StoredEntity {
    EntityPtr entity; // none: nothing has that id
    SpaceId space;
    std::int32_t order = 0; // the key in its space's draw order
};

class ById {
public:
    const StoredEntity *find(Id id) const { // null when there is none; good until the next change
        const auto row = rowAt.find(id.value / length);
        if (row == rowAt.end()) return nullptr;
        const StoredEntity &stored = rows[row->second][id.value % length];
        return stored.entity ? &stored : nullptr;
    }
    void set(Id id, StoredEntity stored) { // an empty one removes the entity
        const auto [row, isNew] = rowAt.try_emplace(id.value / length, std::uint32_t(rows.size()));
        if (isNew) rows.emplace_back();
        rows[row->second][id.value % length] = std::move(stored);
    }
    template <class Visit>
    void each(Visit visit) const { // visit(const Entity &)
        for (const Row &row : rows)
            for (const StoredEntity &stored : row)
                if (stored.entity) visit(*stored.entity);
    }

private:
    static constexpr std::uint64_t length = 64;
    using Row = std::array<StoredEntity, length>;
    boost::unordered_flat_map<std::uint64_t, std::uint32_t> rowAt;
    std::deque<Row> rows; // a vector that moves as it grows would leave holes in the memory
};

} // namespace engine
