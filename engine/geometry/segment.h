// Segments: the smooth stretches that every curve is made of. Measuring, cutting and intersecting see only these.
// Also defined here: when two places count as the same.
#pragma once

#include "geometry/curves.h"

namespace engine::curves {

// How far apart two places of curves in this box may lie and still be one: a billionth of its size, and the rounding of
// its coordinates, which counts far from the origin.
inline double closeness(const Box &of) {
    if (of.empty()) return 0;
    const double far = std::max({std::abs(of.min.x), std::abs(of.min.y), std::abs(of.max.x), std::abs(of.max.y)});
    return 1e-9 * std::hypot(of.width(), of.height()) + 16 * std::numeric_limits<double>::epsilon() * far;
}

struct Segment {
    enum Kind : std::uint8_t { Straight, Round, Elliptic, Cubic };
    Kind kind = Straight;
    bool ring = false;                  // a whole circle or ellipse: it has no ends
    bool before = false, after = false; // a straight one that goes on without end beyond a or b
    Point a, b;                         // the ends, as they are stored
    Point centre;                       // Round, Elliptic
    Point u, v, w;                      // Round, Elliptic: the half axes u and v. Cubic: a + ut + vt² + wt³
    double from = 0, sweep = 0;         // Round, Elliptic: angle at a, and from there to b, negative clockwise

    static Segment line(Point a, Point b) {
        Segment s;
        s.a = a;
        s.b = b;
        return s;
    }
    static Segment arc(Point centre, double radius, double start, double sweep);
    static Segment bulged(Point a, Point b, double bulge); // straight when the bulge is next to nothing
    static Segment ellipse(const Ellipse &ellipse);

    double radius() const { return u.x; }                           // Round
    bool free() const { return kind == Elliptic || kind == Cubic; } // neither straight nor round
    bool sane() const {                                             // finite, and small enough to reckon with
        const auto size = [](Point p) { return std::abs(p.x) + std::abs(p.y) + std::abs(p.z); };
        const double ends = size(a) + size(b);
        return (kind == Straight
                    ? ends
                    : ends + size(centre) + size(u) + size(v) + size(w) + std::abs(from) + std::abs(sweep)) < 1e60;
    }

    // t runs from 0 at a to 1 at b.
    Point at(double t) const;
    Point velocity(double t) const;
    Point acceleration(double t) const;
    // 0, 1 and so many places between that from one to the next it turns and changes its speed but little.
    std::vector<double> stops() const;
    // The place between two where a value along it changes its sign.
    template <class Value>
    static double turningPoint(const Value &value, double from, double to) {
        const bool above = value(to) > 0;
        for (int step = 0; step < 60 && to - from > 1e-16; ++step) {
            const double middle = (from + to) / 2;
            ((value(middle) > 0) == above ? to : from) = middle;
        }
        return (from + to) / 2;
    }
    double length(double from = 0, double to = 1) const;
    double whereLength(double along) const; // t at that length from a
    Box box() const { return kind == Straight ? Box(a, b) : roundBox(); }
    int steps(double error) const; // equal steps in t whose chords stay within error
    double sector() const;         // signed area between the chord from a to b and the curve
    Segment part(double from, double to) const;
    Segment reversed() const;

    struct Near {
        double t = 0, distance = std::numeric_limits<double>::infinity();
        Point point;
    };
    Near nearest(Point to) const;
    // Signed distance to the whole line, circle or ellipse that this lies on; exact near it.
    double side(Point of) const;

private:
    Box roundBox() const;
    double turned(double angle) const; // from a to that angle in the running direction, 0 to 2π
    Near nearestFree(Point to) const;
};

// The angle that an arc runs through, above 0 up to 2π; equal angles are the full circle.
double sweepOf(double start, double end);
// The cubics of a smooth curve through these vertices.
std::vector<Segment> smoothSegments(std::span<const Vertex> vertices, bool closed);

// Calls visit(segment) for each, in order. Segments of no length are left out unless there is nothing else,
// and so is what is not finite.
template <class Visit>
void eachSegment(std::span<const Vertex> vertices, bool closed, bool smooth, Visit visit) {
    if (smooth && vertices.size() > 2) {
        for (const Segment &s : smoothSegments(vertices, closed))
            visit(s);
        return;
    }
    bool any = false;
    const auto use = [&](const Segment &s) {
        if (s.sane()) {
            any = true;
            visit(s);
        }
    };
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        const Vertex &v = vertices[i];
        if (i + 1 == vertices.size() && !closed) break;
        const Vertex &next = vertices[i + 1 == vertices.size() ? 0 : i + 1];
        if (v.at.x != next.at.x || v.at.y != next.at.y) use(Segment::bulged(v.at, next.at, smooth ? 0 : v.bulge));
    }
    if (!any && !vertices.empty()) use(Segment::line(vertices.front().at, vertices.back().at));
}

Polyline outline(const Rectangle &rectangle); // its four corners, as drawn from its corner

template <class Visit>
void eachSegment(const Shape &curve, Visit visit) {
    const auto one = [&](const Segment &s) {
        if (s.sane()) visit(s);
    };
    if (const auto *line = std::get_if<Line>(&curve)) {
        one(Segment::line(line->start, line->end));
    } else if (const auto *arc = std::get_if<Arc>(&curve)) {
        one(Segment::arc(arc->centre, arc->radius, arc->start, sweepOf(arc->start, arc->end)));
    } else if (const auto *circle = std::get_if<Circle>(&curve)) {
        one(Segment::arc(circle->centre, circle->radius, 0, 2 * pi));
    } else if (const auto *ellipse = std::get_if<Ellipse>(&curve)) {
        one(Segment::ellipse(*ellipse));
    } else if (const auto *polyline = std::get_if<Polyline>(&curve)) {
        eachSegment(polyline->vertices, polyline->closed, polyline->smooth, visit);
    } else if (const auto *rectangle = std::get_if<Rectangle>(&curve)) {
        eachSegment(outline(*rectangle).vertices, true, false, visit);
    }
}
std::vector<Segment> segments(const Shape &curve);
std::vector<Point> feet(const Shape &curve, Point from);          // where lines from a point meet it at right angles
std::vector<Point> tangentPoints(const Shape &curve, Point from); // where they only touch it

// Where curves meet, as intersections() says it, but with the place on the first: segment number + t. A place that the
// first passes twice stands there twice.
struct Crossing {
    double at = 0;
    Point point;
};
std::vector<Crossing> crossings(const Shape &first, const Shape &second, Extend extend = Extend::None);
std::vector<Crossing> crossings(const Segment &first, const Segment &second, double close);

// Calls visit(i, k) for all boxes i < k that meet, looking only at neighbours from left to right.
template <class Visit>
void eachMeetingPair(std::span<const Box> boxes, Visit visit) {
    std::vector<std::size_t> order(boxes.size());
    for (std::size_t i = 0; i < order.size(); ++i)
        order[i] = i;
    std::sort(order.begin(), order.end(),
              [&](std::size_t l, std::size_t r) { return boxes[l].min.x < boxes[r].min.x; });
    for (std::size_t i = 0; i < order.size(); ++i)
        for (std::size_t k = i + 1; k < order.size() && boxes[order[k]].min.x <= boxes[order[i]].max.x; ++k)
            if (boxes[order[i]].meets(boxes[order[k]]))
                visit(std::min(order[i], order[k]), std::max(order[i], order[k]));
}

// A polyline that has one vertex for each of its segments: no doubled vertices, nothing that is not finite.
Polyline tidy(const Polyline &polyline);
// The same path as the segments, which follow each other; ellipses and smooth curves as short arcs.
Polyline polylineOf(std::span<const Segment> segments, bool closed);
// Vertices with bulges along place(t), t from 0 up to but not including 1.
template <class Place>
void addShortArcs(std::vector<Vertex> &to, int parts, Place place) {
    for (int i = 0; i < parts; ++i) {
        const Point from = place(double(i) / parts);
        to.push_back({from, bulge(from, place((i + 0.5) / parts), place(double(i + 1) / parts))});
    }
}

} // namespace engine::curves
