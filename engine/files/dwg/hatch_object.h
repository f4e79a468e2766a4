// Hatches: loops of edges, and what fills them.
#pragma once

#include "files/dwg/entity_objects.h"

namespace engine::files::dwg {

// The defaults describe a solid fill without loops, and a value that the file leaves out keeps its
// default. For each path fields() handles either vertices or edges, as the IsPolyline flag says.
struct HatchObject {
    enum PathFlag { External = 1, IsPolyline = 2, Derived = 4, TextBox = 8, Outermost = 16 };
    struct Vertex {
        Point at;
        double bulge = 0;
    };
    struct Edge {
        enum Kind { Line = 1, Arc = 2, Ellipse = 3, Spline = 4 };
        int kind = Line;
        Point p1, p2;                          // line: both ends; else the centre, and the half axis of an ellipse
        double radius = 0, start = 0, end = 0; // radius: of an ellipse the ratio of its axes
        bool counterClockwise = true;
        SplineObject spline{};
    };
    struct Path {
        int flags = External | IsPolyline;
        std::vector<Vertex> vertices;
        std::vector<Edge> edges;
    };
    struct Row { // a family of parallel lines, final in size and direction
        double angle = 0;
        Point base, offset;
        std::vector<double> dashes;
    };
    double elevation = 0, angle = 0, scale = 1;
    Point normal{0, 0, 1};
    QString pattern = "SOLID";
    bool solid = true, twice = false;
    int style = 0, patternKind = 1; // style: 0 odd parity, 1 outer only, 2 everything
    std::vector<Path> paths;
    std::vector<Row> rows;
    std::vector<Point> seeds;
    std::vector<Colour> gradient;
};

template <class F>
void fields(F &f, HatchObject::Edge &e) {
    // The kind decides which values follow, so an unknown one has to stop here: whatever comes
    // after it would be taken from the wrong place.
    f.rc(e.kind);
    if (e.kind < HatchObject::Edge::Line || e.kind > HatchObject::Edge::Spline)
        throw Damaged("unknown edge of a hatch");
    // An arc has no p2. A line ends after its two points, and only the curved kinds go on with
    // radius, angles and direction.
    if (e.kind != HatchObject::Edge::Spline) {
        f.point2(e.p1);
        if (e.kind != HatchObject::Edge::Arc) f.point2(e.p2);
        if (e.kind == HatchObject::Edge::Line) return;
        f.bd(e.radius, e.start, e.end);
        f.b(e.counterClockwise);
        return;
    }
    SplineObject &s = e.spline;
    // A writer puts out these lengths; a reader starts with empty lists and overwrites the zeros.
    // fit stays 0 unless a file of R2010 or later is read, so fit points are never written.
    std::size_t knots = s.knots.size(), control = s.control.size(), fit = 0;
    f.bl(s.degree);
    f.b(s.rational, s.periodic);
    f.bl(knots, control);
    f.list(s.knots, knots, [&](double &k) { f.bd(k); });
    std::size_t at = 0;
    f.list(s.control, control, [&](Point &p) {
        f.point2(p);
        if (s.rational) {
            // Weights alternate with the points, so a reader makes room for each one just before
            // filling it. A writer needs a weight for every control point when rational is set.
            if constexpr (F::reading) s.weights.push_back(1);
            f.bd(s.weights[at++]);
        }
    });
    if (f.since(Version::R2010)) f.bl(fit);
    if (fit > 0) {
        f.list(s.fit, fit, [&](Point &p) { f.point2(p); });
        f.point2(s.startTangent, s.endTangent);
    }
}

void fields(auto &f, HatchObject &o) {
    // A writer does not come in here, as its since() ends at R2000: gradients are read but not
    // written.
    if (f.since(Version::R2004)) {
        std::size_t count = 0;
        f.bl(0, 0);
        f.bd(0.0, 0.0);
        f.bl(0);
        f.bd(0.0);
        f.bl(count);
        f.list(o.gradient, count, [&](Colour &colour) {
            f.bd(0.0);
            f.colour(colour);
        });
        f.t(QString());
    }
    f.bd(o.elevation);
    f.point(o.normal);
    f.t(o.pattern);
    f.b(o.solid, 0);
    std::size_t paths = o.paths.size(), rows = o.rows.size(), seeds = o.seeds.size();
    f.bl(paths);
    // One derived path is enough to bring in the extra number after the fill. Flags of 6, for
    // example, are 2 + 4: a polyline that is also derived.
    bool derived = false;
    f.list(o.paths, paths, [&](HatchObject::Path &p) {
        f.bl(p.flags);
        derived = derived || p.flags & HatchObject::Derived;
        std::size_t vertices = p.vertices.size(), edges = p.edges.size(), boundary = 0;
        if (p.flags & HatchObject::IsPolyline) {
            // A writer leaves out the bulges when all are 0. A reader has no vertices yet, gets
            // false, and then takes the bit from the file; it must come before the vertices, whose
            // size depends on it.
            bool bulges = std::any_of(p.vertices.begin(), p.vertices.end(), [](const auto &v) { return v.bulge != 0; });
            f.b(bulges, 1);
            f.bl(vertices);
            f.list(p.vertices, vertices, [&](HatchObject::Vertex &v) {
                f.point2(v.at);
                if (bulges) f.bd(v.bulge);
            });
        } else {
            f.bl(edges);
            f.list(p.edges, edges, [&](HatchObject::Edge &e) { fields(f, e); });
        }
        // A writer gives 0. A reader must still take the handles, though it drops them, or the
        // next ones would be read from the wrong place.
        f.bl(boundary);
        std::vector<Handle> unused;
        f.handles(SoftPointer, unused, boundary);
    });
    f.bs(o.style, o.patternKind);
    if (!o.solid) {
        f.bd(o.angle, o.scale);
        f.b(o.twice);
        f.bs(rows);
        f.list(o.rows, rows, [&](HatchObject::Row &r) {
            f.bd(r.angle, r.base.x, r.base.y, r.offset.x, r.offset.y);
            std::size_t dashes = r.dashes.size();
            f.bs(dashes);
            f.list(r.dashes, dashes, [&](double &d) { f.bd(d); });
        });
    }
    // Left out, this number would be taken for the count of seeds.
    if (derived) f.bd(0.0);
    f.bl(seeds);
    f.list(o.seeds, seeds, [&](Point &p) { f.point2(p); });
}

} // namespace engine::files::dwg
