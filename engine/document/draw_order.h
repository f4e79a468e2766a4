// The entities of one space from the lowest to the topmost, by keys that leave room on both sides:
// moving one to the front or the back touches no other. Gaps and latecomers are mended when somebody looks. Copies of a
// drawing share the list until one that has changed looks at it.
#pragma once

#include "document/entity.h"

#include <QSharedDataPointer>
#include <atomic>
#include <map>

namespace engine {

class DrawOrder {
public:
    std::int32_t above() { return ++highest; } // a key above all that were ever given
    std::int32_t below() { return --lowest; }
    void place(std::int32_t key, EntityPtr entity); // none: takes out what has that key
    const std::vector<EntityPtr> &entities() const {
        if (sorted.constData()->holes > 0 || !late.empty()) mend();
        return sorted.constData()->entities;
    }
    std::size_t aboutAsMany() const { return sorted.constData()->entities.size() + late.size(); } // without mending
    std::uint64_t state() const { // a number that no other content had, in any document
        static std::atomic<std::uint64_t> last = 0;
        return known ? known : known = ++last;
    }

private:
    struct Sorted : QSharedData {
        std::vector<EntityPtr> entities; // with empty places until mended
        std::vector<std::int32_t> keys;
        std::size_t holes = 0;
    };
    bool settle(std::int32_t key, EntityPtr &entity) const; // false: it belongs between others
    void mend() const;
    mutable QSharedDataPointer<Sorted> sorted{new Sorted};
    mutable std::map<std::int32_t, EntityPtr> late; // belong between others, or came while these were shared
    mutable std::uint64_t known = 0;                // none since the last change
    std::int32_t highest = 0, lowest = 0;
};

} // namespace engine
