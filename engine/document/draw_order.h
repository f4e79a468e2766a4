// The entities of one space from the lowest to the topmost, by keys that leave room on both sides:
// moving one to the front or the back touches no other. Gaps and latecomers are mended when somebody looks.
#pragma once

#include "document/entity.h"

#include <atomic>
#include <map>

namespace engine {

class DrawOrder {
public:
    std::int32_t above() { return ++highest; } // a key above all that were ever given
    std::int32_t below() { return --lowest; }
    void place(std::int32_t key, EntityPtr entity); // none: takes out what has that key
    const std::vector<EntityPtr> &entities() const {
        if (holes > 0 || !late.empty()) mend();
        return sorted;
    }
    std::size_t aboutAsMany() const { return sorted.size() + late.size(); } // without mending
    std::uint64_t state() const { // a number that no other content had, in any document
        static std::atomic<std::uint64_t> last = 0;
        return known ? known : known = ++last;
    }

private:
    void mend() const;
    void closeGaps() const;

    mutable std::vector<EntityPtr> sorted; // with empty places until mended
    mutable std::vector<std::int32_t> keys;
    mutable std::size_t holes = 0;
    mutable std::map<std::int32_t, EntityPtr> late; // that belong between others
    mutable std::uint64_t known = 0;                // none since the last change
    std::int32_t highest = 0, lowest = 0;
};

} // namespace engine
