// Lines, arcs and all other curves, and faces that are drawn as lines.
#include "files/dxf/foreign.h"
#include "files/dxf/reading.h"
#include "files/exchange/codes.h"
#include "files/exchange/hatches.h"
#include "files/exchange/splines.h"

namespace engine::files::dxf {

void readLine(const Object &o, Reading &, Shapes &out) {
    const Groups g = o;
    out.push_back(Line{g.point(10), g.point(11)});
}

void readArc(const Object &o, Reading &, Shapes &out) {
    const Groups g = o;
    const double start = g.angle(50), end = g.angle(51);
    // Keeps the end behind the start: from 270 to 90 degrees the end becomes 450. Equal angles
    // give a full turn.
    out.push_back(Arc{g.point(10), g.real(40), start, end > start ? end : end + 2 * pi});
}

void readCircle(const Object &o, Reading &, Shapes &out) {
    const Groups g = o;
    out.push_back(Circle{g.point(10), g.real(40)});
}

void readEllipse(const Object &o, Reading &, Shapes &out) {
    const Groups g = o;
    const Point axis = g.point(11, {1, 0});
    // Group 11 is the long axis as seen from the centre, and 40 the ratio of the short one to it:
    // axis (3, 4) with ratio 0.5 gives the radii 5 and 2.5.
    Ellipse ellipse{g.point(10),     length(axis), length(axis) * g.real(40, 1),
                    angle({}, axis), g.real(41),   g.real(42, 2 * pi)};
    if (g.point(210, {0, 0, 1}).z < 0) { // seen from below: the other way round
        // Mirroring turns the direction round, so the ends change places as well as signs: 0 to 90
        // degrees becomes -90 to 0, and the end stays behind the start.
        std::swap(ellipse.start, ellipse.end);
        ellipse.start = -ellipse.start;
        ellipse.end = -ellipse.end;
    }
    // A whole turn, with 1e-9 left for rounding, is set to exact limits before the angles are
    // normalised, so that it isn't treated as a mere difference of angles.
    if (ellipse.end - ellipse.start >= 2 * pi - 1e-9) {
        ellipse.start = 0;
        ellipse.end = 2 * pi;
    } else {
        ellipse.start = normalAngle(ellipse.start);
        // Measured from the start as just normalised; the old end no longer fits it.
        ellipse.end = ellipse.start + normalAngle(ellipse.end - ellipse.start);
    }
    out.push_back(ellipse);
}

void readPoint(const Object &o, Reading &, Shapes &out) {
    out.push_back(PointMark{Groups(o).point(10)});
}

void readLightPolyline(const Object &o, Reading &, Shapes &out) {
    const Groups g = o;
    const double elevation = g.real(38), width = g.real(43);
    Polyline line;
    line.closed = g.integer(70) & 1;
    // A vertex begins with its 10. Without widths of its own it takes the common one from 43, and
    // the height always comes from 38.
    g.each(10, [&](const Groups &vertex) {
        line.vertices.push_back({{vertex.real(10), vertex.real(20), elevation},
                                 vertex.real(42),
                                 float(vertex.real(40, width)),
                                 float(vertex.real(41, width))});
    });
    if (!line.vertices.empty()) out.push_back(std::move(line));
}

void readSpline(const Object &o, Reading &reading, Shapes &out) {
    const Groups g = o.part("AcDbSpline"); // a helix has more of its own
    const Spline spline{.degree = std::clamp(g.integer(71, 3), 0, 100),
                        .closed = bool(g.integer(70) & 1),
                        .knots = g.reals(40),
                        .weights = g.reals(41),
                        .controls = g.points(10),
                        .fits = g.points(11)};
    Polyline line = polylineFrom(spline);
    if (line.vertices.size() < 2) return;
    // Only a SPLINE whose result is not smooth is reported; other types that hold a spline, such
    // as a helix, are not.
    if (!line.smooth && o.type == "SPLINE") reading.messages.add(Loaded::Problem::Redrawn, "SPLINE");
    out.push_back(std::move(line));
}

// Corners come in the order of a Z.
void readSolid(const Object &o, Reading &, Shapes &out) {
    const Groups g = o;
    Loop loop{{{g.point(10)}, {g.point(11)}, {g.point(13)}, {g.point(12)}}};
    // Index 2 holds group 13. If that is missing or equals 12, the shape is a triangle and the
    // corner must go, or the loop would have a false or doubled one.
    if (!g.has(13) || g.point(13) == g.point(12)) loop.vertices.erase(loop.vertices.begin() + 2);
    out.push_back(Hatch{{loop}, Fill{.kind = Fill::Solid, .name = {}, .outline = false}});
}

void readFace(const Object &o, Reading &reading, Shapes &out) {
    const Groups g = o;
    // Without a fourth corner the third is repeated; the edge between them has no length and is
    // left out below.
    const Point corners[] = {g.point(10), g.point(11), g.point(12), g.has(13) ? g.point(13) : g.point(12)};
    Foreign face = foreign(o, reading);
    // Bit i hides the edge that begins at corner i: 5 hides the first and the third.
    for (int i = 0, hidden = g.integer(70); i < 4; ++i)
        if (const Point a = corners[i], b = corners[(i + 1) % 4]; !(hidden & 1 << i) && !(a == b))
            face.lines.push_back({a, b});
    out.push_back(std::move(face));
}

void readEndlessLine(const Object &o, Reading &reading, Shapes &out) {
    const Groups g = o;
    Foreign line = foreign(o, reading);
    // Only a piece stands for it, from the base point along the direction; without a direction it
    // runs along x.
    line.lines = {{g.point(10), g.point(10) + g.point(11, {1, 0})}};
    out.push_back(std::move(line));
}

void readMultiline(const Object &o, Reading &reading, Shapes &out) {
    // For each vertex 11 the point, 12 the direction, 13 that of the joint, then for each line its distances, 41.
    std::vector<std::vector<Point>> lines;
    Groups(o).each(11, [&](const Groups &vertex) {
        // Starts anew at each vertex, so the same number means the same parallel line at every
        // vertex. Parts without a 41 take no number, and at most 64 lines are kept.
        std::size_t line = 0;
        vertex.each(74, [&](const Groups &distances) {
            if (!distances.has(41) || line == 64) return;
            lines.resize(std::max(lines.size(), line + 1));
            // Point (10, 0) with joint direction (0, 1) and distance -0.5 gives (10, -0.5).
            lines[line++].push_back(vertex.point(11) + vertex.point(13) * distances.real(41));
        });
    });
    const bool closed = Groups(o).integer(71) & 2;
    for (const std::vector<Point> &points : lines) {
        Polyline polyline;
        polyline.closed = closed;
        for (const Point &p : points)
            polyline.vertices.push_back({p});
        if (points.size() > 1) out.push_back(std::move(polyline));
    }
    // If no line had two points, the entity is kept as a foreign one. This test needs `out` to be
    // empty when the method is called.
    if (out.empty()) readForeign(o, reading, out);
}

} // namespace engine::files::dxf
