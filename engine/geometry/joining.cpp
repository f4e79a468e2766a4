// Polylines made of other curves.
#include "geometry/segment.h"

namespace engine::curves {

// Works on a copy so that the polyline's other fields survive, then refills the vertices. Doubled
// vertices are found by exact comparison of x and y; z is not looked at.
Polyline tidy(const Polyline &polyline) {
    Polyline result = polyline;
    auto &vertices = result.vertices;
    const auto same = [](const Vertex &a, const Vertex &b) { return a.at.x == b.at.x && a.at.y == b.at.y; };
    vertices.clear();
    for (const Vertex &v : polyline.vertices) {
        // The bulge goes in as both coordinates of a second point, so that one sane() call judges
        // position and bulge together.
        if (!Segment::line(v.at, {v.bulge, v.bulge}).sane()) continue;
        if (!vertices.empty() && same(vertices.back(), v))
            vertices.back() = v; // what leaves a doubled vertex leaves its second one
        else
            vertices.push_back(v);
    }
    // A closed polyline returns to its first vertex by itself. One pop is enough, since equal
    // neighbours were merged above.
    if (result.closed && vertices.size() > 1 && same(vertices.front(), vertices.back())) vertices.pop_back();
    return result;
}

// Each segment that is not free gives the vertex it starts from, a round one with bulge tan(sweep
// / 4). A full circle becomes two half turns, each with tan(π / 4) = 1. A free segment that is not
// cubic gets a part per π / 32, so 64 for a sweep of 2π.
Polyline polylineOf(std::span<const Segment> segments, bool closed) {
    Polyline line;
    line.closed = closed;
    for (const Segment &s : segments) {
        // A bulge cannot tell of a whole turn, and grows without bounds towards it.
        const int parts = s.free() ? int(std::ceil(s.kind == Segment::Cubic ? 8 : std::abs(s.sweep) / (pi / 32)))
                          : s.kind == Segment::Round && std::abs(s.sweep) > 1.5 * pi ? 2
                                                                                     : 1;
        if (s.free()) {
            addShortArcs(line.vertices, parts, [&](double t) { return s.at(t); });
            continue;
        }
        for (int i = 0; i < parts; ++i)
            line.vertices.push_back(
                {s.at(double(i) / parts), s.kind == Segment::Round ? std::tan(s.sweep / parts / 4) : 0});
    }
    // A vertex stands for the start of a segment, so an open line needs one more for its end.
    if (!closed && !segments.empty()) line.vertices.push_back({segments.back().b});
    return line;
}

// Gives nothing when there are no curves, when one has no segments, or when a piece is left that
// reaches neither end of the path.
std::optional<Polyline> join(std::span<const Shape> curves) {
    constexpr double within = 0.001;
    struct Part {
        std::vector<Segment> segments;
        Point start, end;
    };
    std::vector<Part> parts;
    for (const Shape &curve : curves) {
        std::vector<Segment> all = segments(curve);
        if (all.empty()) return {};
        const Point start = all.front().a, end = all.back().b;
        parts.push_back({std::move(all), start, end});
    }
    if (parts.empty()) return {};

    // From the first one on at its end, then at its start; each time the nearest that is left.
    std::vector<Segment> path = std::move(parts.front().segments);
    parts.erase(parts.begin());
    const auto flip = [](std::vector<Segment> &segments) {
        std::reverse(segments.begin(), segments.end());
        for (Segment &s : segments)
            s = s.reversed();
    };
    // The loop can add at the path's end alone. For the second pass the path is turned round, and
    // afterwards turned back, so the result keeps the direction of the first curve.
    for (const bool atStart : {false, true}) {
        if (atStart) flip(path);
        while (!parts.empty()) {
            const Point end = path.back().b;
            const auto away = [&](const Part &p) { return std::min(distance(end, p.start), distance(end, p.end)); };
            const auto next = std::min_element(parts.begin(), parts.end(),
                                               [&](const Part &l, const Part &r) { return away(l) < away(r); });
            // Written as a negation so that a distance that is not a number stops the search too.
            if (!(away(*next) <= within)) break;
            if (distance(end, next->end) < distance(end, next->start)) flip(next->segments);
            // Closes the gap, at most 0.001, by moving the piece's first point; the path built so
            // far stays as it is.
            next->segments.front().a = end;
            path.insert(path.end(), next->segments.begin(), next->segments.end());
            parts.erase(next);
        }
        if (atStart) flip(path);
    }
    if (!parts.empty()) return {};
    // A single segment whose ends lie this close may just be short, so alone it counts as closed
    // by its ring flag only.
    const bool closed = path.front().ring || (path.size() > 1 && distance(path.front().a, path.back().b) <= within);
    return polylineOf(path, closed);
}

} // namespace engine::curves
