// Fills areas with parallel lines. Everything is in device pixels.
#pragma once

#include <QPointF>
#include <QRectF>
#include <functional>
#include <vector>

namespace engine {

inline constexpr double fixedSpacing = 8 * 25.4 / 96; // mm between the lines of the fixed patterns

using DeviceRings = std::vector<std::vector<QPointF>>;

// Endless parallel lines: one through `origin`, the next ones `step` away, dashes counted from there.
struct HatchLines {
    QPointF origin, direction, step; // direction: one drawing unit along the line
    std::vector<double> dashes;      // drawing units, as in a pattern: above 0 drawn, below 0 a gap, 0 a dot
    double cover() const;            // the part of the area that lines of one pixel take; above 1 when they overlap
};

// The parts inside the rings, of what is to be seen. The rings must not cross: what lies in an odd number of them is
// filled.
void hatch(const DeviceRings &rings, const HatchLines &lines, const QRectF &area,
           const std::function<void(QPointF, QPointF)> &put);

} // namespace engine
