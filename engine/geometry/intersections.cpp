// Where two curves meet. Two segments meet where their exact equations say so and where an end of one lies on the
// other; what lies together along both is one meeting: a crossing, a tangent point, or an overlap with its two ends.
#include "geometry/segment.h"

namespace engine::curves {

namespace {

struct Meeting {
    double t = 0; // along the first segment
    Point point;
    bool end = false; // an end of one of the two
};
// A meeting point, or an overlap from one place to another, as keys that grow along the first curve.
struct Stretch {
    double from = 0, to = 0;
    Point first, last;
};

class Pair {
public:
    Pair(const Segment &first, const Segment &second, double close) : a(first), b(second), near(close) {}

    template <class Use>
    void meet(Use use) {
        addEnds();
        if (a.free() || b.free())
            addFree();
        else if (a.kind == Segment::Straight && b.kind == Segment::Straight)
            addStraight();
        else if (a.kind == Segment::Round && b.kind == Segment::Round)
            addRound();
        else
            addMixed();
        if (found.empty()) return;
        std::sort(found.begin(), found.end(), [](const Meeting &l, const Meeting &r) { return l.t < r.t; });
        std::size_t begin = 0, end = found.size();
        if (a.ring && end > 1 && together(found.back().t, found.front().t + 1)) {
            // An overlap across the seam of a ring counts once.
            std::size_t split = end - 1;
            while (split > 0 && together(found[split - 1].t, found[split].t))
                --split;
            if (split > 0) {
                std::rotate(found.begin(), found.begin() + split, found.end());
                for (std::size_t i = 0; i < end - split; ++i)
                    found[i].t -= 1;
            }
        }
        for (std::size_t i = begin; i < end; ++i) {
            if (i + 1 < end && together(found[i].t, found[i + 1].t)) continue;
            use(reduced(begin, i + 1));
            begin = i + 1;
        }
    }

private:
    // Whether the first runs along the second between these two.
    bool together(double from, double to) const {
        for (const double part : {0.5, 0.3})
            if (const Point p = a.at(from + (to - from) * part); !(b.nearest(p).distance <= allowed(p))) return false;
        return true;
    }
    // Meetings that lie together: an overlap when two ends are among them, otherwise one point, best an end.
    Stretch reduced(std::size_t from, std::size_t to) const {
        const Meeting *first = nullptr, *last = nullptr;
        for (std::size_t i = from; i < to; ++i)
            if (found[i].end) {
                first = first ? first : &found[i];
                last = &found[i];
            }
        if (first && distance(first->point, last->point) > 2 * near)
            return {first->t, last->t, first->point, last->point};
        const Meeting &one = first ? *first : found[(from + to - 1) / 2];
        if (first || to - from == 1) return {one.t, one.t, one.point, one.point};
        const double middle = (found[from].t + found[to - 1].t) / 2;
        const Point p = a.at(middle);
        return {middle, middle, p, p};
    }

    double allowed(Point p) const {
        return near + 16 * std::numeric_limits<double>::epsilon() * std::max(std::abs(p.x), std::abs(p.y));
    }
    void addEnds() {
        if (!a.ring) {
            if (!a.before && b.nearest(a.a).distance <= near) found.push_back({0, a.a, true});
            if (!a.after && b.nearest(a.b).distance <= near) found.push_back({1, a.b, true});
        }
        if (!b.ring) {
            const auto end = [&](Point p) {
                if (const auto on = a.nearest(p); on.distance <= near) found.push_back({on.t, p, true});
            };
            if (!b.before) end(b.a);
            if (!b.after) end(b.b);
        }
    }
    void add(Point p) {
        if (!std::isfinite(p.x + p.y)) return;
        const auto on = a.nearest(p), other = b.nearest(p);
        if (on.distance <= 2 * allowed(p) && other.distance <= 2 * allowed(p)) {
            p.z = on.point.z;
            found.push_back({on.t, p, false});
        }
    }

    void addStraight() {
        const Point first = a.b - a.a, second = b.b - b.a;
        const double turn = cross(first, second);
        if (std::abs(turn) <= near * std::max(length(first), length(second)))
            return; // parallel: over the shorter one they part by less than is seen
        const double t = cross(b.a - a.a, second) / turn;
        add(a.a + first * t);
    }
    void addMixed() {
        const Segment &line = a.kind == Segment::Straight ? a : b, &round = a.kind == Segment::Round ? a : b;
        const Point run = line.b - line.a;
        const double far = length(run);
        if (!(far > 0)) return;
        const Point along = run * (1 / far), centre = round.centre - line.a;
        const double off = cross(along, centre), radius = round.radius();
        const Point foot = line.a + along * dot(along, centre);
        if (std::abs(std::abs(off) - radius) <= near) {
            add(foot);
        } else if (std::abs(off) < radius) {
            const double half = std::sqrt((radius - off) * (radius + off));
            add(foot - along * half);
            add(foot + along * half);
        }
    }
    void addRound() {
        const Point between = b.centre - a.centre;
        const double far = length(between), r = a.radius(), s = b.radius();
        if (far <= near && std::abs(r - s) <= near) return; // the same circle
        if (!(far > 0)) return;
        const Point along = between * (1 / far), across{-along.y, along.x};
        const double reach = (far + (r - s) * (r + s) / far) / 2; // from a's centre to the common chord
        if (std::abs(far - r - s) <= near || std::abs(far - std::abs(r - s)) <= near) {
            add(a.centre + along * std::copysign(r, reach));
        } else if (std::abs(reach) < r) {
            const double half = std::sqrt((r - reach) * (r + reach));
            add(a.centre + along * reach - across * half);
            add(a.centre + along * reach + across * half);
        }
    }
    void addFree() {
        if (a.kind == Segment::Cubic && b.kind == Segment::Cubic) {
            // Parts that hardly turn, beside which the other one has clear sides.
            const auto parts = [](const Segment &s) {
                std::vector<std::pair<Segment, Box>> all;
                const std::vector<double> stops = s.stops();
                for (std::size_t i = 1; i < stops.size(); ++i) {
                    const Segment part = s.part(stops[i - 1], stops[i]);
                    all.emplace_back(part, part.box());
                }
                return all;
            };
            const auto theirs = parts(b);
            for (const auto &[our, ourBox] : parts(a))
                for (const auto &[their, theirBox] : theirs)
                    if (ourBox.grown(near).meets(theirBox)) addAlong(our, their);
        } else {
            const bool first = a.kind == Segment::Cubic || (a.free() && b.kind != Segment::Cubic);
            addAlong(first ? a : b, first ? b : a);
        }
    }
    // The distance to the other one is followed along an ellipse or smooth curve at close steps: its zeros are closed
    // in, and so are the valleys between that come near enough to touch.
    void addAlong(const Segment &walked, const Segment &other) {
        const auto side = [&](double t) { return other.side(walked.at(t)); };
        const auto zero = [&](double lo, double hi, bool rises) {
            for (int i = 0; i < 60 && hi - lo > 1e-16; ++i) {
                const double middle = (lo + hi) / 2;
                ((side(middle) > 0) == rises ? hi : lo) = middle;
            }
            add(walked.at((lo + hi) / 2));
        };
        struct Stop {
            double t, side;
        };
        std::vector<Stop> stops;
        for (const double t : walked.stops()) {
            if (!stops.empty()) {
                const double middle = (stops.back().t + t) / 2;
                stops.push_back({middle, side(middle)});
            }
            stops.push_back({t, side(t)});
        }
        for (std::size_t i = 1; i < stops.size(); ++i)
            if (const Stop &l = stops[i - 1], &r = stops[i]; (l.side > 0) != (r.side > 0)) zero(l.t, r.t, r.side > 0);
        for (std::size_t i = 0; i < stops.size(); ++i) {
            const Stop &here = stops[i], &left = stops[i > 0 ? i - 1 : 0],
                       &right = stops[std::min(i + 1, stops.size() - 1)];
            const double sign = here.side > 0 ? 1 : -1;
            if (left.side * sign < here.side * sign || right.side * sign < here.side * sign) continue;
            double lo = left.t, hi = right.t;
            for (int step = 0; step < 50; ++step) {
                constexpr double golden = 0.6180339887498949;
                const double l = hi - (hi - lo) * golden, r = lo + (hi - lo) * golden;
                if (side(l) * sign < side(r) * sign)
                    hi = r;
                else
                    lo = l;
            }
            const double valley = (lo + hi) / 2, depth = side(valley) * sign;
            if (std::abs(depth) <= near) {
                add(walked.at(valley));
            } else if (depth < 0) {
                zero(left.t, valley, sign < 0);
                zero(valley, right.t, sign > 0);
            }
        }
    }

    const Segment &a, &b;
    const double near;
    std::vector<Meeting> found;
};

std::vector<Segment> segmentsOf(const Shape &curve, bool extended) {
    std::vector<Segment> all = segments(curve);
    if (!extended || all.empty() || isClosed(curve)) return all;
    if (all.front().kind == Segment::Straight) all.front().before = true;
    if (all.back().kind == Segment::Straight) all.back().after = true;
    if (!std::holds_alternative<Polyline>(curve) && all.front().kind != Segment::Straight) {
        Segment &round = all.front();
        round.sweep = 2 * pi;
        round.ring = true;
        round.b = round.a;
    }
    return all;
}

constexpr double endless = std::numeric_limits<double>::infinity();
Box reach(const Segment &s) {
    return s.before || s.after ? Box({-endless, -endless}, {endless, endless}) : s.box();
}

} // namespace

std::vector<Crossing> crossings(const Segment &first, const Segment &second, double close) {
    std::vector<Crossing> ends;
    Pair(first, second, close).meet([&](const Stretch &s) {
        ends.push_back({s.from, s.first});
        if (s.to != s.from) ends.push_back({s.to, s.last});
    });
    return ends;
}

std::vector<Crossing> crossings(const Shape &first, const Shape &second, Extend extend) {
    const std::vector<Segment> ours = segmentsOf(first, extend != Extend::None);
    const std::vector<Segment> theirs = segmentsOf(second, extend == Extend::Both);
    const Box ourBox = box(first), theirBox = box(second);
    const double close = std::max(closeness(ourBox), closeness(theirBox));

    // Theirs from left to right, so that each of ours looks only at what begins before its own right side.
    struct Boxed {
        Box box;
        const Segment *segment;
    };
    std::vector<Boxed> sorted;
    Box all;
    for (const Segment &s : theirs) {
        sorted.push_back({reach(s).grown(close), &s});
        all.add(sorted.back().box);
    }
    std::sort(sorted.begin(), sorted.end(), [](const Boxed &l, const Boxed &r) { return l.box.min.x < r.box.min.x; });

    std::vector<Stretch> met;
    for (std::size_t i = 0; i < ours.size(); ++i) {
        const Box around = reach(ours[i]);
        if (!around.meets(all)) continue;
        for (const Boxed &other : sorted) {
            if (other.box.min.x > around.max.x) break;
            if (other.box.meets(around))
                Pair(ours[i], *other.segment, close).meet([&](Stretch s) {
                    s.from += double(i);
                    s.to += double(i);
                    met.push_back(s);
                });
        }
    }
    std::sort(met.begin(), met.end(), [](const Stretch &l, const Stretch &r) { return l.from < r.from; });

    // Overlaps that go on past a corner are one, and a point at the end of another stretch is no second one.
    const auto same = [&](Point p, Point q) { return distance(p, q) <= 4 * close; };
    std::vector<Stretch> joined;
    for (const Stretch &s : met) {
        if (!joined.empty() &&
            (s.from <= joined.back().to || (s.from < joined.back().to + 1 && same(s.first, joined.back().last)))) {
            if (s.to > joined.back().to) {
                joined.back().to = s.to;
                joined.back().last = s.last;
            }
        } else {
            joined.push_back(s);
        }
    }
    // An overlap across the start of a closed curve has no end there; one all around has none at all.
    const bool ring = isClosed(first) && !joined.empty();
    const auto overlap = [&](const Stretch &s) { return !same(s.first, s.last) || s.to - s.from > 1; };
    const auto atStart = [&](Point p) { return same(p, ours.front().a); };
    const bool across = ring && joined.front().from < 1 && atStart(joined.front().first) && overlap(joined.front()) &&
                        joined.back().to > double(ours.size()) - 1 && atStart(joined.back().last) &&
                        overlap(joined.back());
    std::vector<Crossing> ends;
    const auto add = [&](double at, Point point) {
        if (ring) // its start is not its end as well
            at = atStart(point) ? 0 : at < 0 ? at + 1 : at;
        ends.push_back({at, point});
    };
    for (const Stretch &s : joined) {
        if (!across || &s != &joined.front()) add(s.from, s.first);
        if (!across || &s != &joined.back()) add(s.to, s.last);
    }
    std::stable_sort(ends.begin(), ends.end(), [](const Crossing &l, const Crossing &r) { return l.at < r.at; });
    const auto last = std::unique(ends.begin(), ends.end(), [&](const Crossing &l, const Crossing &r) {
        return same(l.point, r.point) && r.at - l.at < 1;
    });
    ends.erase(last, ends.end());
    // Extended curves that coincide have no ends of their own: those of the drawn parts count.
    if (ends.empty() && extend == Extend::Both) return crossings(first, second);
    return ends;
}

std::vector<Point> intersections(const Shape &first, const Shape &second, Extend extend) {
    const double close = 4 * std::max(closeness(box(first)), closeness(box(second)));
    std::vector<Point> points;
    for (const Crossing &crossing : crossings(first, second, extend))
        if (std::none_of(points.begin(), points.end(), [&](Point p) { return distance(p, crossing.point) <= close; }))
            points.push_back(crossing.point);
    return points;
}

std::optional<Point> lineIntersection(Point a, Point b, Point c, Point d) {
    const auto points = intersections(Line{a, b}, Line{c, d}, Extend::Both);
    if (points.size() != 1) return {};
    return points.front();
}

} // namespace engine::curves
