// Segments: the smooth stretches that every curve is made of.
#include "geometry/segment.h"

namespace engine::curves {

namespace {

// A flatter arc would bend less than the rounding errors of its far centre: it counts as straight.
constexpr double flatBulge = 1e-8;
constexpr int mostSteps = 100'000;

int countSteps(double wanted) {
    return wanted >= 1 ? int(std::min(std::ceil(wanted), double(mostSteps))) : 1;
}

// ∫ of the speed with five nodes, halved until two halves agree with the whole.
double gauss(const Segment &s, double from, double to) {
    constexpr double node[] = {0, 0.5384693101056831, 0.9061798459386640};
    constexpr double weight[] = {0.5688888888888889, 0.4786286704993665, 0.2369268850561891};
    const double middle = (from + to) / 2, half = (to - from) / 2;
    double sum = weight[0] * length(s.velocity(middle));
    for (int i = 1; i < 3; ++i)
        sum += weight[i] * (length(s.velocity(middle - half * node[i])) + length(s.velocity(middle + half * node[i])));
    return sum * half;
}
double integrate(const Segment &s, double from, double to, double whole, int depth) {
    const double middle = (from + to) / 2, left = gauss(s, from, middle), right = gauss(s, middle, to);
    if (depth == 0 || !(std::abs(left + right - whole) > 1e-13 * std::abs(whole))) return left + right;
    return integrate(s, from, middle, left, depth - 1) + integrate(s, middle, to, right, depth - 1);
}

} // namespace

double sweepOf(double start, double end) {
    const double sweep = normalAngle(end - start), rounding = 1e-12;
    return sweep > rounding && sweep < 2 * pi - rounding ? sweep : 2 * pi;
}

Segment Segment::arc(Point centre, double radius, double start, double sweep) {
    Segment s;
    s.kind = Round;
    s.centre = centre;
    s.u = {radius, 0};
    s.v = {0, radius};
    s.from = start;
    s.sweep = sweep;
    s.ring = std::abs(sweep) >= 2 * pi;
    s.a = polar(centre, start, radius);
    s.b = s.ring ? s.a : polar(centre, start + sweep, radius);
    return s;
}

Segment Segment::bulged(Point a, Point b, double bulge) {
    if (!(std::abs(bulge) > flatBulge)) return line(a, b);
    Segment s;
    s.kind = Round;
    s.a = a;
    s.b = b;
    const Point chord = b - a;
    const double off = (1 / bulge - bulge) / 4; // from the middle of the chord to the centre, in chords
    s.centre = {a.x + chord.x / 2 - chord.y * off, a.y + chord.y / 2 + chord.x * off, a.z};
    const double radius = engine::length(chord) * (1 + bulge * bulge) / (4 * std::abs(bulge));
    s.u = {radius, 0};
    s.v = {0, radius};
    s.from = angle(s.centre, a);
    s.sweep = 4 * std::atan(bulge);
    return s;
}

Segment Segment::ellipse(const Ellipse &e) {
    Segment s;
    s.kind = Elliptic;
    s.centre = e.centre;
    const double cosine = std::cos(e.rotation), sine = std::sin(e.rotation);
    s.u = {e.major * cosine, e.major * sine};
    s.v = {-e.minor * sine, e.minor * cosine};
    s.from = e.start;
    s.sweep = sweepOf(e.start, e.end);
    s.ring = s.sweep >= 2 * pi;
    s.a = s.centre + s.u * std::cos(s.from) + s.v * std::sin(s.from);
    s.b = s.ring ? s.a : s.centre + s.u * std::cos(s.from + s.sweep) + s.v * std::sin(s.from + s.sweep);
    return s;
}

Point Segment::at(double t) const {
    if (t == 0) return a;
    if (t == 1) return b;
    Point p;
    if (kind == Straight) {
        p = t < 0.5 ? a + (b - a) * t : b - (b - a) * (1 - t);
    } else if (kind == Cubic) {
        p = a + (u + (v + w * t) * t) * t;
    } else {
        const double angle = from + sweep * t;
        p = centre + u * std::cos(angle) + v * std::sin(angle);
    }
    p.z = a.z + (b.z - a.z) * t;
    return p;
}

Point Segment::velocity(double t) const {
    if (kind == Straight) return b - a;
    if (kind == Cubic) return u + (v * 2 + w * (3 * t)) * t;
    const double angle = from + sweep * t;
    return (v * std::cos(angle) - u * std::sin(angle)) * sweep;
}

Point Segment::acceleration(double t) const {
    if (kind == Straight) return {};
    if (kind == Cubic) return v * 2 + w * (6 * t);
    return (centre - at(t)) * (sweep * sweep);
}

std::vector<double> Segment::stops() const {
    std::vector<double> result{0};
    const auto split = [&](const auto &again, double lo, double hi, int depth) -> void {
        const double middle = (lo + hi) / 2;
        const double change = std::max(engine::length(acceleration(lo)), engine::length(acceleration(hi))) * (hi - lo);
        if (depth > 0 && change > engine::length(velocity(middle)) / 2) {
            again(again, lo, middle, depth - 1);
            again(again, middle, hi, depth - 1);
        } else {
            result.push_back(hi);
        }
    };
    split(split, 0, 0.5, 14);
    split(split, 0.5, 1, 14);
    return result;
}

double Segment::length(double t0, double t1) const {
    if (kind == Straight) return distance(a, b) * (t1 - t0);
    if (kind == Round) return radius() * std::abs(sweep) * (t1 - t0);
    // An even number of equal parts, so that the sharp ends of a thin ellipse fall between them.
    const int parts = kind == Cubic ? 2 : std::max(1, int(std::ceil(std::abs(sweep) / (pi / 4))));
    double sum = 0;
    for (int i = 0; i < parts; ++i) {
        const double lo = t0 + (t1 - t0) * i / parts, hi = t0 + (t1 - t0) * (i + 1) / parts;
        sum += integrate(*this, lo, hi, gauss(*this, lo, hi), 12);
    }
    return sum;
}

double Segment::whereLength(double along) const {
    const double whole = length();
    if (!(along > 0) || !(whole > 0)) return 0;
    if (along >= whole) return 1;
    if (!free()) return along / whole;
    double lo = 0, hi = 1, t = along / whole;
    for (int i = 0; i < 60 && hi - lo > 1e-16; ++i) {
        const double over = length(0, t) - along;
        (over > 0 ? hi : lo) = t;
        if (std::abs(over) <= 1e-15 * whole) break;
        t -= over / engine::length(velocity(t));
        if (!(t > lo && t < hi)) t = (lo + hi) / 2;
    }
    return t;
}

double Segment::turned(double angle) const {
    return normalAngle(sweep < 0 ? from - angle : angle - from);
}

Box Segment::roundBox() const {
    Box box(a, b);
    if (kind == Cubic) {
        const auto extremes = [&](double c1, double c2, double c3) { // of c1 t + c2 t² + c3 t³
            const double root = std::sqrt(c2 * c2 - 3 * c1 * c3);    // NaN when there is none
            const double q = -(c2 + std::copysign(root, c2));
            for (const double t : {q / (3 * c3), c1 / q})
                if (t > 0 && t < 1) box.add(at(t));
        };
        extremes(u.x, v.x, w.x);
        extremes(u.y, v.y, w.y);
        return box;
    }
    const double width = std::hypot(u.x, v.x), height = std::hypot(u.y, v.y);
    const double right = std::atan2(v.x, u.x), top = std::atan2(v.y, u.y), run = std::abs(sweep);
    if (turned(right) <= run) box.max.x = std::max(box.max.x, centre.x + width);
    if (turned(right + pi) <= run) box.min.x = std::min(box.min.x, centre.x - width);
    if (turned(top) <= run) box.max.y = std::max(box.max.y, centre.y + height);
    if (turned(top + pi) <= run) box.min.y = std::min(box.min.y, centre.y - height);
    return box;
}

int Segment::steps(double error) const {
    if (kind == Straight) return 1;
    if (kind == Cubic) { // a chord over a step h is off by at most h²/8 of the greatest acceleration
        const double most = std::max(engine::length(v * 2), engine::length(v * 2 + w * 6));
        return countSteps(std::sqrt(most / (8 * error)));
    }
    const double least = std::abs(sweep) / (pi / 2); // a tiny circle is still drawn as a square
    const double widest = std::max(engine::length(u), engine::length(v));
    return countSteps(
        std::max(least - 1e-9, error < widest ? std::abs(sweep) / (2 * std::acos(1 - error / widest)) : 0));
}

double Segment::sector() const {
    if (kind == Straight) return 0;
    if (kind == Cubic) { // ½ ∫ p × p' over the curve, less the triangle under the chord, which starts at the origin
        const double whole = cross(u, v) / 3 + cross(u, w) / 2 + cross(v, w) / 5;
        return whole / 2;
    }
    return cross(u, v) / 2 * (sweep - std::sin(sweep));
}

Segment Segment::part(double t0, double t1) const {
    Segment s = *this;
    s.a = at(t0);
    s.b = at(t1);
    s.ring = s.before = s.after = false;
    const double run = t1 - t0;
    if (kind == Cubic) {
        s.u = (u + (v * 2 + w * (3 * t0)) * t0) * run;
        s.v = (v + w * (3 * t0)) * (run * run);
        s.w = w * (run * run * run);
    } else {
        s.from = from + sweep * t0;
        s.sweep = sweep * run;
    }
    return s;
}

Segment Segment::reversed() const {
    Segment s = *this;
    std::swap(s.a, s.b);
    std::swap(s.before, s.after);
    if (kind == Cubic) {
        s.u = (u + v * 2 + w * 3) * -1;
        s.v = v + w * 3;
        s.w = w * -1;
    } else {
        s.from = from + sweep;
        s.sweep = -sweep;
    }
    return s;
}

Segment::Near Segment::nearest(Point to) const {
    if (free()) return nearestFree(to);
    double t = 0;
    if (kind == Straight) {
        const Point run = b - a;
        const double square = dot(run, run);
        t = square > 0 ? dot(to - a, run) / square : 0;
        if (t < 0 && !before) t = 0;
        if (t > 1 && !after) t = 1;
    } else {
        const double run = std::abs(sweep), angle = turned(engine::angle(centre, to));
        if (ring || angle <= run)
            t = run > 0 ? angle / run : 0;
        else
            t = distance(to, a) <= distance(to, b) ? 0 : 1;
    }
    Point p = at(t);
    if (kind == Round && t > 0 && t < 1) { // straight out from the centre: more exact than the angle
        const double far = distance(centre, to);
        if (far > 0)
            p = {centre.x + (to.x - centre.x) * (radius() / far), centre.y + (to.y - centre.y) * (radius() / far), p.z};
    }
    return {t, distance(p, to), p};
}

// Where the way to the point is square to the curve it is nearest or farthest.
Segment::Near Segment::nearestFree(Point to) const {
    const auto slope = [&](double t) { return dot(at(t) - to, velocity(t)); };
    Near best;
    const auto use = [&](double t) {
        const Point p = at(t);
        if (const double far = distance(p, to); far < best.distance) best = {t, far, p};
    };
    use(0);
    double last = 0, lastSlope = slope(0);
    for (const double next : stops()) {
        if (next == 0) continue;
        use(next);
        const double nextSlope = slope(next);
        if (lastSlope < 0 && nextSlope > 0) use(turningPoint(slope, last, next));
        last = next;
        lastSlope = nextSlope;
    }
    return best;
}

double Segment::side(Point of) const {
    switch (kind) {
    case Straight: {
        const Point run = b - a;
        const double far = engine::length(run);
        return far > 0 ? cross(run, of - a) / far : distance(a, of);
    }
    case Round:
        return distance(centre, of) - radius();
    case Elliptic: {
        const Point p = of - centre;
        const double uu = dot(u, u), vv = dot(v, v), x = dot(p, u) / uu, y = dot(p, v) / vv;
        const double q = std::hypot(x, y), steep = std::sqrt(x * x / uu + y * y / vv);
        return steep > 0 ? (q - 1) * q / steep : -std::sqrt(std::min(uu, vv));
    }
    case Cubic: {
        const Near n = nearest(of);
        return cross(velocity(n.t), of - n.point) < 0 ? -n.distance : n.distance;
    }
    }
    return 0;
}

Polyline outline(const Rectangle &r) {
    const double cosine = std::cos(r.rotation), sine = std::sin(r.rotation);
    const Point along{r.width * cosine, r.width * sine}, up{-r.height * sine, r.height * cosine};
    Polyline line = ring(std::array{r.corner, r.corner + along, r.corner + along + up, r.corner + up});
    line.fill = r.fill;
    return line;
}

std::vector<Segment> segments(const Shape &curve) {
    std::vector<Segment> all;
    eachSegment(curve, [&](const Segment &s) { all.push_back(s); });
    return all;
}

} // namespace engine::curves
