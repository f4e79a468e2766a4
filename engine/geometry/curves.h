// One curve kernel for lines, arcs, circles, ellipses, polylines with bulges, rectangles and smooth curves.
// Parameters run along the curve by length: 0 at its start, length(curve) at its end. Angles are radians.
// A shape that is no curve gives empty results, length 0, and is left as it is; so do parts that are not finite.
// An arc whose two angles are the same is the full circle. What a smooth curve is stands in smooth.cpp.
#pragma once

#include "document/entity.h"

#include <span>

namespace engine::curves {

bool isCurve(const Shape &shape);
bool isClosed(const Shape &shape);
double length(const Shape &curve);
double area(const Shape &curve); // enclosed, of a curve seen as closed; always ≥ 0
Box box(const Shape &curve);
Point start(const Shape &curve);
Point end(const Shape &curve);
Point pointAt(const Shape &curve, double along);
Point middle(const Shape &curve);
double tangentAt(const Shape &curve, double along); // direction, 0 to 2π; at a corner that of what follows
struct Nearest {
    Point point;
    double along = 0, distance = 0;
};
std::optional<Nearest> nearest(const Shape &curve, Point to);
bool inside(const Shape &closed, Point point); // on the edge counts as inside
Polyline ring(std::span<const Point> corners); // closed
Polyline path(std::span<const Point> points);  // open

// Points along the curve so that no chord is farther than `error` from it; corners and ends exact. Closed curves come
// back to their first point.
std::vector<Point> sample(const Shape &curve, double error);
// Its straight pieces and arcs, in order; ellipses and smooth curves as short lines.
std::vector<Shape> pieces(const Shape &curve);
std::vector<Point> divide(const Shape &curve, int parts); // inner points and both ends; closed: `parts` points

enum class Extend { None = 0, First = 1, Both = 3 }; // extended: a line is infinite, an arc the full circle
// Each point once, touching ends count (and come back exactly as they are stored), an overlap gives its two ends,
// sorted along the first: an extended line from behind its start, an arc or circle from its start angle. Closed curves
// that coincide all around have no ends. Lines that coincide when both are extended give what they share as drawn.
std::vector<Point> intersections(const Shape &first, const Shape &second, Extend extend = Extend::None);
// Where the endless lines through a–b and c–d cross.
std::optional<Point> lineIntersection(Point a, Point b, Point c, Point d);

Shape transformed(const Shape &shape, const Transform &by); // any shape; a circle becomes an ellipse where it must
Shape reversed(const Shape &curve);                         // arcs stay as they are

// Removes the part between the two points; points beside the curve count as the nearest on it. `rest` is empty when one
// part remains, both when none does. Equal points only split. A closed curve opens: the part from the first to the
// second point goes, counter-clockwise on circles. A smooth curve leaves polylines with bulges that run where it ran.
struct Broken {
    std::optional<Shape> kept; // from the curve's start
    std::optional<Shape> rest;
};
Broken breakAt(const Shape &curve, Point first, Point second);
// Connected curves as one polyline, in any order and direction; empty when an end lies farther than 0.001 from the
// next.
std::optional<Polyline> join(std::span<const Shape> curves);
// A parallel curve of the same kind on the side of `towards`; 0 gives a coincident copy; empty when nothing would
// remain. A polyline's has a vertex for each of its vertices, unless some must go because there is no room for them. A
// smooth one may get more, or bulges in place of the smooth curve where it bends too tightly.
std::optional<Shape> offset(const Shape &curve, double distance, Point towards);
// The piece that holds `picked`, between the crossings with the edges, goes. Empty when nothing crosses: an edge that
// only touches an end cuts nothing, and a closed curve needs two crossings.
std::optional<Broken> trim(const Shape &curve, std::span<const Shape> edges, Point picked);
// The end nearer to `picked` goes on to the nearest of the edges, or to where they would go on themselves when it meets
// none of them; empty when there is nothing to meet.
std::optional<Shape> extend(const Shape &curve, std::span<const Shape> edges, Point picked);
// Ends and vertices inside the window move. What has none (circles, texts, inserts) moves when its centre or anchor is
// inside. A window at an angle stands upright in the drawing as `upright` turns it.
Shape stretched(const Shape &shape, const Box &window, Point by, const Transform &upright = {});
// Two lines or arcs cut or extended to an arc between them; what was picked of each stays.
struct Fillet {
    Shape first, second;
    std::optional<Arc> arc; // none for radius 0: a corner
};
std::optional<Fillet> fillet(const Shape &first, Point pickedFirst, const Shape &second, Point pickedSecond,
                             double radius);
// The corner between two straight segments of a polyline or rectangle that are picked on either side of it. Empty where
// there is no room for the arc.
std::optional<Polyline> rounded(const Shape &line, Point pickedFirst, Point pickedSecond, double radius);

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
