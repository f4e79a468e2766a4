// The visible area of hatch loops. It is worked out on a grid of whole numbers, where nothing is lost to rounding
// however the loops overlap, touch or cross themselves; corners that come through are put back exactly where they were.
#include "geometry/segment.h"

#include <boost/polygon/polygon.hpp>
#include <unordered_map>

namespace engine::curves {

namespace {

using GridPoint = boost::polygon::point_data<int>;
using GridSet = boost::polygon::polygon_set_data<int>;

class Grid {
public:
    explicit Grid(const Box &extent)
        : origin(extent.centre()), step(std::max(extent.width(), extent.height()) / (1 << 26)) {} // finer ones overflow

    double width() const { return step; }
    GridPoint toGrid(Point p) {
        const GridPoint at(int(std::lround((p.x - origin.x) / step)), int(std::lround((p.y - origin.y) / step)));
        exact.emplace(key(at), p);
        return at;
    }
    Point fromGrid(const GridPoint &at) const {
        const auto known = exact.find(key(at));
        return known != exact.end() ? known->second : Point{origin.x + at.x() * step, origin.y + at.y() * step};
    }

private:
    static std::uint64_t key(const GridPoint &p) {
        return std::uint64_t(std::uint32_t(p.x())) << 32 | std::uint32_t(p.y());
    }

    Point origin;
    double step;
    std::unordered_map<std::uint64_t, Point> exact;
};

// The ring cut off at the sides of the box.
std::vector<Point> cropped(std::vector<Point> ring, const Box &box) {
    const auto crop = [&](auto inside) { // how far a point lies inside of one side
        std::vector<Point> kept;
        for (std::size_t i = 0; i < ring.size(); ++i) {
            const Point a = ring[i], b = ring[(i + 1) % ring.size()];
            const double at = inside(a), then = inside(b);
            if (at >= 0) kept.push_back(a);
            if ((at >= 0) != (then >= 0)) kept.push_back(a + (b - a) * (at / (at - then)));
        }
        ring = std::move(kept);
    };
    crop([&](Point p) { return p.x - box.min.x; });
    crop([&](Point p) { return box.max.x - p.x; });
    crop([&](Point p) { return p.y - box.min.y; });
    crop([&](Point p) { return box.max.y - p.y; });
    return ring;
}

double around(const std::vector<Point> &ring) {
    double sum = 0;
    for (std::size_t i = 0; i < ring.size(); ++i)
        sum += distance(ring[i], ring[(i + 1) % ring.size()]);
    return sum;
}

// Turns left at each corner, and goes round once: seen from its first corner the others follow one another.
bool convex(const std::vector<Point> &ring) {
    const std::size_t count = ring.size();
    for (std::size_t i = 0; i < count; ++i) {
        const Point &a = ring[i], &b = ring[(i + 1) % count], &c = ring[(i + 2) % count];
        if (!(cross(b - a, c - b) > 0) || (i > 0 && i + 1 < count && !(cross(a - ring[0], b - ring[0]) > 0)))
            return false;
    }
    return count > 2;
}

// Round each part, the inside to the left; where they touch in a point they stay apart. The library's own way round
// crashes on some that lie across each other almost in line.
std::vector<std::vector<GridPoint>> outlinesOf(const GridSet &set) {
    struct Side {
        GridPoint from, to;
        bool done = false;
        Point along() const { return {double(to.x()) - from.x(), double(to.y()) - from.y()}; }
    };
    std::vector<Side> sides;
    set.clean();
    for (const auto &[side, count] : set) { // upright ones are counted the other way
        const bool ahead = (count > 0) != (side.first.x() == side.second.x());
        sides.push_back(ahead ? Side{side.first, side.second} : Side{side.second, side.first});
    }
    std::ranges::sort(sides, {}, &Side::from);
    std::vector<std::vector<GridPoint>> outlines;
    for (Side &first : sides) {
        if (first.done) continue;
        std::vector<GridPoint> &ring = outlines.emplace_back();
        for (Side *side = &first, *next = nullptr; side; side = next == &first ? nullptr : next) {
            side->done = true;
            next = nullptr;
            double farthest = 0;
            for (Side &other : std::ranges::equal_range(sides, side->to, {}, &Side::from)) {
                const Point was = side->along(), then = other.along();
                const double left = std::atan2(cross(was, then), dot(was, then));
                if ((!other.done || &other == &first) && (!next || left > farthest)) next = &other, farthest = left;
            }
            if (farthest != 0) ring.push_back(side->to);
        }
    }
    return outlines;
}

} // namespace

Rings visible(std::span<const Loop> loops, double error) {
    std::vector<std::vector<Point>> outlines;
    Box extent;
    for (const Loop &loop : loops) {
        outlines.push_back(sample(Polyline{loop.vertices, true, loop.smooth}, error));
        if (!loop.cutOut)
            for (const Point &p : outlines.back())
                extent.add(p);
    }
    if (!(extent.width() > 0 && extent.height() > 0)) return {};
    if (loops.size() == 1 && !loops[0].cutOut) { // most are simple, and seen whole
        std::vector<Point> ring = outlines[0];
        if (ring.front() == ring.back()) ring.pop_back();
        if (area(Rings{ring}) < 0) std::reverse(ring.begin(), ring.end());
        if (convex(ring)) return {ring};
    }
    extent = extent.grown((extent.width() + extent.height()) / 100);

    Grid grid(extent);
    GridSet own, cut;
    for (std::size_t i = 0; i < loops.size(); ++i) {
        std::vector<GridPoint> ring;
        for (const Point &p : loops[i].cutOut ? cropped(outlines[i], extent) : outlines[i])
            ring.push_back(grid.toGrid(p));
        boost::polygon::polygon_data<int> polygon;
        polygon.set(ring.begin(), ring.end());
        // A loop that crosses itself runs round some of its parts the other way.
        for (const bool otherWay : {false, true}) {
            GridSet part;
            part.insert(polygon, otherWay);
            part.clean();
            (loops[i].cutOut ? cut : own).insert(part);
        }
    }
    using namespace boost::polygon::operators;
    GridSet left;
    if (!cut.empty()) left = own - cut;

    Rings rings;
    for (const auto &outline : outlinesOf(cut.empty() ? own : left)) {
        std::vector<Point> ring;
        for (const GridPoint &p : outline)
            ring.push_back(grid.fromGrid(p));
        if (std::abs(area(Rings{ring})) > 2 * grid.width() * around(ring)) // else a splinter, no wider than the grid
            rings.push_back(std::move(ring));
    }
    return rings;
}

double area(const Rings &rings) {
    double sum = 0;
    for (const auto &ring : rings)
        for (std::size_t i = 1; i + 1 < ring.size(); ++i)
            sum += cross(ring[i] - ring[0], ring[i + 1] - ring[0]) / 2;
    return sum;
}

} // namespace engine::curves
