/*
 * Turns entities into groups of DXF codes and back, where the two directions are too different for
 * one template. Writing puts groups in an order that tells which vertex, edge or row they belong
 * to, since the same codes come again and again. Reading relies on this order: it cuts the list at
 * the code that begins each part and looks for the others within that part. Light polylines and
 * hatches go both ways, multilines only outwards.
 */
#include "files/dwg/entity_codes.h"

namespace engine::files::dwg {

// Kind 0 means no columns and gives no groups at all. Heights of single columns follow the fixed
// values, one 46 for each.
std::vector<dxf::Group> groupsOf(const MultilineTextObject::Columns &columns) {
    if (columns.kind == 0) return {};
    std::vector<dxf::Group> groups{{41, columns.height},        {42, columns.wholeWidth},
                                   {43, columns.wholeHeight},   {71, double(columns.kind)},
                                   {72, double(columns.count)}, {44, columns.width},
                                   {45, columns.gutter},        {74, double(columns.fromTheRight)}};
    for (const double height : columns.heights)
        groups.push_back({46, height});
    return groups;
}

void codes(ToGroups &g, const LightPolyline &o) {
    // Only the closed bit goes out. The bits that tell of bulges, widths, elevation and thickness
    // are worked out again when the groups are read.
    g.number(70, o.flags & LightPolyline::Closed ? 1 : 0);
    g.real(38, o.elevation);
    g.real(39, o.thickness);
    g.real(43, o.width);
    for (std::size_t i = 0; i < o.points.size(); ++i) {
        g.to.addFlat(10, o.points[i]);
        // Widths and bulge must follow the 10 of their own vertex, because reading takes all up to
        // the next 10 as one vertex. Either list may be empty or shorter than that of the points.
        if (i < o.widths.size()) {
            g.to.add(40, o.widths[i].start);
            g.to.add(41, o.widths[i].end);
        }
        if (i < o.bulges.size()) g.real(42, o.bulges[i]);
    }
    g.normal(o.normal);
}

void codes(FromGroups &g, LightPolyline &o) {
    g.real(38, o.elevation);
    g.real(39, o.thickness);
    g.from.each(10, [&](const dxf::Groups &vertex) {
        o.points.push_back(vertex.point(10));
        o.bulges.push_back(vertex.real(42));
        o.widths.push_back({vertex.real(40), vertex.real(41)});
    });
    // The point is doubled in all three lists, which must have the same length as long as an index
    // stands for one vertex.
    if (o.points.size() == 1) { // others want two
        o.points.push_back(o.points[0]);
        o.bulges.push_back(0);
        o.widths.push_back(o.widths[0]);
    }
    const auto isStraight = [](double bulge) { return bulge == 0; };
    const auto isThin = [](const LightPolyline::Widths &width) { return width.start == 0 && width.end == 0; };
    // Lists with nothing but zeros are dropped. This must come before the flags below, which are
    // set by what is left.
    if (std::ranges::all_of(o.bulges, isStraight)) o.bulges.clear();
    if (std::ranges::all_of(o.widths, isThin)) o.widths.clear();
    if (g.from.integer(70) & 1) o.flags |= LightPolyline::Closed;
    if (!o.bulges.empty()) o.flags |= LightPolyline::HasBulges;
    if (!o.widths.empty()) o.flags |= LightPolyline::HasWidths;
    if (o.elevation != 0) o.flags |= LightPolyline::HasElevation;
    if (o.thickness != 0) o.flags |= LightPolyline::HasThickness;
}

void codes(ToGroups &g, const MultilineObject &o) {
    g.number(71, o.flags);
    for (const MultilineObject::Vertex &vertex : o.vertices) {
        g.point(11, vertex.at);
        g.point(13, vertex.miter);
        for (const MultilineObject::Parameters &line : vertex.lines) {
            // The count goes before its values, as the lines of a vertex may have different
            // numbers of them.
            g.to.add(74, static_cast<int>(line.line.size()));
            g.reals(41, line.line);
        }
    }
}

namespace {

// Line, arc and spline each leave something out: a line ends after its two points, an arc has no
// 11, and a spline has none of the codes for radius and angles.
void edge(ToGroups &g, const HatchObject::Edge &e) {
    g.to.add(72, e.kind);
    if (e.kind != HatchObject::Edge::Spline) {
        g.to.addFlat(10, e.p1);
        if (e.kind != HatchObject::Edge::Arc) g.to.addFlat(11, e.p2);
        if (e.kind == HatchObject::Edge::Line) return;
        g.to.add(40, e.radius);
        g.to.addAngle(50, e.start);
        g.to.addAngle(51, e.end);
        g.to.add(73, e.counterClockwise);
        return;
    }
    g.to.add(94, e.spline.degree);
    g.reals(40, e.spline.knots);
    for (std::size_t i = 0; i < e.spline.control.size(); ++i) {
        g.to.addFlat(10, e.spline.control[i]);
        if (i < e.spline.weights.size()) g.to.add(42, e.spline.weights[i]);
    }
}

} // namespace

void codes(ToGroups &g, const HatchObject &o) {
    // This first 10 holds only the height, in z. Those after 92 are vertices or edges.
    g.to.add(10, Point{0, 0, o.elevation});
    g.normal(o.normal);
    g.text(2, o.pattern);
    g.to.add({{70, o.solid}, {91, o.paths.size()}});
    for (const HatchObject::Path &path : o.paths) {
        g.to.add(92, path.flags);
        for (const HatchObject::Vertex &vertex : path.vertices) {
            g.to.addFlat(10, vertex.at);
            g.to.add(42, vertex.bulge);
        }
        for (const HatchObject::Edge &e : path.edges)
            edge(g, e);
    }
    // Code 75 also marks the end of the paths for the reading below, so it must stay behind the
    // last of them.
    g.to.add({{75, o.style}, {76, o.patternKind}});
    if (!o.solid) {
        g.to.addAngle(52, o.angle);
        g.to.add({{41, o.scale}, {77, o.twice}});
        for (const HatchObject::Row &row : o.rows) {
            g.to.addAngle(53, row.angle);
            g.to.add({{43, row.base.x}, {44, row.base.y}, {45, row.offset.x}, {46, row.offset.y}});
            g.reals(49, row.dashes);
        }
    }
    if (o.gradient.empty()) return;
    g.to.add(450, 1);
    // A colour with an RGB value is written as one number, 0xFF0000 as 16711680; others go by
    // their index.
    for (const Colour &colour : o.gradient)
        colour.rgb ? g.to.add(421, double(*colour.rgb)) : g.to.add(63, colour.index);
}

void codes(FromGroups &g, HatchObject &o) {
    o.elevation = g.from.point(10).z;
    g.normal(o.normal);
    g.text(2, o.pattern);
    g.number(70, o.solid);
    g.number(75, o.style);
    g.number(76, o.patternKind, 1);
    g.angle(52, o.angle);
    g.number(77, o.twice);
    g.real(41, o.scale, 1);
    // Code 10 stands for the height, for vertices and for seeds, so the list is cut: paths end at
    // 75, and seeds begin at 98. Without the cut the last path would run on and take the seeds as
    // its vertices.
    const dxf::Groups paths(g.from.begin(), g.from.find(75)), seeds(g.from.find(98), g.from.end());
    paths.each(92, [&](const dxf::Groups &path) {
        HatchObject::Path &own = o.paths.emplace_back();
        own.flags = path.integer(92);
        path.each(10, [&](const dxf::Groups &vertex) { own.vertices.push_back({vertex.point(10), vertex.real(42)}); });
    });
    g.from.each(53, [&](const dxf::Groups &row) {
        o.rows.push_back({row.angle(53), {row.real(43), row.real(44)}, {row.real(45), row.real(46)}, row.reals(49)});
    });
    o.seeds = seeds.points(10);
}

} // namespace engine::files::dwg
