// Cuts a line into the dashes, dots and marks of a line type, running on around its corners and curves.
#pragma once

#include <QPointF>
#include <QRectF>
#include <functional>
#include <span>
#include <vector>

namespace engine {

struct Dashes {
    std::vector<double> lengths; // above 0 a dash, below 0 a gap, 0 a dot
    double period() const;
};

// Only what lies in `area` is put out. An open line begins and ends with a dash, a closed one has whole periods;
// one that is shorter than a period stays whole.
// mark: the end of an element, with the direction of the line there; called only for elements in `marks`.
void cutIntoDashes(std::span<const QPointF> line, const Dashes &dashes, const QRectF &area,
                   const std::function<void(std::span<const QPointF>)> &dash, std::span<const int> marks = {},
                   const std::function<void(int element, QPointF at, QPointF direction)> &mark = {});

} // namespace engine
