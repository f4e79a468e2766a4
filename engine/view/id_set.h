// Which entities are selected, when that may be a whole town. Ids mostly follow one another: 64 share one place.
#pragma once

#include "document/entity.h"

#include <boost/unordered/unordered_flat_map.hpp>
#include <vector>

namespace engine {

class IdSet {
public:
    IdSet() = default;
    explicit IdSet(const std::vector<Id> &ids) {
        for (const Id id : ids)
            insert(id);
    }
    bool insert(Id id) { // false when it was there
        std::uint64_t &row = rows[id.value / 64];
        const std::uint64_t before = row;
        row |= bit(id);
        return row != before;
    }
    bool contains(Id id) const {
        const auto row = rows.find(id.value / 64);
        return row != rows.end() && row->second & bit(id);
    }
    bool empty() const { return rows.empty(); }

private:
    static std::uint64_t bit(Id id) { return std::uint64_t{1} << id.value % 64; }
    boost::unordered_flat_map<std::uint64_t, std::uint64_t> rows;
};

} // namespace engine
