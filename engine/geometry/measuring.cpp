// What can be asked of one curve: length, area, box, points and directions along it, the nearest point, its pieces.
#include "geometry/segment.h"

namespace engine::curves {

namespace {

struct Place {
    Segment segment;
    double t = 0;
};
// The place at that length along the curve; at a corner that where the next segment starts.
std::optional<Place> placeAt(const Shape &curve, double along) {
    std::optional<Place> place;
    bool found = false;
    eachSegment(curve, [&](const Segment &s) {
        // eachSegment goes on to the last segment, so the ones after the hit are skipped here.
        if (found) return;
        const double length = s.length();
        found = along < length;
        // Also set for segments that are passed by, so a length beyond the curve gives the end of
        // its last segment.
        place = {s, found ? s.whereLength(along) : 1};
        along -= length;
    });
    return place;
}

bool samePlace(Point a, Point b) {
    return a.x == b.x && a.y == b.y;
}

} // namespace

bool isCurve(const Shape &shape) {
    return std::holds_alternative<Line>(shape) || std::holds_alternative<Arc>(shape) ||
           std::holds_alternative<Circle>(shape) || std::holds_alternative<Ellipse>(shape) ||
           std::holds_alternative<Polyline>(shape) || std::holds_alternative<Rectangle>(shape);
}

// A polyline without the closed flag counts as closed when it has at least three vertices and
// returns exactly to its first x and y.
bool isClosed(const Shape &shape) {
    if (const auto *polyline = std::get_if<Polyline>(&shape))
        return polyline->closed || (polyline->vertices.size() > 2 &&
                                    samePlace(polyline->vertices.front().at, polyline->vertices.back().at));
    if (const auto *arc = std::get_if<Arc>(&shape)) return sweepOf(arc->start, arc->end) >= 2 * pi;
    if (const auto *ellipse = std::get_if<Ellipse>(&shape)) return sweepOf(ellipse->start, ellipse->end) >= 2 * pi;
    return std::holds_alternative<Circle>(shape) || std::holds_alternative<Rectangle>(shape);
}

double length(const Shape &curve) {
    double sum = 0;
    eachSegment(curve, [&](const Segment &s) { sum += s.length(); });
    return sum;
}

// Adds up signed triangles from the curve's first point to each chord, and each segment's sector.
// For a square of side 2 from (0, 0) the triangles give 0 + 2 + 2 + 0 = 4. An open curve is
// measured as if a straight line closed it, and loops that run in opposite directions cancel out.
double area(const Shape &curve) {
    double sum = 0;
    std::optional<Point> origin;
    eachSegment(curve, [&](const Segment &s) {
        if (!origin) origin = s.a;
        sum += cross(s.a - *origin, s.b - *origin) / 2 + s.sector();
    });
    return std::abs(sum);
}

Box box(const Shape &curve) {
    Box box;
    eachSegment(curve, [&](const Segment &s) { box.add(s.box()); });
    return box;
}

// Segments of length 0 are passed over when a longer one follows, as placeAt looks for 0 < length.
Point start(const Shape &curve) {
    const auto place = placeAt(curve, 0);
    return place ? place->segment.a : Point{};
}

Point end(const Shape &curve) {
    Point end;
    eachSegment(curve, [&](const Segment &s) { end = s.b; });
    return end;
}

Point pointAt(const Shape &curve, double along) {
    const auto place = placeAt(curve, along);
    return place ? place->segment.at(place->t) : Point{};
}

Polyline path(std::span<const Point> points) {
    Polyline path;
    for (const Point &point : points)
        path.vertices.push_back({point});
    return path;
}

Polyline ring(std::span<const Point> corners) {
    Polyline ring = path(corners);
    ring.closed = true;
    return ring;
}

Point middle(const Shape &curve) {
    return pointAt(curve, length(curve) / 2);
}

// The angle of the velocity seen from the zero point. At a corner it is that of the next segment,
// as placeAt decides; without segments it is 0.
double tangentAt(const Shape &curve, double along) {
    const auto place = placeAt(curve, along);
    return place ? angle({}, place->segment.velocity(place->t)) : 0;
}

// Of equally near segments the first wins. The length along the curve is worked out once at the
// end, for the winner: all segments before it, plus its own part up to t.
std::optional<Nearest> nearest(const Shape &curve, Point to) {
    std::optional<Nearest> best;
    Segment on;
    double t = 0, before = 0, passed = 0;
    eachSegment(curve, [&](const Segment &s) {
        const Segment::Near near = s.nearest(to);
        if (near.distance < (best ? best->distance : std::numeric_limits<double>::infinity())) {
            best = Nearest{near.point, 0, near.distance};
            on = s;
            t = near.t;
            before = passed;
        }
        passed += s.length();
    });
    if (best) best->along = before + on.length(0, t);
    return best;
}

// Where such a product of the way from a point to the curve and the curve's direction there is 0.
static std::vector<Point> zeros(const Shape &curve, Point from, double (*product)(Point, Point)) {
    std::vector<Point> points;
    eachSegment(curve, [&](const Segment &s) {
        const auto off = [&](double t) { return product(s.at(t) - from, s.velocity(t)); };
        const std::vector<double> stops = s.stops();
        for (std::size_t i = 1; i < stops.size(); ++i)
            if ((off(stops[i - 1]) > 0) != (off(stops[i]) > 0))
                points.push_back(s.at(Segment::turningPoint(off, stops[i - 1], stops[i])));
    });
    return points;
}
// The dot product is 0 where the way from the point meets the curve at a right angle.
std::vector<Point> feet(const Shape &curve, Point from) {
    return zeros(curve, from, dot);
}
// The cross product is 0 where the way from the point runs along the curve. On a straight segment
// it stays the same throughout, so that gives no points.
std::vector<Point> tangentPoints(const Shape &curve, Point from) {
    return zeros(curve, from, cross);
}

// Counts how often a ray from the point towards greater x crosses the outline; an odd number means
// inside. Points within the closeness of the edge count as inside, from whichever side.
bool inside(const Shape &closed, Point point) {
    const Box around = box(closed);
    const double close = closeness(around);
    if (!around.grown(close).contains(point)) return false;
    const auto edge = nearest(closed, point);
    if (!edge || edge->distance <= close) return edge.has_value();
    // Chords that stay nearer to the curve than the point is go round it as often as the curve.
    const std::vector<Point> ring = sample(closed, edge->distance / 2);
    bool odd = false;
    for (std::size_t i = 0; i < ring.size(); ++i) {
        const Point p = ring[i] - point, q = ring[(i + 1) % ring.size()] - point;
        // With p.y > 0 and its opposite, a corner exactly at the point's height belongs to one
        // side, so a ray through it is not counted twice. For p = (1, −1) and q = (1, 1) the cross
        // product is 2 and the edge goes up: a crossing. At x = −1 it is −2: none.
        if ((p.y > 0) != (q.y > 0) && (cross(p, q) > 0) == (q.y > p.y)) odd = !odd;
    }
    return odd;
}

// The first point goes in once; after that each segment adds its points from step 1 to its end, so
// joints are not doubled.
std::vector<Point> sample(const Shape &curve, double error) {
    std::vector<Point> points;
    if (const auto *polyline = std::get_if<Polyline>(&curve)) points.reserve(polyline->vertices.size() + 1);
    eachSegment(curve, [&](const Segment &s) {
        const int steps = s.steps(error);
        if (points.empty()) points.push_back(s.a);
        for (int i = 1; i <= steps; ++i)
            points.push_back(s.at(double(i) / steps));
    });
    return points;
}

// Round segments stay arcs and the others become chords. The permitted error is a ten-thousandth
// of the longer side of the box.
std::vector<Shape> pieces(const Shape &curve) {
    const Box around = box(curve);
    const double error = 1e-4 * std::max(around.width(), around.height());
    std::vector<Shape> result;
    eachSegment(curve, [&](const Segment &s) {
        if (s.kind == Segment::Round) {
            // The arc is given from its lower angle upwards: from π / 2 with sweep −π / 2 it runs
            // from 0 to π / 2.
            const double low = s.sweep < 0 ? s.from + s.sweep : s.from;
            result.push_back(Arc{s.centre, s.radius(), low, low + std::abs(s.sweep)});
            return;
        }
        const int steps = s.steps(error);
        for (int i = 0; i < steps; ++i)
            result.push_back(Line{s.at(double(i) / steps), s.at(double(i + 1) / steps)});
    });
    return result;
}

// A length of 12 in 4 parts gives 0, 3, 6 and 9, and on an open curve 12 too. On a closed one that
// last point would repeat the first.
std::vector<Point> divide(const Shape &curve, int parts) {
    std::vector<Point> points;
    if (parts < 1 || segments(curve).empty()) return points;
    const double whole = length(curve);
    const int count = isClosed(curve) ? parts : parts + 1;
    // The last point comes from end() rather than from a sum of lengths, so rounding cannot move
    // it off the curve's end.
    for (int i = 0; i < count; ++i)
        points.push_back(i == parts ? end(curve) : pointAt(curve, whole * i / parts));
    return points;
}

} // namespace engine::curves
