#include "document/draw_order.h"

namespace engine {

void DrawOrder::place(std::int32_t key, EntityPtr entity) {
    const auto found = keys.empty() || keys.back() < key ? keys.end() : std::lower_bound(keys.begin(), keys.end(), key);
    const auto at = std::size_t(found - keys.begin());
    if (found != keys.end() && *found == key) {
        if (!entity) whole = std::min(whole, at);
        sorted[at] = std::move(entity);
        lying.forget(at);
    } else if (!entity) {
        late.erase(key);
    } else if (found == keys.end()) {
        whole += whole == sorted.size();
        keys.push_back(key);
        sorted.push_back(std::move(entity));
    } else {
        late.insert_or_assign(key, std::move(entity));
    }
}

void DrawOrder::mend() const {
    if (!late.empty())
        whole = std::min(whole,
                         std::size_t(std::lower_bound(keys.begin(), keys.end(), late.begin()->first) - keys.begin()));
    const auto from = std::ptrdiff_t(whole);
    std::vector<EntityPtr> entities(std::make_move_iterator(sorted.begin() + from),
                                    std::make_move_iterator(sorted.end()));
    const std::vector<std::int32_t> places(keys.begin() + from, keys.end());
    const std::vector<Areas::Area> areas = lying.cut(whole);
    sorted.resize(whole);
    keys.resize(whole);
    const auto add = [&](std::int32_t key, EntityPtr &entity, const Areas::Area &area) {
        keys.push_back(key);
        sorted.push_back(std::move(entity));
        if (!areas.empty()) lying.add(area);
    };
    auto next = late.begin();
    const auto takeLate = [&](auto until) {
        for (; next != late.end() && until(next->first); ++next)
            add(next->first, next->second, {});
    };
    for (std::size_t i = 0; i < entities.size(); ++i) {
        takeLate([&](std::int32_t key) { return key < places[i]; });
        if (entities[i]) add(places[i], entities[i], i < areas.size() ? areas[i] : Areas::Area());
    }
    takeLate([](std::int32_t) { return true; });
    late.clear();
    whole = sorted.size();
}

} // namespace engine
