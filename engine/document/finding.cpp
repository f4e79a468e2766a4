// Finds the entities at a point or in a window.
#include "document/inside.h"
#include "document/prefetch.h"
#include "geometry/curves.h"

#include <QtConcurrent>
#include <cmath>
#include <limits>
#include <numeric>
#include <tuple>

namespace engine {
namespace {

// An empty list sets no condition.
template <class List, class Value>
bool allows(const List &list, const Value &value) {
    return list.empty() || std::find(list.begin(), list.end(), value) != list.end();
}

// Compares beginnings, regardless of case: "door" also takes a block called "Door-90". An unknown
// block has no name to match.
bool named(const Block *block, const std::vector<QString> &names) {
    return block && std::ranges::any_of(
                        names, [&](const QString &name) { return block->name.startsWith(name, Qt::CaseInsensitive); });
}

class Sieve {
public:
    // The filter is only referred to and must outlive the sieve; its exceptions are copied into a
    // set for quick lookup.
    Sieve(const Document &of, const Filter &by)
        : document(of), filter(by), except(by.except.begin(), by.except.end()) {}

    // Remembers the last layer in mutable fields although it is const, so one sieve must not be
    // shared between threads.
    bool passes(const Entity &e) const {
        if (e.layer != layer) { // neighbours share theirs
            layer = e.layer;
            const Layer *its = document.layers().find(layer);
            // Frozen or off, and locked, are waived separately by the filter. A layer that is not
            // found counts as neither.
            onLayer = allows(filter.layers, layer) &&
                      !(its && (((its->frozen || its->off) && !filter.unseen) || (its->locked && !filter.locked)));
        }
        if (!onLayer || !allows(filter.kinds, e.kind())) return false;
        // Tags and blocks are alternatives: with both given, an entity needs to match just one.
        // Properties and names are read last, after the quicker tests.
        const bool any = filter.tags.empty() && filter.blocks.empty();
        return !except.contains(e.id) && !document.hidden(e.id) && (any || tagged(e) || ofBlock(e));
    }

private:
    bool tagged(const Entity &e) const {
        return std::any_of(filter.tags.begin(), filter.tags.end(),
                           [&](const QString &tag) { return e.properties().has(tag); });
    }
    bool ofBlock(const Entity &e) const {
        const Insert *insert = filter.blocks.empty() ? nullptr : e.as<Insert>();
        return insert && named(document.blocks().find(insert->block), filter.blocks);
    }

    const Document &document;
    const Filter &filter;
    std::unordered_set<Id> except;
    mutable LayerId layer{~0u}; // the last one asked for, and the answer
    mutable bool onLayer = false;
};

// An own area that no cut-out takes away.
bool covers(const Shape &shape, Point point) {
    const Hatch *hatch = std::get_if<Hatch>(&shape);
    if (!hatch) return curves::inside(shape, point);
    bool covered = false;
    // Goes on after an own area was found, since a cut-out may come later in the list; further own
    // areas need no test then.
    for (const Loop &loop : hatch->loops)
        if ((loop.cutOut || !covered) && curves::inside(Polyline{loop.vertices, true, loop.smooth}, point)) {
            if (loop.cutOut) return false;
            covered = true;
        }
    return covered;
}

// The order of the values is the order in which hits sorts.
enum class Hit { Edge, Area, Speck, None }; // a speck: a line without length, found last
struct Reached {
    Hit hit = Hit::None;
    double away = 0; // from the ink
};

// The nearest edge wins over any area, whichever is visited first.
Reached hitOf(Finder &finder, const Entity &entity, Point point, double aperture, double unitsPerMm) {
    Reached best;
    const auto edge = [&](double away) {
        // Replaces an area found before, but keeps the nearer of two edges. Nothing is nearer than
        // 0, so the visits end there.
        best = {Hit::Edge, best.hit == Hit::Edge ? std::min(best.away, away) : away};
        return best.away == 0;
    };
    finder.figures(entity, {.region = Box(point, point).grown(aperture), .unitsPerMm = unitsPerMm},
                   [&](const Figure &f) {
                       if (f.outline) {
                           // Anywhere within a text counts as on its ink, so it is not ranked
                           // behind edges as an area would be.
                           if (f.box && covers(f.shape, point)) return edge(0);
                           const auto nearest = curves::nearest(f.shape, point);
                           // Measured from the ink, not the middle line: with aperture 2 and half
                           // width 3, a distance of 4 is a hit that is 1 away.
                           if (nearest && nearest->distance <= aperture + f.halfWidth)
                               return edge(std::max(0.0, nearest->distance - f.halfWidth));
                       }
                       // An area does not end the visits, as an edge may still follow.
                       if (best.hit == Hit::None && f.filled && covers(f.shape, point)) best.hit = Hit::Area;
                       return false;
                   });
    const Line *line = entity.as<Line>();
    // Only lines themselves become specks; a point mark, whose first figure is also a line without
    // length, stays an edge.
    if (best.hit == Hit::Edge && line && line->start == line->end) best.hit = Hit::Speck;
    return best;
}

bool crosses(Finder &finder, const Entity &entity, const Box &window, double unitsPerMm) {
    return finder.figures(entity, {.region = window, .unitsPerMm = unitsPerMm}, [&](const Figure &f) {
        // The area of a hatch is passed over; its loops come as figures of their own.
        if (!curves::isCurve(f.shape)) return false;
        // Growing the window by half the width has the effect of widening the line.
        const Box reached = window.grown(f.halfWidth);
        const Rectangle edge{reached.min, reached.width(), reached.height()};
        // A curve that touches the window starts in it or meets its border. A text may also
        // surround the window without doing either, so one corner is tested.
        return reached.contains(curves::start(f.shape)) || !curves::intersections(f.shape, edge).empty() ||
               (f.box && covers(f.shape, window.min));
    });
}

template <class Takes>
std::vector<Id> inDrawOrder(const std::vector<Finder::Near> &near, Takes takes) {
    std::vector<std::pair<std::int32_t, Id>> found;
    for (const Finder::Near &one : near)
        if (takes(one)) found.emplace_back(one.order, one.entity->id);
    // Sorts by order, then by id where orders are equal.
    std::sort(found.begin(), found.end());
    std::vector<Id> ids;
    for (const auto &[order, id] : found)
        ids.push_back(id);
    return ids;
}

std::vector<Id> hits(Finder &finder, SpaceId in, const Sieve &sieve, Point point, double aperture, double unitsPerMm) {
    struct Found {
        Hit hit;
        double away; // in steps too small to aim at, so that the topmost of what lies on one place is first
        std::int32_t order;
        Id id;
    };
    // With aperture 8 a step is 0.5, so distances of 1 and 1.1 both round to 2 steps and the order
    // decides. The lower limit is for an aperture of 0, where 0 / 0 would give a value that cannot
    // be sorted.
    const double step = std::max(aperture / 16, std::numeric_limits<double>::min());
    std::vector<Found> found;
    for (const Finder::Near &one : finder.near(in, Box(point, point).grown(aperture), unitsPerMm)) {
        if (!sieve.passes(*one.entity)) continue;
        const Reached reached = hitOf(finder, *one.entity, point, aperture, unitsPerMm);
        if (reached.hit != Hit::None)
            found.push_back({reached.hit, std::round(reached.away / step), one.order, one.entity->id});
    }
    // The order is negated so that what is drawn last comes first.
    std::ranges::sort(found, {}, [](const Found &one) { return std::tuple(one.hit, one.away, -one.order); });
    std::vector<Id> ids;
    for (const Found &one : found)
        ids.push_back(one.id);
    return ids;
}

} // namespace

std::vector<Id> Document::at(Point point, double aperture, const Filter &filter, double unitsPerMm, SpaceId in) const {
    return hits(inside->finder, in ? in : space(), {*this, filter}, point, aperture, unitsPerMm);
}

std::vector<Id> Document::in(const Box &box, Reach reach, const Filter &filter, double unitsPerMm, SpaceId in) const {
    if (!in) in = space();
    Finder &finder = inside->finder;
    const Sieve sieve(*this, filter);
    // The cheapest tests come first: what the index knows to be inside needs no box, and figures
    // are only looked at for crossing windows.
    return inDrawOrder(finder.near(in, box, unitsPerMm), [&](const Finder::Near &one) {
        return sieve.passes(*one.entity) &&
               (one.inside || box.contains(finder.box(*one.entity, unitsPerMm)) ||
                (reach == Reach::Crossing && crosses(finder, *one.entity, box, unitsPerMm)));
    });
}

std::vector<Id> Document::all(const Filter &filter, SpaceId in) const {
    const auto &inserted = inside->spaceOrCurrent(in).inserted;
    const auto wanted = [&](const auto &one) { return named(blocks().find(one.first), filter.blocks); };
    // The space counts which blocks it inserts, so a search for others ends without a walk. Not
    // with tags, which any entity may match.
    if (!filter.blocks.empty() && filter.tags.empty() && std::ranges::none_of(inserted, wanted)) return {};
    constexpr std::size_t lot = 1 << 14; // more are sought by all cores
    const std::vector<EntityPtr> &all = entities(in);
    // 20000 entities make two lots, 0 to 16383 and 16384 to 19999. An exact multiple of the lot
    // leaves the last one empty.
    std::vector<std::vector<Id>> found(all.size() / lot + 1);
    const auto seek = [&](std::vector<Id> &mine) {
        // One for each lot, as a sieve remembers its last layer.
        const Sieve sieve(*this, filter);
        // The lot's number is the place of its list within found, which must therefore not be
        // resized while lots are sought.
        const std::size_t from = std::size_t(&mine - found.data()) * lot;
        for (std::size_t i = from; i < std::min(all.size(), from + lot); ++i) {
            prefetchNext(all, i);
            if (sieve.passes(*all[i])) mine.push_back(all[i]->id);
        }
    };
    if (found.size() == 1) {
        seek(found.front());
        return std::move(found.front());
    }
    // Waits for all lots. Each writes to its own list, so no lock is needed.
    QtConcurrent::blockingMap(found, seek);
    std::vector<Id> ids;
    ids.reserve(std::accumulate(found.begin(), found.end(), std::size_t{0},
                                [](std::size_t sum, const std::vector<Id> &some) { return sum + some.size(); }));
    // Joined in the order of the lots, which gives the same order as a single walk.
    for (const std::vector<Id> &some : found)
        ids.insert(ids.end(), some.begin(), some.end());
    return ids;
}

Box Document::box(const Entity &entity, double unitsPerMm) const {
    return inside->finder.box(entity, unitsPerMm);
}

Bounds Document::bounds(const Entity &entity) const {
    return inside->finder.bounds(entity);
}

// An unset space means the document's own choice, space(); the finder itself expects a definite
// one.
Box Document::extents(SpaceId space, double unitsPerMm, double rotation) const {
    return inside->finder.extents(space ? space : this->space(), unitsPerMm, rotation);
}

} // namespace engine
