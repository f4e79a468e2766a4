/*
 * Keeps rough boxes on three levels: things, groups of 64 and tops of 64 groups. What changes is
 * marked as unknown at its own level and above, and update() asks again only for that. It has to
 * run before the next search, because comparisons with an unknown box fail and the search would
 * pass over it.
 */
#include "document/areas.h"

#include <QtConcurrent>

namespace engine {
namespace {

constexpr float infinite = std::numeric_limits<float>::infinity();
// Turned inside out, so that joining it changes nothing and no finite region meets it.
constexpr Areas::Area nowhere{infinite, infinite, -infinite, -infinite},
    everywhere{-infinite, -infinite, infinite, infinite};

bool known(const Areas::Area &area) {
    return !std::isnan(area.left);
}
bool usable(const Box &box) {
    return !box.empty() && std::isfinite(box.min.x + box.min.y) && std::isfinite(box.max.x + box.max.y);
}

Areas::Area around(const Bounds &bounds, Point origin) {
    if (bounds.endless) return everywhere;
    if (!usable(bounds.box)) return nowhere;
    // Conversion to float may round inwards; one step outwards keeps the box from being too small.
    const auto down = [](double value) { return std::nextafter(float(value), -infinite); };
    const auto up = [](double value) { return std::nextafter(float(value), infinite); };
    return {down(bounds.box.min.x - origin.x), down(bounds.box.min.y - origin.y), up(bounds.box.max.x - origin.x),
            up(bounds.box.max.y - origin.y)};
}

void join(Areas::Area &all, const Areas::Area &one) {
    all = {std::min(all.left, one.left), std::min(all.bottom, one.bottom), std::max(all.right, one.right),
           std::max(all.top, one.top)};
}

} // namespace

void Areas::forget(std::size_t one) {
    if (one < areas.size()) areas[one] = {};
    reopen(one);
}

// Only the box is reset. The reach stays, because fill() learns it just from the things it asks
// for, and those still known would not report theirs again.
void Areas::reopen(std::size_t one) {
    whole = false;
    const std::size_t group = one / groupSize, top = group / groupSize;
    if (group < groups.size()) static_cast<Area &>(groups[group]) = {};
    if (top < tops.size()) static_cast<Area &>(tops[top]) = {};
}

std::vector<Areas::Area> Areas::cut(std::size_t first) {
    std::vector<Area> rest;
    // An Area has no place for a reach, so things from a group that has one are returned as
    // unknown and will be asked for again.
    for (std::size_t i = first; i < areas.size(); ++i)
        rest.push_back(i / groupSize < groups.size() && groups[i / groupSize].reach > 0 ? Area() : areas[i]);
    if (rest.empty()) return rest;
    areas.resize(first);
    groups.resize(std::min(groups.size(), first / groupSize));
    tops.resize(std::min(tops.size(), first / groupSize / groupSize));
    whole = false;
    return rest;
}

void Areas::update(std::size_t count, const std::function<Bounds(std::size_t)> &boundsOf) {
    if (whole && areas.size() == count) return;
    // The origin is chosen only while the list is empty, since stored boxes are relative to it.
    // Being near the things, it leaves floats more precision.
    if (areas.empty()) {
        Bounds first;
        for (std::size_t i = 0; i < count && !usable(first.box); ++i)
            first = boundsOf(i);
        origin = usable(first.box) ? Point{first.box.min.x, first.box.min.y} : Point();
    }
    reopen(areas.size()); // the last group has room for more
    areas.resize(count);
    groups.resize((count + groupSize - 1) / groupSize);
    tops.resize((groups.size() + groupSize - 1) / groupSize);
    std::vector<std::size_t> open;
    for (std::size_t top = 0; top < tops.size(); ++top)
        if (!known(tops[top])) open.push_back(top);
    const auto fillOne = [&](std::size_t top) { fill(top, boundsOf); };
    // Each top writes only to its own groups and things, so no lock is needed here, but boundsOf
    // must bear calls from several threads at once.
    if (open.size() > 1)
        QtConcurrent::blockingMap(open, fillOne);
    else
        std::for_each(open.begin(), open.end(), fillOne);
    whole = true;
}

// Works from the bottom up: a group is complete before it is joined to its top, and known groups
// are joined as they are.
void Areas::fill(std::size_t top, const std::function<Bounds(std::size_t)> &boundsOf) {
    static_cast<Area &>(tops[top]) = nowhere;
    for (std::size_t g = top * groupSize; g < std::min(groups.size(), (top + 1) * groupSize); ++g) {
        Group &group = groups[g];
        if (!known(group)) {
            static_cast<Area &>(group) = nowhere;
            for (std::size_t i = g * groupSize; i < std::min(areas.size(), (g + 1) * groupSize); ++i) {
                if (!known(areas[i])) {
                    const Bounds bounds = boundsOf(i);
                    areas[i] = around(bounds, origin);
                    group.reach = std::max(group.reach, float(bounds.reach));
                }
                join(group, areas[i]);
            }
        }
        join(tops[top], group);
        tops[top].reach = std::max(tops[top].reach, group.reach);
    }
}

} // namespace engine
