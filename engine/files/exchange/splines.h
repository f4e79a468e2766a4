// Splines of other programs as polylines, and our smooth curves as splines.
#pragma once

#include "document/entity.h"

namespace engine::files {

struct Spline {
    int degree = 3;
    bool closed = false;
    std::vector<double> knots{}, weights{}; // weights: none, or one for each control point
    std::vector<Point> controls{}, fits{};  // fits: the points that it was drawn through
};
// Points close to the curve; fits alone give a smooth polyline. Empty when the numbers make no curve.
Polyline polylineFrom(const Spline &spline);
Spline splineOf(const Polyline &smooth);

} // namespace engine::files
