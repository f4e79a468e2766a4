// Where the entities of a space lie, found by place. All are packed at once; what changes then is kept beside that.
#pragma once

#include "document/entity.h"

#include <algorithm>
#include <array>
#include <boost/unordered/unordered_flat_map.hpp>
#include <cmath>
#include <functional>
#include <span>

namespace engine {

// Where one entity lies; without a box it is nowhere.
struct Bounds {
    Box box{};            // what has a fixed size on paper counts as a point
    double reach = 0;     // and sticks out by so many mm
    bool endless = false; // a construction line, which no box holds: it is near everything
};

class SpatialIndex {
public:
    // boundsOf is asked for all of them, by all cores when they are many.
    void build(std::span<const EntityPtr> entities, const std::function<Bounds(const Entity &)> &boundsOf);
    void set(Id id, const Bounds &bounds); // instead of what was known of it

    // visit(id, inside) for all that may meet a region, in any order. `inside`: surely the whole of it.
    template <class Visit>
    void near(const Box &region, double unitsPerMm, Visit visit) const {
        if (region.empty()) return;
        const Box r(region.min - origin, region.max - origin);
        const auto meets = [&](const Area &a) {
            const double reach = a.reach * unitsPerMm;
            return r.min.x - reach <= a.right && a.left <= r.max.x + reach && r.min.y - reach <= a.top &&
                   a.bottom <= r.max.y + reach;
        };
        walk(meets, [&](Id id, const Area &a) {
            visit(id,
                  a.reach == 0 && r.min.x <= a.left && a.right <= r.max.x && r.min.y <= a.bottom && a.top <= r.max.y);
        });
    }
    // visit(id) for all that may stick out of a box, which may grow meanwhile.
    template <class Visit>
    void beyond(const Box &box, double unitsPerMm, Visit visit) const {
        const auto sticksOut = [&](const Area &a) {
            const double reach = a.reach * unitsPerMm;
            return a.left <= a.right &&
                   !(box.min.x - origin.x <= a.left - reach && a.right + reach <= box.max.x - origin.x &&
                     box.min.y - origin.y <= a.bottom - reach && a.top + reach <= box.max.y - origin.y);
        };
        for (const std::size_t group : outermost()) // most others lie inside then
            for (const Item &item : members(packed->items, group))
                if (!changed.contains(item.id)) visit(item.id);
        walk(sticksOut, [&](Id id, const Area &) { visit(id); });
    }

private:
    struct Area { // in single precision and never too small, about the origin
        float left, bottom, right, top;
        float reach = 0; // mm
        void add(const Area &other);
    };
    struct Item {
        float left, bottom, right, top; // its reach is that of its group
        Id id;
    };
    // Neighbours mostly lie together, so that groups of them, groups of groups and so on can be passed over.
    struct Layer {
        std::vector<Item> items;
        std::vector<Area> groups, tops, regions;
    };
    static constexpr std::size_t groupSize = 64, runSize = 1 << 16, mostUnordered = 1 << 12;

    Area around(const Bounds &bounds) const;
    static void sortByPlace(Layer &layer, std::size_t from, std::span<const Area> areas, std::span<const Id> ids);
    static void joinGroups(Layer &layer); // into larger ones
    void sortLate();
    std::array<std::size_t, 4> outermost() const; // the groups that lie farthest to each side

    template <class T>
    static std::span<const T> members(const std::vector<T> &list, std::size_t group) {
        const std::size_t from = std::min(list.size(), group * groupSize);
        return std::span(list).subspan(from, std::min(groupSize, list.size() - from));
    }
    template <class Enter, class Take>
    static void walk(const Layer &layer, Enter enter, Take take) {
        for (const Area &region : layer.regions) {
            if (!enter(region)) continue;
            for (const Area &top : members(layer.tops, std::size_t(&region - layer.regions.data()))) {
                if (!enter(top)) continue;
                for (const Area &group : members(layer.groups, std::size_t(&top - layer.tops.data()))) {
                    if (!enter(group)) continue;
                    for (const Item &item : members(layer.items, std::size_t(&group - layer.groups.data())))
                        if (const Area area{item.left, item.bottom, item.right, item.top, group.reach}; enter(area))
                            take(item.id, area);
                }
            }
        }
    }
    template <class Enter, class Take>
    void walk(Enter enter, Take take) const {
        walk(*packed, enter, [&](Id id, const Area &area) {
            if (changed.empty() || !changed.contains(id)) take(id, area);
        });
        walk(late, enter, take);
    }

    std::shared_ptr<const Layer> packed = std::make_shared<Layer>(); // in runs; each is ordered by place
    Layer late;                                                      // what changed since, the last ones in that order
    boost::unordered_flat_map<Id, std::size_t, std::hash<Id>> changed; // the places in `late`
    Point origin;                                                      // near the first one
};

} // namespace engine
