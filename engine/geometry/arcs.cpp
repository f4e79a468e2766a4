// Circles and arcs through points, and the bulges that polylines store for them.
#include "geometry/segment.h"

namespace engine::curves {

std::optional<Circle> circleThrough(Point a, Point b, Point c) {
    const Point p = b - a, q = c - a;
    const double twice = 2 * cross(p, q), pp = dot(p, p), qq = dot(q, q);
    Box around(a, b);
    around.add(c);
    const double longest = std::sqrt(std::max({pp, qq, dot(c - b, c - b)}));
    if (!(std::abs(twice) > 2 * closeness(around) * longest)) // their triangle has no height
        return {};
    const Point centre{(q.y * pp - p.y * qq) / twice, (p.x * qq - q.x * pp) / twice};
    return Circle{{a.x + centre.x, a.y + centre.y, a.z}, length(centre)};
}

double bulge(Point start, Point middle, Point end) {
    const Point in = middle - start, out = end - middle;
    const double half = std::atan2(cross(in, out), dot(in, out)); // of the angle that the arc runs through
    return std::abs(half) > 1e-8 && std::abs(half) < pi - 1e-8 ? std::tan(half / 2) : 0;
}

std::optional<Arc> arcThrough(Point start, Point middle, Point end) {
    return circleThrough(start, middle, end) ? arcOf(start, end, bulge(start, middle, end)) : std::nullopt;
}

std::optional<Arc> arcOf(Point start, Point end, double bulge) {
    const Segment s = Segment::bulged(start, end, bulge);
    if (s.kind != Segment::Round || !s.sane() || !(s.radius() > 0)) return {};
    const double from = s.sweep < 0 ? angle(s.centre, end) : s.from;
    return Arc{s.centre, s.radius(), from, from + std::abs(s.sweep)};
}

} // namespace engine::curves
