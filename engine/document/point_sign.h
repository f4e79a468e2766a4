// The twenty signs with which a drawing shows its points.
#pragma once

#include "document/tables.h"

namespace engine {

// About the origin, y upwards, each a line of points or a single dot; the square of a sign has sides of 1. A mark,
// which has a size of its own, is a cross where the drawing's points are mere dots or not shown at all.
const std::vector<std::vector<Point>> &pointSign(const Settings &settings, const PointMark &mark);
// In drawing units. unitsPerMm: as in Document; 0: what has its size on paper or screen has none.
double signSize(const Settings &settings, const PointMark &mark, double unitsPerMm);

} // namespace engine
