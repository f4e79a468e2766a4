// One curve kernel for lines, arcs, circles, ellipses, polylines with bulges, rectangles and smooth curves.
// Parameters run along the curve by length: 0 at its start, length(curve) at its end. Angles are radians.
// A shape that is no curve gives empty results, length 0, and is left as it is.
#pragma once

#include "document/entity.h"

#include <span>

namespace engine::curves {

inline constexpr double tolerance = 1e-9; // relative to the size of what is compared; see the functions

bool isCurve(const Shape &shape);
bool isClosed(const Shape &shape);
double length(const Shape &curve);
double area(const Shape &curve); // enclosed, of a curve seen as closed; always ≥ 0
Box box(const Shape &curve);
Point start(const Shape &curve);
Point end(const Shape &curve);
Point pointAt(const Shape &curve, double along);
double tangentAt(const Shape &curve, double along); // direction, 0 to 2π
struct Nearest {
    Point point;
    double along = 0, distance = 0;
};
std::optional<Nearest> nearest(const Shape &curve, Point to);
bool inside(const Shape &closed, Point point); // on the edge counts as inside

// Points along the curve so that no chord is farther than `error` from it; corners and ends exact.
std::vector<Point> sample(const Shape &curve, double error);
// Its straight pieces and arcs, in order; ellipses and smooth curves as short lines within `error`.
std::vector<Shape> pieces(const Shape &curve, double error = 0);
std::vector<Point> divide(const Shape &curve, int parts); // inner points and both ends; closed: `parts` points

enum class Extend { None = 0, First = 1, Both = 3 }; // extended: a line is infinite, an arc the full circle
// Each point once, touching ends count, a collinear overlap gives its two ends, sorted along the first.
std::vector<Point> intersections(const Shape &first, const Shape &second, Extend extend = Extend::None);
std::optional<Point> lineIntersection(Point a, Point b, Point c, Point d, bool extended = true); // of a–b and c–d

Shape transformed(const Shape &shape, const Transform &by); // any shape; a circle becomes an ellipse where it must
Shape reversed(const Shape &curve);                         // arcs stay as they are

// What lies between the two points goes. `rest` is empty when one part remains. Equal points only split.
// A closed curve opens: the part from the first to the second point, counter-clockwise on circles, goes.
struct Broken {
    std::optional<Shape> kept; // from the curve's start
    std::optional<Shape> rest;
};
Broken breakAt(const Shape &curve, Point first, Point second);
// Connected curves as one polyline, in any order and direction; empty when they do not connect.
std::optional<Polyline> join(std::span<const Shape> curves, double within = 0.001);
// One curve of the same kind on the side of `towards`; 0 gives a coincident copy; empty when nothing would remain.
std::optional<Shape> offset(const Shape &curve, double distance, Point towards);
// The piece that holds `picked`, between the crossings with the edges, goes. Empty when nothing crosses.
std::optional<Broken> trim(const Shape &curve, std::span<const Shape> edges, Point picked);
// The end nearer to `picked` goes on to the nearest of the edges; empty when it meets none.
std::optional<Shape> extend(const Shape &curve, std::span<const Shape> edges, Point picked);
// Vertices inside the box move; a curve that lies in it whole is moved.
Shape stretched(const Shape &shape, const Box &window, Point by);
struct Fillet {
    Shape first, second;
    std::optional<Arc> arc; // none for radius 0: a corner
};
std::optional<Fillet> fillet(const Shape &first, Point pickedFirst, const Shape &second, Point pickedSecond, double radius);

std::optional<Circle> circleThrough(Point a, Point b, Point c);
std::optional<Arc> arcThrough(Point start, Point middle, Point end);
double bulge(Point start, Point middle, Point end); // of the arc from start over middle to end; 0 when straight
std::optional<Arc> arcOf(Point start, Point end, double bulge); // of one polyline segment; empty when straight

// The visible area of hatch loops: own areas joined, then all cut-outs taken away, however they overlap.
// Rings without bulges, outer ones counter-clockwise, holes clockwise.
using Rings = std::vector<std::vector<Point>>;
Rings visible(std::span<const Loop> loops, double error);
double area(const Rings &rings);

} // namespace engine::curves
