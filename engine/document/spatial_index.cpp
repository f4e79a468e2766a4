/*
 * Keeps the bounds of entities in groups nested three levels deep, so that a search can pass over
 * whole groups at once. A build packs everything known into one layer, sorted by place in runs
 * that can be worked on side by side. Later changes go into a second layer in order of arrival,
 * with a map from id to slot, and are sorted from time to time. Coordinates are floats relative to
 * an origin that build chooses, so it is fixed before any area is computed.
 */
#include "document/spatial_index.h"

#include <QtConcurrent>

namespace engine {
namespace {

constexpr float infinite = std::numeric_limits<float>::infinity();

bool usable(const Box &box) {
    // A sum is finite only if both of its terms are, so one test covers two coordinates.
    return !box.empty() && std::isfinite(box.min.x + box.min.y) && std::isfinite(box.max.x + box.max.y);
}

} // namespace

void SpatialIndex::Area::add(const Area &other) {
    *this = {std::min(left, other.left), std::min(bottom, other.bottom), std::max(right, other.right),
             std::max(top, other.top), std::max(reach, other.reach)};
}

SpatialIndex::Area SpatialIndex::around(const Bounds &bounds) const {
    // Endless things meet every search. Unusable boxes get an area turned inside out, which
    // overlaps nothing and leaves a group unchanged when added to it.
    if (bounds.endless) return {-infinite, -infinite, infinite, infinite};
    if (!usable(bounds.box)) return {infinite, infinite, -infinite, -infinite};
    // Rounding to float may move an edge inwards; one step outwards makes sure that the area still
    // encloses the box. Taking off the origin first keeps the steps small: near 5,000,000
    // neighbouring floats are 0.5 apart.
    const auto down = [](double value) { return std::nextafter(float(value), -infinite); };
    const auto up = [](double value) { return std::nextafter(float(value), infinite); };
    return {down(bounds.box.min.x - origin.x), down(bounds.box.min.y - origin.y), up(bounds.box.max.x - origin.x),
            up(bounds.box.max.y - origin.y), float(bounds.reach)};
}

void SpatialIndex::set(Id id, const Bounds &bounds) {
    const Area area = around(bounds);
    // An entity set again reuses its slot, so the layer holds each id once.
    const auto [place, isNew] = changed.try_emplace(id, late.items.size());
    const std::size_t at = place->second;
    if (isNew) late.items.emplace_back();
    late.items[at] = {area.left, area.bottom, area.right, area.top, id};
    // Groups only grow here. One whose entity has moved away still covers the old place, which
    // costs a search time but loses nothing, until sorting computes it anew.
    const auto widen = [&](std::vector<Area> &groups, std::size_t group) {
        if (group == groups.size())
            groups.push_back(area);
        else
            groups[group].add(area);
    };
    widen(late.groups, at / groupSize);
    widen(late.tops, at / groupSize / groupSize);
    widen(late.regions, at / groupSize / groupSize / groupSize);
    if (isNew && late.items.size() % mostUnordered == 0) sortLate();
}

// Entities changed all over a drawing would make groups as large as the drawing, which no search could pass over.
void SpatialIndex::sortLate() {
    // Only the last run is sorted, the full ones before it stay. The minus one matters when the
    // count is just a multiple: with two full runs it gives the start of the second, not of an
    // empty third.
    const std::size_t from = (late.items.size() - 1) / runSize * runSize;
    std::vector<Area> areas;
    std::vector<Id> ids;
    for (std::size_t i = from; i < late.items.size(); ++i) {
        const Item &item = late.items[i];
        // Items don't hold their reach, so each takes the largest of its group: perhaps too much,
        // never too little.
        areas.push_back({item.left, item.bottom, item.right, item.top, late.groups[i / groupSize].reach});
        ids.push_back(item.id);
    }
    sortByPlace(late, from, areas, ids);
    joinGroups(late);
    // Sorting has moved the items; without new slots in the map the next set would overwrite a
    // different entity.
    for (std::size_t i = from; i < late.items.size(); ++i)
        changed[late.items[i].id] = i;
}

void SpatialIndex::build(std::span<const EntityPtr> entities, const std::function<Bounds(const Entity &)> &boundsOf) {
    *this = {};
    for (const EntityPtr &entity : entities)
        if (const Box box = boundsOf(*entity).box; usable(box)) {
            // The corner of the first usable box serves as origin, so that drawings far from zero
            // still get small coordinates.
            origin = {box.min.x, box.min.y};
            break;
        }
    const auto whole = std::make_shared<Layer>();
    // Sized beforehand so that each run writes to its own stretch and nothing is reallocated while
    // several threads work. For the same reason boundsOf must bear being called from several
    // threads.
    whole->items.resize(entities.size());
    whole->groups.resize((entities.size() + groupSize - 1) / groupSize);
    std::vector<std::size_t> runs;
    for (std::size_t from = 0; from < entities.size(); from += runSize)
        runs.push_back(from);
    const auto packRun = [&](std::size_t from) {
        std::vector<Area> areas;
        std::vector<Id> ids;
        for (std::size_t i = from; i < std::min(entities.size(), from + runSize); ++i) {
            areas.push_back(around(boundsOf(*entities[i])));
            ids.push_back(entities[i]->id);
        }
        sortByPlace(*whole, from, areas, ids);
    };
    if (runs.size() > 1)
        QtConcurrent::blockingMap(runs, packRun);
    else
        std::for_each(runs.begin(), runs.end(), packRun);
    joinGroups(*whole);
    packed = whole;
}

void SpatialIndex::joinGroups(Layer &layer) {
    const auto join = [](const std::vector<Area> &parts, std::vector<Area> &wholes) {
        wholes.clear();
        for (std::size_t i = 0; i < parts.size(); ++i)
            i % groupSize ? wholes.back().add(parts[i]) : wholes.push_back(parts[i]);
    };
    join(layer.groups, layer.tops);
    // Regions are joined from tops, so this has to follow the line above.
    join(layer.tops, layer.regions);
}

// In strips from left to right, as many as make groups about as high as wide. What reaches out of its box stands
// apart, so that the groups of others stay small.
void SpatialIndex::sortByPlace(Layer &layer, std::size_t from, std::span<const Area> areas, std::span<const Id> ids) {
    Area all{infinite, infinite, -infinite, -infinite};
    // An endless area would stretch the range to infinity and put everything in one place; those
    // turned inside out change nothing.
    for (const Area &area : areas)
        if (area.right < infinite) all.add(area);
    const auto part = [](float at, float low, float high, std::uint64_t parts) {
        const float share = (at - low) / (high - low);
        // Where all lie at one coordinate the share is 0 / 0, which fails both comparisons and
        // gives 0. The minimum catches a product rounded up to the number of parts.
        return share > 0 && share < 1 ? std::min(parts - 1, std::uint64_t(share * float(parts))) : 0;
    };
    // 64 full groups make 9 strips.
    const auto strips = std::uint64_t(std::sqrt(areas.size() / groupSize) + 1);
    std::vector<std::uint64_t> order; // the place, and behind it the number
    for (std::size_t i = 0; i < areas.size(); ++i) {
        const Area &a = areas[i];
        const std::uint64_t strip = part((a.bottom + a.top) / 2, all.bottom, all.top, strips);
        const std::uint64_t along = part((a.left + a.right) / 2, all.left, all.right, 1 << 24);
        // From the top: the strip, 24 bits for the place along it, 16 bits for the number. What
        // reaches out gets strip numbers beyond all others and so sorts last.
        order.push_back((((a.reach > 0) * strips + strip) << 24 | along) << 16 | i);
    }
    std::sort(order.begin(), order.end());
    for (std::size_t i = 0; i < areas.size(); ++i) {
        // Gives back the number from the low bits, which needs runSize to be a power of two of at
        // most 65536, and no more areas than one run.
        const std::size_t number = order[i] % runSize;
        const Area &a = areas[number];
        layer.items[from + i] = {a.left, a.bottom, a.right, a.top, ids[number]};
        Area &group = layer.groups[(from + i) / groupSize];
        // A new group starts by overwriting what stood there, which drops outdated areas. This
        // needs the run to begin at the edge of a group.
        if (i % groupSize)
            group.add(a);
        else
            group = a;
    }
}

// Finds the groups that reach farthest left, down, right and up, among the packed ones only.
// Infinite edges count as the least, so endless things don't win. Without any groups all four
// numbers are 0.
std::array<std::size_t, 4> SpatialIndex::outermost() const {
    const auto farthest = [&](auto far) {
        const auto finite = [&](const Area &a) { return far(a) < infinite ? far(a) : -infinite; };
        return std::size_t(std::ranges::max_element(packed->groups, {}, finite) - packed->groups.begin());
    };
    return {farthest([](const Area &a) { return -a.left; }), farthest([](const Area &a) { return -a.bottom; }),
            farthest([](const Area &a) { return a.right; }), farthest([](const Area &a) { return a.top; })};
}

} // namespace engine
