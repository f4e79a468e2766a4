// Curves broken, trimmed and extended.
#include "geometry/segment.h"

namespace engine::curves {

namespace {

// A curve with places along it (segment number + t), of which parts can be taken. Rectangles are taken as polylines.
class Track {
public:
    // Works on a copy, so places count along the tidied polyline and may not fit the shape passed
    // in. A polyline that closes without its flag gets the flag set, except a smooth one, which
    // then counts as open. Segments are taken last, because numbering must follow the tidied
    // vertices.
    explicit Track(const Shape &shape) : curve(shape) {
        if (const auto *rectangle = std::get_if<Rectangle>(&curve)) curve = outline(*rectangle);
        closed = isClosed(curve);
        if (auto *polyline = std::get_if<Polyline>(&curve)) {
            closed = polyline->closed = polyline->closed || (closed && !polyline->smooth);
            *polyline = tidy(*polyline);
        }
        all = segments(curve);
        close = 4 * closeness(box(curve));
    }

    bool empty() const { return all.empty(); }
    // Needs at least one segment; callers ask empty() first.
    Crossing start() const { return {0, all.front().a}; }
    Crossing end() const { return {double(all.size()), all.back().b}; }
    // The place is checked as well as the point, so a curve that comes back over its own start
    // later on is not taken to be at its start there.
    bool atStart(const Crossing &c) const { return distance(c.point, all.front().a) <= close && c.at < 1; }
    bool atEnd(const Crossing &c) const {
        return distance(c.point, all.back().b) <= close && c.at > double(all.size()) - 1;
    }
    // Near points count as one place only when less than one segment apart along the curve. On a
    // closed curve of 4 segments, 0 and 3.9 are 0.1 apart across the start.
    bool same(const Crossing &a, const Crossing &b) const {
        const double between = std::abs(a.at - b.at);
        return distance(a.point, b.point) <= close && (between < 1 || (closed && double(all.size()) - between < 1));
    }

    Crossing find(Point point) const {
        Crossing best;
        double least = std::numeric_limits<double>::infinity();
        // On an exact tie the earlier segment wins, so a corner between segments 1 and 2 is
        // usually found as 2.0 either way.
        for (std::size_t i = 0; i < all.size(); ++i)
            if (const auto near = all[i].nearest(point); near.distance < least) {
                least = near.distance;
                best = {double(i) + near.t, near.point};
            }
        return best;
    }

    // From one place to another; on a closed curve over its start when that comes first.
    Shape part(const Crossing &from, Crossing to) const {
        // Puts the target ahead of the origin: with 4 segments, 3.5 to 1.25 becomes 3.5 to 5.25.
        // Equal places give one whole turn, which is how a closed curve is opened at a point
        // without losing anything.
        if (closed && to.at <= from.at) to.at += double(all.size());
        if (std::holds_alternative<Line>(curve)) return Line{from.point, to.point};
        if (const auto *polyline = std::get_if<Polyline>(&curve)) return partOf(*polyline, from, to);
        const Segment &s = all.front();
        // Arcs, circles and ellipses are a single segment, so the place is directly the share of
        // its sweep.
        const double first = s.from + s.sweep * from.at;
        if (const auto *ellipse = std::get_if<Ellipse>(&curve)) {
            Ellipse e = *ellipse;
            e.start = first;
            e.end = s.from + s.sweep * to.at;
            return e;
        }
        const auto *arc = std::get_if<Arc>(&curve);
        // An arc that reaches its own end keeps the stored angle, free of rounding.
        const double last = arc && to.at == 1 ? arc->end : s.from + s.sweep * to.at;
        return Arc{s.centre, s.radius(), first, last, arc ? arc->fill : std::get<Circle>(curve).fill};
    }

    // The curve without the part from the first to the second place.
    Broken without(const Crossing &from, const Crossing &to) const {
        // What stays is one piece, from the second place round to the first, so `rest` is empty.
        if (closed) return {part(to, from), {}};
        Broken left;
        if (!atStart(from)) left.kept = part(start(), from);
        // When nothing stays before the gap, the piece behind it becomes `kept`, so `rest` is
        // never filled alone.
        if (!atEnd(to)) (left.kept ? left.rest : left.kept) = part(to, end());
        return left;
    }

    Shape curve;
    // For polylines, segment i starts at vertex i; partOf relies on this for widths.
    std::vector<Segment> all;
    bool closed = false;

private:
    Shape partOf(const Polyline &polyline, const Crossing &from, const Crossing &to) const {
        Polyline result;
        result.fill = polyline.fill;
        std::vector<Segment> smooth;
        const int count = int(all.size());
        // On a closed curve i may pass the count and wraps: 3.5 to 5.25 of 4 segments takes half
        // of segment 3, all of segment 0 and a quarter of segment 1.
        for (int i = int(from.at); i < to.at; ++i) {
            const double t0 = std::max(0.0, from.at - i), t1 = std::min(1.0, to.at - i);
            const Segment &s = all[std::size_t(i % count)];
            const Vertex &v = polyline.vertices[std::size_t(i % count)];
            // Cut points and corners are used as given, not computed again from t, so neighbouring
            // pieces meet exactly.
            const Point start = t0 > 0 ? from.point : s.a, stop = t1 < 1 ? to.point : s.b;
            // Slivers from a cut beside a corner are dropped. The length is checked too, because a
            // piece that bends back to its start has a short chord but is no sliver.
            if (distance(start, stop) <= close && s.length(t0, t1) <= close) continue;
            if (polyline.smooth) {
                smooth.push_back(s.part(t0, t1));
                smooth.back().a = start;
                smooth.back().b = stop;
                continue;
            }
            const float widening = v.endWidth - v.startWidth;
            // A bulge is the tangent of a quarter of the sweep: a half circle has 1, and half of
            // it tan(π/8) ≈ 0.414. Widths are interpolated: from 1 to 3, the part from 0.25 to 0.5
            // gets 1.5 and 2.
            result.vertices.push_back({start, s.kind == Segment::Round ? std::tan(s.sweep * (t1 - t0) / 4) : 0,
                                       v.startWidth + widening * float(t0), v.startWidth + widening * float(t1)});
        }
        if (polyline.smooth) { // its vertices alone would bend differently now
            result.vertices = polylineOf(smooth, false).vertices;
            return result;
        }
        // A vertex carries the bulge and widths of the segment that follows it, so the last one
        // needs only its point.
        result.vertices.push_back({to.point});
        return result;
    }

    double close = 0;
};

std::vector<Crossing> crossingsWith(const Shape &curve, std::span<const Shape> edges, Extend extend = Extend::None) {
    std::vector<Crossing> all;
    for (const Shape &edge : edges) {
        const auto some = crossings(curve, edge, extend);
        all.insert(all.end(), some.begin(), some.end());
    }
    // Each edge brings its own run of places; trim needs them in one order to find the neighbours
    // of the pick.
    std::sort(all.begin(), all.end(), [](const Crossing &l, const Crossing &r) { return l.at < r.at; });
    return all;
}

// The first crossing beyond the end (or the start) of a line, an arc or a part of an ellipse: with the edges as they
// are drawn, otherwise with where they would go on.
std::optional<Crossing> beyond(const Shape &piece, bool atStart, std::span<const Shape> edges) {
    const Segment s = segments(piece).front();
    const Point end = atStart ? s.a : s.b;
    // An extended arc is measured as a full circle from its start, so a quarter arc ends at 0.25
    // and everything above that is outside it.
    const double turn = s.kind == Segment::Straight ? 1 : s.sweep / (2 * pi); // place of the end on the whole curve
    const double close = 4 * closeness(s.box());
    for (const Extend how : {Extend::First, Extend::Both}) {
        std::optional<Crossing> best;
        for (const Crossing &c : crossingsWith(piece, edges, how)) {
            const bool outside = s.kind != Segment::Straight ? c.at > turn : atStart ? c.at < 0 : c.at > 1;
            // A crossing on the end itself would extend by nothing. The nearest one has the
            // smallest place when going on from the end, but the largest from the start: of -0.2
            // and -3 on a line, -0.2 wins.
            if (outside && distance(c.point, end) > close && (!best || (c.at < best->at) != atStart)) best = c;
        }
        if (best) return best;
    }
    return {};
}

} // namespace

Broken breakAt(const Shape &curve, Point first, Point second) {
    const Track track(curve);
    if (track.empty()) return {curve, {}};
    Crossing from = track.find(first), to = track.find(second);
    // Points closer than the tolerance become one place, so the curve is split without a tiny gap.
    if (track.same(from, to)) to = from;
    // Only open curves are put in order; on a closed one the order says which of the two parts
    // goes.
    if (!track.closed && to.at < from.at) std::swap(from, to);
    if (!track.closed && from.at == to.at && (track.atStart(from) || track.atEnd(from))) return {curve, {}};
    return track.without(from, to);
}

std::optional<Broken> trim(const Shape &curve, std::span<const Shape> edges, Point picked) {
    const Track track(curve);
    if (track.empty()) return {};
    // Crosses the track's own curve, not the one passed in, so that these places and those from
    // find() share one numbering.
    std::vector<Crossing> cuts = crossingsWith(track.curve, edges);
    std::erase_if(cuts, [&](const Crossing &c) { return !track.closed && (track.atStart(c) || track.atEnd(c)); });
    cuts.erase(
        std::unique(cuts.begin(), cuts.end(), [&](const Crossing &l, const Crossing &r) { return track.same(l, r); }),
        cuts.end());
    if (cuts.size() < (track.closed ? 2 : 1)) return {};
    const Crossing at = track.find(picked);
    // A pick exactly on a cut belongs to the piece behind it.
    const auto next = std::upper_bound(cuts.begin(), cuts.end(), at,
                                       [](const Crossing &l, const Crossing &r) { return l.at < r.at; });
    // Past the last cut or before the first, a closed curve wraps: with cuts at 0.5 and 2.5 and a
    // pick at 3.2, the part from 2.5 over the start to 0.5 goes. An open curve loses everything up
    // to its end there.
    const Crossing from = next != cuts.begin() ? next[-1] : track.closed ? cuts.back() : track.start();
    const Crossing to = next != cuts.end() ? *next : track.closed ? cuts.front() : track.end();
    return track.without(from, to);
}

std::optional<Shape> extend(const Shape &curve, std::span<const Shape> edges, Point picked) {
    const Track track(curve);
    if (track.empty() || track.closed) return {};
    const bool atStart = distance(picked, track.start().point) < distance(picked, track.end().point);
    if (const auto *line = std::get_if<Line>(&curve)) {
        const auto to = beyond(curve, atStart, edges);
        return !to ? std::nullopt
                   : std::optional<Shape>(atStart ? Line{to->point, line->end} : Line{line->start, to->point});
    }
    const auto *polyline = std::get_if<Polyline>(&track.curve);
    if (!polyline) {
        const auto to = beyond(curve, atStart, edges);
        if (!to) return {};
        Shape longer = curve;
        // For an arc from 0° to 90° met at 0.75, which is 270°, the end moves to 270°, or the
        // start moves back a quarter turn to -90°.
        const auto turn = [&](double &start, double &end) {
            if (atStart)
                start -= 2 * pi * (1 - to->at);
            else
                end = start + 2 * pi * to->at;
        };
        if (auto *arc = std::get_if<Arc>(&longer))
            turn(arc->start, arc->end);
        else if (auto *ellipse = std::get_if<Ellipse>(&longer))
            turn(ellipse->start, ellipse->end);
        return longer;
    }

    // The last segment of a polyline goes on as the line or arc that it is; a smooth curve straight ahead.
    Polyline longer = atStart ? std::get<Polyline>(reversed(*polyline)) : *polyline;
    // Extending at the start is done on the reversed curve, so the code below deals only with the
    // last vertex.
    const Segment last = atStart ? track.all.front().reversed() : track.all.back();
    const bool clockwise = last.sweep < 0;
    Shape piece = Line{last.a, last.b};
    // The tangent at the end, as a line that stops there, so that crossings ahead lie beyond 1.
    if (last.kind == Segment::Cubic) piece = Line{last.b - last.velocity(1), last.b};
    // Arcs run counter-clockwise, so a clockwise segment is turned round. The end that goes on is
    // then the arc's start, which is why beyond() is given `clockwise`.
    if (last.kind == Segment::Round)
        piece = clockwise ? Arc{last.centre, last.radius(), last.from + last.sweep, last.from}
                          : Arc{last.centre, last.radius(), last.from, last.from + last.sweep};
    const auto to = beyond(piece, clockwise, edges);
    if (!to) return {};
    if (last.kind == Segment::Cubic)
        longer.vertices.push_back({to->point});
    else
        longer.vertices.back().at = to->point;
    if (last.kind == Segment::Round) {
        // A clockwise quarter met at 0.75 grows from -90° by another -90° to -180°, a bulge of -1.
        const double sweep = clockwise ? last.sweep - 2 * pi * (1 - to->at) : 2 * pi * to->at;
        longer.vertices[longer.vertices.size() - 2].bulge = std::tan(sweep / 4);
    }
    // Turned back, so the result runs in the direction of the original.
    return atStart ? reversed(longer) : longer;
}

} // namespace engine::curves
