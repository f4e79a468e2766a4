// Parallel curves. A polyline's parallel has vertex for vertex where that gives a sound curve; where it would turn back
// or cross itself, only what keeps the distance counts, and the longest piece of that is the answer.
#include "geometry/segment.h"

namespace engine::curves {

namespace {

// On the left (1) or the right (−1) of the segments, seen in their direction.
double sideOf(const std::vector<Segment> &path, bool closed, Point point) {
    std::size_t on = 0;
    Segment::Near best;
    for (std::size_t i = 0; i < path.size(); ++i)
        if (const auto near = path[i].nearest(point); near.distance < best.distance) {
            best = near;
            on = i;
        }
    const Point out = point - best.point;
    if (best.t == 1 && (closed || on + 1 < path.size())) { // nearest to a corner: on its outer side
        const double turn = cross(path[on].velocity(1), path[(on + 1) % path.size()].velocity(0));
        if (turn != 0) return turn < 0 ? 1 : -1;
    }
    // The same corner seen from the segment after it. On a closed path the first segment is tried
    // before the last, so the corner at the first vertex arrives here.
    if (best.t == 0 && (closed || on > 0)) {
        const double turn = cross(path[(on + path.size() - 1) % path.size()].velocity(1), path[on].velocity(0));
        if (turn != 0) return turn < 0 ? 1 : -1;
    }
    return cross(path[on].velocity(best.t), out) >= 0 ? 1 : -1;
}

// The direction turned a quarter to the left, with length by: (1, 0) and 2 give (0, 2). A negative
// by gives the right side, and a direction of length 0 the zero point.
Point normal(Point direction, double by) {
    const double far = length(direction);
    return far > 0 ? Point{-direction.y * (by / far), direction.x * (by / far)} : Point{};
}

// A segment moved to its left; empty for an arc that would shrink to nothing.
std::optional<Segment> moved(const Segment &s, double left) {
    Segment m = s;
    if (s.kind == Segment::Straight) {
        const Point by = normal(s.b - s.a, left);
        m.a = s.a + by;
        m.b = s.b + by;
        return m;
    }
    // The radius shrinks when the side moved to is the centre's, that is when left and sweep have
    // the same sign. Radius 5 with left 2 becomes 3 for a positive sweep and 7 for a negative one.
    const double radius = s.radius() - std::copysign(left, left * s.sweep);
    if (!(radius > 0)) return {};
    const double ratio = radius / s.radius();
    const auto scaled = [&](Point p) {
        return Point{s.centre.x + (p.x - s.centre.x) * ratio, s.centre.y + (p.y - s.centre.y) * ratio, p.z};
    };
    // The moved arc has the same centre, so its angles stay valid and the ends just slide along
    // their radii.
    m.a = scaled(s.a);
    m.b = scaled(s.b);
    m.u = {radius, 0};
    m.v = {0, radius};
    return m;
}

// The segment between two points on the whole line or circle that it lies on; empty when it would run backwards.
std::optional<Segment> between(const Segment &s, Point a, Point b, double close) {
    Segment result = s;
    result.a = a;
    result.b = b;
    if (s.kind == Segment::Straight)
        return dot(b - a, s.b - s.a) > 0 && distance(a, b) > close ? std::optional(result) : std::nullopt;
    // The remainder lies between −π and π, so each end is taken to have moved the shorter way
    // round.
    const auto turned = [&](Point from, Point to) {
        return std::remainder(angle(s.centre, to) - angle(s.centre, from), 2 * pi);
    };
    // The old sweep is corrected by how far each end moved. An arc from 0 to 1 radian, cut to run
    // from 0.2 to 0.9, gets 1 − 0.2 − 0.1 = 0.7.
    result.sweep = s.sweep - turned(s.a, a) + turned(s.b, b);
    result.from = angle(s.centre, a);
    const bool forward =
        result.sweep * s.sweep > 0 && std::abs(result.sweep) < 2 * pi && std::abs(result.sweep) * s.radius() > close;
    return forward ? std::optional(result) : std::nullopt;
}

// Moves each segment on its own, finds where neighbours meet, and tries one piece per segment. If
// that fails it cuts everything up and keeps the longest sound chain. It refers to the polyline it
// is given, which must outlive it, and result() is for one call, as raw is only added to.
class PolylineOffset {
public:
    PolylineOffset(const Polyline &polyline, double far, Point towards)
        : line(polyline), source(segments(polyline)), by(far), close(4 * closeness(box(polyline).grown(far))) {
        // Not in the initializer list, because sideOf needs the finished source. by stays the
        // plain distance; left carries the side as its sign.
        left = by * sideOf(source, line.closed, towards);
    }

    std::optional<Polyline> result() {
        // Entry i belongs to source segment i, also when it is empty. findCorners needs raw
        // complete, and both ways of building pieces need the corners.
        for (const Segment &s : source)
            raw.push_back(moved(s, left));
        findCorners();
        std::vector<Piece> pieces = vertexForVertex();
        if (pieces.empty()) pieces = longestSound();
        if (pieces.empty()) return {};
        Polyline parallel;
        parallel.fill = line.fill;
        // A closed source may still give an open piece, so the ends must really meet as well.
        parallel.closed = line.closed && distance(pieces.front().segment.a, pieces.back().segment.b) <= close;
        for (const Piece &p : pieces) {
            const Segment &s = p.segment;
            // Takes segment i to start at vertex i; that is how the widths find their way to the
            // parallel.
            const Vertex &v = line.vertices[p.source];
            parallel.vertices.push_back(
                {s.a, s.kind == Segment::Round ? std::tan(s.sweep / 4) : 0, v.startWidth, v.endWidth});
        }
        // When closed, the last piece ends at the first vertex, and a vertex there would double
        // it.
        if (!parallel.closed) parallel.vertices.push_back({pieces.back().segment.b});
        return parallel;
    }

private:
    struct Piece {
        Segment segment;
        std::size_t source = 0; // what it runs along
        double from = 0, to = 1;
    };
    // Between segment i and the next: where their parallels meet, when they do.
    struct Corner {
        std::optional<Point> point;
        bool outer = false;  // they must be lengthened to it, not cut
        bool smooth = false; // hardly a corner
        double turn = 0;
    };

    std::size_t count() const { return source.size(); }

    // Fills corner i for segments i and i + 1, going round at the end. The last corner of an open
    // line keeps its defaults.
    void findCorners() {
        corners.resize(count());
        for (std::size_t i = 0; i < count(); ++i) {
            const std::size_t next = (i + 1) % count();
            if (next == 0 && !line.closed) continue;
            const Point in = source[i].velocity(1), out = source[next].velocity(0), vertex = source[i].b;
            const double turn = std::atan2(cross(in, out), dot(in, out));
            // Turn and side are stored before the check for missing parallels, because
            // longestSound puts an arc round an outer corner that has no meeting point.
            corners[i].turn = turn;
            // A left turn has its outer side on the right, so there turn and left have opposite
            // signs.
            corners[i].outer = turn * left <= 0; // 0: straight on
            corners[i].smooth = std::abs(turn) < 0.01;
            if (!raw[i] || !raw[next]) continue;
            const Segment &a = *raw[i], &b = *raw[next];
            if (distance(a.b, b.a) <= close) {
                corners[i].point = a.b;
                continue;
            }
            // Copies are widened to the whole line or circle, as at an outer corner the parallels
            // meet beyond their own ends.
            Segment whole = a, other = b;
            for (Segment *s : {&whole, &other}) {
                s->before = s->after = s->kind == Segment::Straight;
                s->ring = s->kind == Segment::Round;
            }
            // Two circles cross twice: take the crossing next to the corner. One far away would leave a spike, so it
            // does not count. Where the curve hardly bends they may not cross at all: then the corner's tip does.
            const Point tip = vertex + (midpoint(a.b, b.a) - vertex) * (1 / std::pow(std::cos(turn / 2), 2));
            const bool lines = a.kind == Segment::Straight && b.kind == Segment::Straight;
            const Point expected = corners[i].smooth ? tip : vertex;
            // The limit a crossing must stay below, then the distance of the best so far. Two
            // lines, or an inner corner, may meet up to 100 times by away; an outer corner with an
            // arc, 1.5 times.
            double least = corners[i].smooth ? distance(a.b, b.a) : by * (lines || !corners[i].outer ? 100 : 1.5);
            if (corners[i].smooth) corners[i].point = Point{tip.x, tip.y, vertex.z};
            for (const Crossing &c : crossings(whole, other, close))
                if (const double far = distance(c.point, expected); far < least) {
                    least = far;
                    corners[i].point = Point{c.point.x, c.point.y, vertex.z};
                }
        }
    }

    // All or nothing: a missing parallel, a missing meeting point or a piece that would run
    // backwards gives an empty result, and so sends result() to longestSound.
    std::vector<Piece> vertexForVertex() const {
        std::vector<Piece> pieces;
        std::vector<Segment> made;
        for (std::size_t i = 0; i < count(); ++i) {
            const bool first = i == 0 && !line.closed, last = i + 1 == count() && !line.closed;
            // For the first segment of an open line this is the last corner; first keeps it from
            // being used.
            const Corner &before = corners[(i + count() - 1) % count()], &after = corners[i];
            if (!raw[i] || (!first && !before.point) || (!last && !after.point)) return {};
            const auto s = between(*raw[i], first ? raw[i]->a : *before.point, last ? raw[i]->b : *after.point, close);
            if (!s) return {};
            pieces.push_back({*s, i});
            made.push_back(*s);
        }
        // A source that crosses itself may have a parallel that does so too, but not more often.
        return timesCrossed(made) <= timesCrossed(source) ? pieces : std::vector<Piece>();
    }
    int timesCrossed(const std::vector<Segment> &path) const {
        std::vector<Box> boxes;
        for (const Segment &s : path)
            boxes.push_back(s.box());
        int times = 0;
        eachMeetingPair(boxes, [&](std::size_t i, std::size_t k) {
            for (const Crossing &c : crossings(path[i], path[k], close)) {
                // Neighbours share an end, and meeting there is no crossing. If they meet again
                // farther off, it counts.
                const bool neighbours = k == i + 1 && distance(c.point, path[k].a) <= 4 * close;
                const bool seam =
                    line.closed && i == 0 && k + 1 == path.size() && distance(c.point, path[i].a) <= 4 * close;
                times += !neighbours && !seam;
            }
        });
        return times;
    }

    // Everything that runs parallel is cut where it crosses, what comes too near goes, and the rest is chained up.
    std::vector<Piece> longestSound() const {
        std::vector<Piece> all;
        for (std::size_t i = 0; i < count(); ++i) {
            const Corner &before = corners[(i + count() - 1) % count()], &after = corners[i];
            if (raw[i]) {
                const Point a = before.point && (before.outer || before.smooth) ? *before.point : raw[i]->a;
                const Point b = after.point && (after.outer || after.smooth) ? *after.point : raw[i]->b;
                // Where the shortened or lengthened piece would run backwards the untrimmed
                // parallel is used, and the later steps sort out what is too much.
                all.push_back({between(*raw[i], a, b, 0).value_or(*raw[i]), i});
            }
            if (after.outer && !after.point && after.turn != 0) { // round the vertex
                // Starts where the parallel of segment i ends and sweeps by the turn, so it ends
                // where the next parallel starts, keeping the distance by from the vertex.
                const double from = angle({}, normal(source[i].velocity(1), left));
                all.push_back({Segment::arc(source[i].b, by, from, after.turn), i, 1, 1});
            }
        }
        return longest(chained(sound(split(all))));
    }

    // Cuts at 0.3 and 0.7 give the pieces 0 to 0.3, 0.3 to 0.7 and 0.7 to 1. Between two cuts a
    // piece should be sound or unsound as a whole, which lets sound() look at its middle alone.
    std::vector<Piece> split(const std::vector<Piece> &all) const {
        std::vector<Box> boxes;
        std::vector<std::vector<Crossing>> cuts(all.size());
        for (const Piece &p : all)
            boxes.push_back(p.segment.box().grown(close));
        eachMeetingPair(boxes, [&](std::size_t i, std::size_t k) {
            for (const Crossing &c : crossings(all[i].segment, all[k].segment, close)) {
                cuts[i].push_back(c);
                // The crossing's position is measured along segment i, so that along k has to be
                // looked up.
                cuts[k].push_back({all[k].segment.nearest(c.point).t, c.point});
            }
        });
        if (!line.closed)
            for (const Point end : {source.front().a, source.back().b}) // past it a piece may come too near
                for (std::size_t i = 0; i < all.size(); ++i)
                    for (const Crossing &c : crossings(all[i].segment, Segment::arc(end, by, 0, 2 * pi), close))
                        cuts[i].push_back(c);
        std::vector<Piece> pieces;
        for (std::size_t i = 0; i < all.size(); ++i) {
            const Segment &s = all[i].segment;
            // The segment's own end serves as the last cut; without it the stretch after the last
            // crossing would be lost.
            cuts[i].push_back({1, s.b});
            std::sort(cuts[i].begin(), cuts[i].end(), [](const Crossing &l, const Crossing &r) { return l.at < r.at; });
            Crossing from{0, s.a};
            for (const Crossing &to : cuts[i]) {
                // Cuts that nearly coincide count as one: from stays where it is, and the next
                // piece starts there.
                if (s.length(from.at, to.at) <= close) continue;
                Piece piece{s.part(from.at, to.at), all[i].source, from.at, to.at};
                // Both segments take the crossing's own point, so pieces that meet there have
                // equal ends for chained() to match.
                piece.segment.a = from.point;
                piece.segment.b = to.point;
                pieces.push_back(piece);
                from = to;
            }
        }
        return pieces;
    }

    // Drops a piece whose middle is nearer than by to some source segment. A point that near must
    // lie in the segment's box grown by that distance, so the box spares most of the exact
    // measuring.
    std::vector<Piece> sound(std::vector<Piece> pieces) const {
        std::vector<Box> boxes;
        for (const Segment &s : source)
            boxes.push_back(s.box().grown(by));
        std::erase_if(pieces, [&](const Piece &p) {
            const Point middle = p.segment.at(0.5);
            // The slack is needed because a good piece lies at just the distance by from its own
            // source, where rounding could tip it under.
            for (std::size_t i = 0; i < source.size(); ++i)
                if (boxes[i].contains(middle) && source[i].nearest(middle).distance < by - close - 1e-6 * by)
                    return true;
            return false;
        });
        return pieces;
    }

    // Starts from each unused piece and goes on with an unused one that begins where it ends. The
    // gap allowed is twice close, which bridges the short stretches that split() leaves out.
    std::vector<std::vector<Piece>> chained(const std::vector<Piece> &pieces) const {
        std::vector<std::vector<Piece>> chains;
        std::vector<bool> used(pieces.size());
        for (std::size_t start = 0; start < pieces.size(); ++start) {
            if (used[start]) continue;
            std::vector<Piece> chain;
            for (std::size_t at = start; at < pieces.size();) {
                used[at] = true;
                const Piece &p = pieces[at];
                // Two pieces of the same parallel that follow one another become one again, so a
                // mere touch adds no vertex. The first gives start and angle, and the sweeps are
                // added.
                if (!chain.empty() && chain.back().source == p.source && chain.back().to == p.from && p.from < 1) {
                    const Segment first = chain.back().segment; // only touched there
                    chain.back().segment = p.segment;
                    chain.back().segment.a = first.a;
                    chain.back().segment.from = first.from;
                    chain.back().segment.sweep += first.sweep;
                    chain.back().to = p.to;
                } else {
                    chain.push_back(p);
                }
                std::size_t next = pieces.size();
                // The search begins right after the current piece and goes round, so the order of
                // the source is preferred. A next of pieces.size() means that none was found and
                // ends the chain.
                for (std::size_t i = 1; i < pieces.size() && next == pieces.size(); ++i)
                    if (const std::size_t k = (at + i) % pieces.size();
                        !used[k] && distance(pieces[k].segment.a, p.segment.b) <= 2 * close)
                        next = k;
                at = next;
            }
            // An earlier chain may have begun in the middle of a longer one: this one ends where it begins.
            for (auto &later : chains)
                if (distance(later.front().segment.a, chain.back().segment.b) <= 2 * close &&
                    distance(later.back().segment.b, later.front().segment.a) > 2 * close) {
                    chain.insert(chain.end(), later.begin(), later.end());
                    // The joined chain takes the other's place in the list; clearing it keeps it
                    // from being added again below.
                    later = std::move(chain);
                    chain.clear();
                    break;
                }
            if (!chain.empty()) chains.push_back(std::move(chain));
        }
        return chains;
    }

    // Measured by total length, not by number of pieces; of equal chains the first is taken, and
    // without chains the result is empty.
    static std::vector<Piece> longest(const std::vector<std::vector<Piece>> &chains) {
        const auto size = [](const std::vector<Piece> &chain) {
            double sum = 0;
            for (const Piece &p : chain)
                sum += p.segment.length();
            return sum;
        };
        const auto best = std::max_element(chains.begin(), chains.end(),
                                           [&](const auto &l, const auto &r) { return size(l) < size(r); });
        return best == chains.end() ? std::vector<Piece>() : *best;
    }

    const Polyline &line;
    std::vector<Segment> source;
    std::vector<std::optional<Segment>> raw;
    std::vector<Corner> corners;
    double by, left = 0, close;
};

// The parallel of a smooth curve or an ellipse is a smooth curve. Its vertices go straight out from those of the first,
// with more between them where these alone would not keep the distance. Where that bends too tightly, it is one of
// arcs.
std::optional<Polyline> smoothOffset(const Shape &curve, double by, Point towards) {
    const std::vector<Segment> path = segments(curve);
    const bool closed = isClosed(curve);
    const double left = by * sideOf(path, closed, towards);
    const std::size_t least = path.front().kind == Segment::Elliptic ? 16 : 1;
    for (const std::size_t parts : {least, 2 * least, 4 * least, 8 * least, 16 * least, 32 * least}) {
        Polyline parallel{.closed = closed, .smooth = true, .fill = *fillOf(curve)};
        const auto add = [&](const Segment &s, double t) {
            parallel.vertices.push_back({s.at(t) + normal(s.velocity(t), left)});
        };
        for (const Segment &s : path)
            for (std::size_t k = 0; k < parts; ++k)
                add(s, double(k) / double(parts));
        if (!closed) add(path.back(), 1);
        const std::vector<Segment> made = segments(parallel);
        // Piece i is checked against source segment i / parts, which holds only when the counts
        // agree.
        bool good = made.size() == path.size() * parts;
        for (std::size_t i = 0; good && i < made.size(); ++i) {
            const Segment &s = path[i / parts];
            // Between the vertices the distance may be off by a thousandth, 0.005 for by = 5. The
            // directions must also agree: where the curve bends more tightly than by, its parallel
            // runs backwards.
            for (const double t : {0.25, 0.5, 0.75}) {
                const auto near = s.nearest(made[i].at(t));
                good &= std::abs(near.distance - by) < by / 1000 && dot(made[i].velocity(t), s.velocity(near.t)) > 0;
            }
        }
        if (good) return parallel;
    }
    // The temporary polyline lives until result() has returned, as the reference held by
    // PolylineOffset requires.
    return PolylineOffset(polylineOf(path, closed), by, towards).result();
}

} // namespace

// Expects by as a distance of 0 or more and takes the side from towards. Gives nothing for a curve
// without segments, for input that is not finite, or when no parallel is left.
std::optional<Shape> offset(const Shape &curve, double by, Point towards) {
    if (!(by >= 0) || !std::isfinite(by + towards.x + towards.y) || segments(curve).empty()) return {};
    if (by == 0) return curve;
    if (const auto *line = std::get_if<Line>(&curve)) {
        const Point out =
            normal(line->end - line->start, cross(line->end - line->start, towards - line->start) >= 0 ? by : -by);
        // A line without length has no normal, so it gets no parallel.
        return out == Point{} ? std::nullopt : std::optional<Shape>(Line{line->start + out, line->end + out});
    }
    if (const auto *polyline = std::get_if<Polyline>(&curve)) {
        // Doubled vertices would give segments of length 0, which have no direction to move away
        // from.
        Polyline line = tidy(*polyline);
        if (line.vertices.size() < 2) return {};
        const bool again = !line.closed && isClosed(line) && !line.smooth; // closed by a repeated vertex only
        if (again) {
            // As a ring the line gets a proper corner at its seam too. tidy() then drops the
            // repeated vertex, and the result gets one again if it is closed.
            line.closed = true;
            line = tidy(line);
        }
        auto parallel = line.smooth ? smoothOffset(line, by, towards) : PolylineOffset(line, by, towards).result();
        if (parallel && again && parallel->closed) {
            parallel->closed = false;
            parallel->vertices.push_back({parallel->vertices.front().at});
        }
        return parallel;
    }
    if (const auto *rectangle = std::get_if<Rectangle>(&curve)) {
        // Within the rectangle it shrinks, outside it grows. inside() counts the edge as within.
        const double grow = inside(curve, towards) ? -by : by;
        Rectangle r = *rectangle;
        // Both sides change by twice the distance. 10 by 4 moved inwards by 1 gives 8 by 2; moved
        // by 2 nothing is left.
        if (!(std::min(std::abs(r.width), std::abs(r.height)) + 2 * grow > 0)) return {};
        // Width and height may be negative, so the change takes their sign: width −10 growing by 1
        // becomes −12.
        const double right = std::copysign(grow, grow * r.width), up = std::copysign(grow, grow * r.height);
        const double cosine = std::cos(r.rotation), sine = std::sin(r.rotation);
        // The corner moves outwards along both sides, turned with the rectangle; the doubled
        // changes below then move the opposite sides.
        r.corner = r.corner - Point{right * cosine - up * sine, right * sine + up * cosine};
        r.width += 2 * right;
        r.height += 2 * up;
        return r;
    }
    // The parallel of an ellipse is in general not an ellipse, so it becomes a smooth polyline.
    if (std::holds_alternative<Ellipse>(curve)) return smoothOffset(curve, by, towards);
    const double grow = segments(curve).front().side(towards) < 0 ? -by : by;
    Shape parallel = curve;
    // Changes the radius inside parallel and then tells whether it is still above 0; the copy
    // returned below is made after that.
    const auto resize = [&](double &radius) { return (radius += grow) > 0; };
    if (auto *arc = std::get_if<Arc>(&parallel)) return resize(arc->radius) ? std::optional(parallel) : std::nullopt;
    return resize(std::get<Circle>(parallel).radius) ? std::optional(parallel) : std::nullopt;
}

} // namespace engine::curves
