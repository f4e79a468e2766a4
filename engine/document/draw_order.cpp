/*
 * Keeps entities sorted by key in two parallel arrays, with a map beside them for keys that come
 * out of order. A removal merely empties its slot and counts a hole, and an entity whose key falls
 * between others waits in the map, so neither shifts the arrays. Merging the map in also drops the
 * holes; closing the gaps alone leaves the map untouched.
 */
#include "document/draw_order.h"

namespace engine {

void DrawOrder::place(std::int32_t key, EntityPtr entity) {
    known = 0;
    const bool isHighest = sortedKeys.empty() || sortedKeys.back() < key;
    const auto found = isHighest ? sortedKeys.end() : std::ranges::lower_bound(sortedKeys, key);
    if (found != sortedKeys.end() && *found == key) {
        EntityPtr &there = sorted[static_cast<std::size_t>(found - sortedKeys.begin())];
        holes += there && !entity;
        holes -= !there && entity;
        there = std::move(entity);
    } else if (!entity) {
        late.erase(key);
    } else if (found == sortedKeys.end()) {
        sortedKeys.push_back(key);
        sorted.push_back(std::move(entity));
    } else {
        // With keys 1 and 3 in the arrays, 5 would be appended, but 2 waits here.
        late.insert_or_assign(key, std::move(entity));
    }
}

void DrawOrder::insertLate() const {
    std::vector<EntityPtr> entities;
    std::vector<std::int32_t> places;
    entities.reserve(sorted.size() - holes + late.size());
    places.reserve(entities.capacity());
    auto next = late.begin();
    const auto addLate = [&](auto until) {
        for (; next != late.end() && until(next->first); ++next) {
            places.push_back(next->first);
            entities.push_back(std::move(next->second));
        }
    };
    for (std::size_t i = 0; i < sorted.size(); ++i) {
        addLate([&](std::int32_t key) { return key < sortedKeys[i]; });
        if (!sorted[i]) continue;
        places.push_back(sortedKeys[i]);
        entities.push_back(std::move(sorted[i]));
    }
    addLate([](std::int32_t) { return true; });
    sorted = std::move(entities);
    sortedKeys = std::move(places);
    holes = 0;
    late.clear();
}

void DrawOrder::closeGaps() const {
    std::size_t count = 0;
    // Keys move up first, while the empty slots still show which ones to drop.
    for (std::size_t i = 0; i < sorted.size(); ++i)
        if (sorted[i]) sortedKeys[count++] = sortedKeys[i];
    sortedKeys.resize(count);
    std::erase(sorted, nullptr);
    holes = 0;
}

} // namespace engine
