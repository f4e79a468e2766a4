/*
 * Converts splines to polylines and smooth polylines to splines. splineOf() writes each piece as a
 * cubic with its own four control points and threefold knots, and ours() recognizes just that
 * layout by building it anew, so the two have to change together. polylineFrom() checks the
 * numbers, tries ours() and otherwise halves each knot span until points from pointAt() lie close
 * enough to the chords or a limit is reached.
 */
#include "files/exchange/splines.h"

#include "geometry/segment.h"

#include <array>

namespace engine::files {
namespace {

constexpr int highestDegree = 15;

// The point at t, which lies between knots[span] and knots[span + 1] (de Boor's scheme, with weights as a fourth
// value).
Point pointAt(const Spline &s, std::size_t span, double t) {
    // Needs degree <= span < controls.size() and at least degree + 1 more knots than control
    // points. polylineFrom() checks this first, and also that the degree fits this array.
    std::array<std::array<double, 4>, highestDegree + 1> p;
    const std::size_t degree = std::size_t(s.degree);
    for (std::size_t i = 0; i <= degree; ++i) {
        const std::size_t at = span - degree + i;
        const double w = s.weights.empty() ? 1 : s.weights[at];
        p[i] = {s.controls[at].x * w, s.controls[at].y * w, s.controls[at].z * w, w};
    }
    // i runs down, because p[i] needs p[i - 1] as the round before left it. With degree 1, knots 0
    // 0 1 1, span 1 and t 0.25 the share is 0.25, so without weights the point is a quarter of the
    // way along.
    for (std::size_t round = 1; round <= degree; ++round)
        for (std::size_t i = degree; i >= round; --i) {
            const double from = s.knots[span - degree + i], to = s.knots[span + 1 + i - round];
            const double share = to > from ? (t - from) / (to - from) : 0;
            for (std::size_t k = 0; k < 4; ++k)
                p[i][k] = p[i - 1][k] * (1 - share) + p[i][k] * share;
        }
    const auto &[x, y, z, w] = p[degree];
    return w == 0 ? Point{x, y, z} : Point{x / w, y / w, z / w};
}

} // namespace

// Our curve through the same points, when this is one.
static std::optional<Polyline> ours(const Spline &s) {
    if (s.degree != 3 || !s.weights.empty()) return {};
    std::vector<Point> points = s.fits;
    if (points.empty()) { // DWG does not hold them: they are where the pieces meet
        // Seven control points give points 0, 3 and 6; in a closed curve the last repeats the
        // first and goes.
        for (std::size_t i = 0; i < s.controls.size(); i += 3)
            points.push_back(s.controls[i]);
        if (s.closed && !points.empty()) points.pop_back();
    }
    if (points.size() < 3) return {};
    Polyline through;
    through.closed = s.closed;
    through.smooth = true;
    for (const Point &p : points)
        through.vertices.push_back({p});
    const std::vector<Point> own = splineOf(through).controls;
    const double near = 1e-6 * (length(points[0]) + distance(points[0], points[1]));
    const bool same = std::equal(own.begin(), own.end(), s.controls.begin(), s.controls.end(),
                                 [&](Point a, Point b) { return distance(a, b) <= near; });
    return same ? std::optional(through) : std::nullopt;
}

Polyline polylineFrom(const Spline &s) {
    Polyline line;
    line.closed = s.closed;
    const std::size_t degree = std::size_t(std::max(0, s.degree)), count = s.controls.size();
    const bool valid = degree >= 1 && degree <= highestDegree && count > degree &&
                       s.knots.size() >= count + degree + 1 && (s.weights.empty() || s.weights.size() == count) &&
                       std::is_sorted(s.knots.begin(), s.knots.end());
    if (!valid) {
        line.smooth = true;
        for (const Point &p : s.fits)
            line.vertices.push_back({p});
        return line;
    }
    if (std::optional<Polyline> known = ours(s)) return *std::move(known);
    Box box;
    for (const Point &p : s.controls)
        box.add(p);
    const double error = 1e-4 * std::hypot(box.width(), box.height());
    const std::size_t most = 2000 + 20 * count; // a curve that is drawn by hand stays far below
    // Adds the points after a, up to and with b, in order. Each span is cut into at least 4 pieces
    // and at most 512 (depth 2 and 9); once `most` points are there, only the first two rounds of
    // cuts are still made.
    const auto halve = [&](const auto &again, std::size_t span, double t0, Point a, double t1, Point b,
                           int depth) -> void {
        const double middle = (t0 + t1) / 2;
        const Point p = pointAt(s, span, middle);
        // two looks, so that an S does not pass for a line
        const Point q = pointAt(s, span, t0 + (t1 - t0) * 0.3);
        const auto off = [&](Point r) { return std::abs(cross(b - a, r - a)) / std::max(distance(a, b), 1e-300); };
        if (depth < 2 || (depth < 9 && line.vertices.size() < most && (off(p) > error || off(q) > error))) {
            again(again, span, t0, a, middle, p, depth + 1);
            again(again, span, middle, p, t1, b, depth + 1);
        } else {
            line.vertices.push_back({b});
        }
    };
    for (std::size_t span = degree; span < count; ++span) {
        const double from = s.knots[span], to = s.knots[span + 1];
        // Repeated knots enclose no piece: of 0 0 0 0 1 1 1 2 2 2 2 with degree 3, spans 3 and 6
        // are drawn, 4 and 5 skipped.
        if (!(to > from)) continue;
        const Point a = pointAt(s, span, from), b = pointAt(s, span, to);
        if (line.vertices.empty()) line.vertices.push_back({a});
        if (degree == 1)
            line.vertices.push_back({b});
        else
            halve(halve, span, from, a, to, b, 0);
    }
    if (s.closed && line.vertices.size() > 2 && distance(line.vertices.front().at, line.vertices.back().at) <= error)
        line.vertices.pop_back();
    return line;
}

Spline splineOf(const Polyline &smooth) {
    Spline s;
    s.closed = smooth.closed;
    for (const Vertex &v : smooth.vertices)
        s.fits.push_back(v.at);
    double t = 0;
    s.knots.push_back(0);
    for (const curves::Segment &piece : curves::segments(smooth)) {
        // a + ut + vt² + wt³ by its four control points
        const bool cubic = piece.kind == curves::Segment::Cubic;
        // A straight piece from (0, 0) to (3, 0) gets u = (3, 0) and v = 0, thus inner control
        // points at (1, 0) and (2, 0).
        const Point u = cubic ? piece.u : piece.b - piece.a, v = cubic ? piece.v : Point(), end = piece.b;
        // A piece starts where the last one ended, so n pieces have 3n + 1 control points. With
        // the four knots at the end there are 3n + 5 knots, as degree 3 asks for.
        if (s.controls.empty()) s.controls.push_back(piece.a);
        s.controls.push_back(piece.a + u * (1. / 3));
        s.controls.push_back(piece.a + u * (2. / 3) + v * (1. / 3));
        s.controls.push_back(end);
        s.knots.insert(s.knots.end(), 3, t);
        ++t;
    }
    s.knots.insert(s.knots.end(), 4, t);
    return s;
}

} // namespace engine::files
