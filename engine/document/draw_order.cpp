#include "document/draw_order.h"

namespace engine {

void DrawOrder::place(std::int32_t key, EntityPtr entity) {
    known = 0;
    const auto shared = [&] { return sorted.constData()->ref.loadRelaxed() > 1; };
    if (shared() && late.size() > 1000 + sorted.constData()->entities.size() / 16) mend(); // has its own then
    if (shared() || late.contains(key) || !settle(key, entity)) late.insert_or_assign(key, std::move(entity));
}

bool DrawOrder::settle(std::int32_t key, EntityPtr &entity) const {
    Sorted &all = *sorted;
    const auto found =
        all.keys.empty() || all.keys.back() < key ? all.keys.end() : std::ranges::lower_bound(all.keys, key);
    if (found != all.keys.end() && *found != key) return !entity;
    if (found != all.keys.end()) {
        EntityPtr &place = all.entities[found - all.keys.begin()];
        all.holes += place && !entity;
        all.holes -= !place && entity;
        place = std::move(entity);
    } else if (entity) {
        all.keys.push_back(key);
        all.entities.push_back(std::move(entity));
    }
    return true;
}

void DrawOrder::mend() const {
    for (auto one = late.begin(); one != late.end();)
        one = settle(one->first, one->second) ? late.erase(one) : std::next(one);
    Sorted &all = *sorted;
    if (late.empty()) { // what remains moves up, in its place
        if (!all.holes) return;
        std::size_t count = 0;
        for (std::size_t i = 0; i < all.entities.size(); ++i) {
            if (!all.entities[i]) continue;
            if (count != i) {
                all.entities[count] = std::move(all.entities[i]);
                all.keys[count] = all.keys[i];
            }
            ++count;
        }
        all.entities.resize(count);
        all.keys.resize(count);
        all.holes = 0;
        return;
    }
    std::vector<EntityPtr> entities;
    std::vector<std::int32_t> places;
    entities.reserve(all.entities.size() - all.holes + late.size());
    places.reserve(entities.capacity());
    auto next = late.begin();
    const auto takeLate = [&](auto until) {
        for (; next != late.end() && until(next->first); ++next) {
            places.push_back(next->first);
            entities.push_back(std::move(next->second));
        }
    };
    for (std::size_t i = 0; i < all.entities.size(); ++i) {
        takeLate([&](std::int32_t key) { return key < all.keys[i]; });
        if (!all.entities[i]) continue;
        places.push_back(all.keys[i]);
        entities.push_back(std::move(all.entities[i]));
    }
    takeLate([](std::int32_t) { return true; });
    all.entities = std::move(entities);
    all.keys = std::move(places);
    all.holes = 0;
    late.clear();
}

} // namespace engine
