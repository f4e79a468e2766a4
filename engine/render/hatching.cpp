/*
 * Cuts a family of parallel lines at the edges of rings and hands the pieces, dash by dash, to a
 * callback. hatch() turns points into a line number and a distance along that line, so an edge's
 * crossings are interpolations at whole line numbers. Sorted by line and then by distance, the
 * crossings pair up as entry and exit, which gives the odd-even filling. cover() stands apart and
 * estimates from the same HatchLines how dense the result would be.
 */
#include "render/hatching.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {
double cross(QPointF a, QPointF b) {
    return a.x() * b.y() - a.y() * b.x();
}
} // namespace

// With direction (2, 0), step (0, 4) and dashes {3, -1}, a unit is 2 pixels, 6 of 8 pixels are
// drawn and the lines are 4 pixels apart: 0.75 / 4 = 0.1875.
double HatchLines::cover() const {
    const double unit = std::hypot(direction.x(), direction.y());
    double drawn = 0, period = 0;
    for (const double dash : dashes) {
        period += std::abs(dash) * unit;
        if (dash >= 0) drawn += std::max(dash * unit, 1.0);
    }
    const double spacing = std::abs(cross(step, direction)) / unit;
    if (spacing < 0.02) return INFINITY; // too many to draw, however rare their dashes
    return (period > 0 ? std::min(drawn / period, 1.0) : 1) / spacing;
}

void hatch(const DeviceRings &rings, const HatchLines &lines, const QRectF &area,
           const std::function<void(QPointF, QPointF)> &put) {
    const double det = cross(lines.step, lines.direction);
    if (det == 0 || !std::isfinite(det)) return;
    // Seen from the lines, a point is on line number `row`, `along` units from where that one starts.
    struct Place {
        double row, along;
    };
    // Solves p = origin + row * step + along * direction for the two factors.
    const auto place = [&](QPointF p) {
        const QPointF from = p - lines.origin;
        return Place{cross(from, lines.direction) / det, -cross(from, lines.step) / det};
    };
    double rowMin = INFINITY, rowMax = -INFINITY, alongMin = INFINITY, alongMax = -INFINITY;
    for (const QPointF corner : {area.topLeft(), area.topRight(), area.bottomRight(), area.bottomLeft()}) {
        const Place at = place(corner);
        rowMin = std::min(rowMin, at.row), rowMax = std::max(rowMax, at.row);
        alongMin = std::min(alongMin, at.along), alongMax = std::max(alongMax, at.along);
    }
    constexpr double last = 1e15; // beyond it numbers have no next one
    // Near such numbers `++row` would no longer change the row, and the loop below would not end.
    if (!(std::max(-rowMin, rowMax) < last)) return;

    struct Crossing {
        double row, along;
        bool operator<(const Crossing &other) const { return row != other.row ? row < other.row : along < other.along; }
    };
    std::vector<Crossing> crossings;
    for (const std::vector<QPointF> &ring : rings) {
        if (ring.size() < 3) continue;
        Place a = place(ring.back());
        for (const QPointF &vertex : ring) {
            const Place b = place(vertex);
            // Rows from the lower end up to, but without, the upper one: a corner counts once.
            const double low = std::max(std::ceil(std::min(a.row, b.row)), std::ceil(rowMin));
            // Edges from row 1 to 3 and on to 5 give rows 1, 2 and 3, 4. An edge along a row gives
            // none, so the division below never meets equal rows.
            const double high = std::min(std::ceil(std::max(a.row, b.row)) - 1, std::floor(rowMax));
            for (double row = low; row <= high; ++row)
                crossings.push_back({row, a.along + (b.along - a.along) * (row - a.row) / (b.row - a.row)});
            a = b;
        }
    }
    std::sort(crossings.begin(), crossings.end());

    double period = 0;
    for (const double dash : lines.dashes)
        period += std::abs(dash);
    const double pixel = 1 / std::hypot(lines.direction.x(), lines.direction.y());
    for (std::size_t i = 0; i + 1 < crossings.size(); i += 2) {
        const double row = crossings[i].row;
        const double from = std::max(crossings[i].along, alongMin), to = std::min(crossings[i + 1].along, alongMax);
        if (from > to) continue;
        const QPointF start = lines.origin + lines.step * row;
        const auto line = [&](double a, double b) { put(start + lines.direction * a, start + lines.direction * b); };
        // Drawn solid: lines without dashes, patterns of at most two pixels, and places so far out
        // that adding a period would be lost in rounding.
        if (period <= 2 * pixel || std::max(-from, to) > last * period) {
            line(from, to);
            continue;
        }
        // Starts at a whole number of periods, so that the dashes of a line keep their places
        // whatever ring it enters. With a period of 4 and `from` at 7, it begins at 4.
        for (double begin = std::floor(from / period) * period; begin < to; begin += period) {
            double at = begin;
            for (const double dash : lines.dashes) {
                const double end = at + std::abs(dash);
                if (dash >= 0 && end >= from && at <= to) line(std::max(at, from), std::min(end, to));
                at = end;
            }
        }
    }
}

} // namespace engine
