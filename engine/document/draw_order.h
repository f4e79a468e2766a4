// The entities of one space from the lowest to the topmost. Each has a key, which it keeps while it stays in its place.
// Keys leave room at both ends: bringing one entity to the front or the back touches no other.
#pragma once

#include "document/entity.h"

#include <atomic>
#include <map>

namespace engine {

class DrawOrder {
public:
    std::int32_t above() { return ++highest; } // a key above all that were ever given
    std::int32_t below() { return --lowest; }
    void place(std::int32_t key, EntityPtr entity); // none: removes the entity with that key
    const std::vector<EntityPtr> &entities() const {
        mend();
        return sorted;
    }
    const std::vector<std::int32_t> &keys() const { // of entities(), one for each
        mend();
        return sortedKeys;
    }
    std::size_t aboutAsMany() const { return sorted.size() + late.size(); } // without mending
    std::uint64_t state() const { // a number that no other content had, in any document
        static std::atomic<std::uint64_t> last = 0;
        return known ? known : known = ++last;
    }

private:
    void mend() const {
        if (!late.empty())
            insertLate();
        else if (holes > 0)
            closeGaps();
    }
    void insertLate() const;
    void closeGaps() const;

    // Removed entities leave a hole, and those that belong between others wait in `late`, until somebody looks.
    mutable std::vector<EntityPtr> sorted;
    mutable std::vector<std::int32_t> sortedKeys;
    mutable std::size_t holes = 0;
    mutable std::map<std::int32_t, EntityPtr> late;
    mutable std::uint64_t known = 0; // the state; 0 after a change, until somebody asks
    std::int32_t highest = 0, lowest = 0;
};

} // namespace engine
