// Roughly where many things lie, in their order. Neighbours mostly lie together, so that groups of them, and groups of
// groups, can be passed over.
#pragma once

#include "geometry/point.h"

#include <functional>
#include <vector>

namespace engine {

// Where one thing lies; without a box it is nowhere.
struct Bounds {
    Box box{};            // what has a fixed size on paper counts as a point
    double reach = 0;     // and sticks out by so many mm
    bool endless = false; // a construction line, which no box holds: it is near everything
};

class Areas {
public:
    // In single precision and never too small, about the origin. Not a number: to be asked for.
    struct Area {
        float left = NAN, bottom = NAN, right = NAN, top = NAN;
    };

    // There are `count` of them. Asks for what is not known, on all cores when that is much.
    void update(std::size_t count, const std::function<Bounds(std::size_t)> &boundsOf);
    void forget(std::size_t one);
    void clear() { *this = {}; }
    // To change the order: those from `first` on are taken away, and added again.
    std::vector<Area> cut(std::size_t first);
    void add(const Area &area) { areas.push_back(area); }

    // visit(which, inside) for all that may meet a region, in their order. `inside`: surely the whole of it.
    template <class Visit>
    void near(const Box &region, double unitsPerMm, Visit visit) const {
        const Box about(region.min - origin, region.max - origin);
        if (region.empty()) return;
        const auto meets = [&](const Area &a, double reach) {
            return about.min.x - reach <= a.right && a.left <= about.max.x + reach && about.min.y - reach <= a.top &&
                   a.bottom <= about.max.y + reach;
        };
        const auto take = [&](std::size_t i, double reach) {
            const Area &a = areas[i];
            visit(i, reach == 0 && about.min.x <= a.left && a.right <= about.max.x && about.min.y <= a.bottom &&
                         a.top <= about.max.y);
        };
        walk(unitsPerMm, meets, take);
    }
    // visit(which) for all that may stick out of a box, which may grow meanwhile.
    template <class Visit>
    void beyond(const Box &box, double unitsPerMm, Visit visit) const {
        const auto sticksOut = [&](const Area &a, double reach) {
            return a.left <= a.right &&
                   !(box.min.x - origin.x <= a.left - reach && a.right + reach <= box.max.x - origin.x &&
                     box.min.y - origin.y <= a.bottom - reach && a.top + reach <= box.max.y - origin.y);
        };
        walk(unitsPerMm, sticksOut, [&](std::size_t i, double) { visit(i); });
    }

private:
    struct Group : Area {
        float reach = 0; // mm, of the farthest
    };
    static constexpr std::size_t groupSize = 64;

    template <class Enter, class Take>
    void walk(double unitsPerMm, Enter enter, Take take) const {
        const auto each = [](const auto &list, std::size_t group, auto look) {
            for (std::size_t i = group * groupSize, end = std::min(list.size(), i + groupSize); i < end; ++i)
                look(i);
        };
        for (std::size_t top = 0; top < tops.size(); ++top) {
            if (!enter(tops[top], tops[top].reach * unitsPerMm)) continue;
            each(groups, top, [&](std::size_t group) {
                const double reach = groups[group].reach * unitsPerMm;
                if (!enter(groups[group], reach)) return;
                each(areas, group, [&](std::size_t i) {
                    if (enter(areas[i], reach)) take(i, reach);
                });
            });
        }
    }
    void reopen(std::size_t one); // the groups that it is in
    void fill(std::size_t top, const std::function<Bounds(std::size_t)> &boundsOf);

    std::vector<Area> areas;
    std::vector<Group> groups, tops;
    Point origin;       // of the first that is somewhere
    bool whole = false; // nothing is to be asked for
};

} // namespace engine
