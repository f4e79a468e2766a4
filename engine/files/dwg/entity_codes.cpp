#include "files/dwg/entity_codes.h"

namespace engine::files::dwg {

void codes(ToGroups &g, const LightPolyline &o, unsigned) {
    g.number(70, o.flags & LightPolyline::Closed ? 1 : 0);
    g.real(38, o.elevation);
    g.real(39, o.thickness);
    g.real(43, o.width);
    for (std::size_t i = 0; i < o.points.size(); ++i) {
        g.to.addFlat(10, o.points[i]);
        if (i < o.widths.size()) {
            g.to.add(40, o.widths[i].start);
            g.to.add(41, o.widths[i].end);
        }
        if (i < o.bulges.size()) g.real(42, o.bulges[i]);
    }
    g.normal(o.normal);
}

void codes(FromGroups &g, LightPolyline &o, unsigned) {
    g.real(38, o.elevation);
    g.real(39, o.thickness);
    g.real(43, o.width);
    g.normal(o.normal);
    bool bulges = false, widths = false;
    for (const dxf::Group &group : g.from) {
        if (group.code == 10) {
            o.points.push_back({group.number, 0});
            o.bulges.push_back(0);
            o.widths.push_back({o.width, o.width});
        }
        if (o.points.empty()) continue;
        switch (group.code) {
        case 20:
            o.points.back().y = group.number;
            break;
        case 40:
            o.widths.back().start = group.number;
            break;
        case 41:
            o.widths.back().end = group.number;
            break;
        case 42:
            o.bulges.back() = group.number;
            break;
        }
        bulges = bulges || o.bulges.back() != 0;
        widths = widths || o.widths.back().start != o.width || o.widths.back().end != o.width;
    }
    if (o.points.size() == 1) { // others want two
        o.points.push_back(o.points[0]);
        o.bulges.push_back(0);
        o.widths.push_back(o.widths[0]);
    }
    if (!bulges) o.bulges.clear();
    if (!widths) o.widths.clear();
    o.flags = (g.from.integer(70) & 1 ? LightPolyline::Closed : 0) | (widths ? LightPolyline::HasWidths : 0) |
              (!widths && o.width != 0 ? LightPolyline::HasWidth : 0) | (bulges ? LightPolyline::HasBulges : 0) |
              (o.elevation != 0 ? LightPolyline::HasElevation : 0) |
              (o.thickness != 0 ? LightPolyline::HasThickness : 0) |
              (o.normal == Point{0, 0, 1} ? 0 : LightPolyline::HasNormal);
}

void codes(ToGroups &g, const SplineObject &o, unsigned) {
    g.number(70, o.closed | o.periodic << 1 | o.rational << 2);
    g.number(71, o.degree);
    for (const double knot : o.knots)
        g.to.add(40, knot);
    for (const double weight : o.weights)
        g.to.add(41, weight);
    for (const Point &p : o.control)
        g.point(10, p);
    if (o.control.empty()) {
        g.point(12, o.startTangent);
        g.point(13, o.endTangent);
    }
    for (const Point &p : o.fit)
        g.point(11, p);
}

void codes(FromGroups &g, SplineObject &o, unsigned) {
    const int flags = g.from.integer(70);
    o.closed = flags & 1;
    o.periodic = flags & 2;
    o.rational = flags & 4;
    g.number(71, o.degree, 3);
    g.point(12, o.startTangent);
    g.point(13, o.endTangent);
    for (const dxf::Group &group : g.from) {
        const dxf::Groups rest(&group, g.from.end());
        switch (group.code) {
        case 40:
            o.knots.push_back(group.number);
            break;
        case 41:
            o.weights.push_back(group.number);
            break;
        case 10:
            o.control.push_back(rest.point(10));
            break;
        case 11:
            o.fit.push_back(rest.point(11));
            break;
        }
    }
    if (o.weights.size() != o.control.size()) o.weights.clear();
}

void codes(ToGroups &g, const LeaderObject &o, unsigned) {
    g.name(3, o.style);
    g.to.add(71, o.arrow);
    g.number(72, o.curve);
    g.to.add(73, o.annotation);
    for (const Point &p : o.points)
        g.point(10, p);
    g.handle(340, o.note);
    g.normal(o.normal);
    g.point(211, o.axis);
    g.point(212, o.offset);
    g.point(213, o.endOffset);
}

void codes(FromGroups &g, LeaderObject &o, unsigned) {
    g.name(3, o.style);
    g.number(71, o.arrow, 1);
    g.number(72, o.curve);
    g.number(73, o.annotation, 3);
    g.handle(340, o.note);
    for (const dxf::Group &group : g.from)
        if (group.code == 10) o.points.push_back(dxf::Groups(&group, g.from.end()).point(10));
    if (!o.points.empty()) o.origin = o.points.front();
    g.normal(o.normal);
    o.axis = g.from.point(211, {1, 0, 0});
    g.point(212, o.offset);
    g.point(213, o.endOffset);
}

void codes(ToGroups &g, const MultilineObject &o, unsigned) {
    g.name(2, o.style);
    g.to.add(40, o.scale);
    g.number(70, o.justification);
    g.number(71, o.flags);
    g.point(10, o.base);
    g.normal(o.normal);
    for (const MultilineObject::Vertex &vertex : o.vertices) {
        g.point(11, vertex.at);
        g.point(12, vertex.direction);
        g.point(13, vertex.miter);
        for (const MultilineObject::Parameters &line : vertex.lines) {
            g.to.add(74, static_cast<int>(line.line.size()));
            for (const double x : line.line)
                g.to.add(41, x);
            g.to.add(75, static_cast<int>(line.fill.size()));
            for (const double x : line.fill)
                g.to.add(42, x);
        }
    }
}

void codes(FromGroups &g, MultilineObject &o, unsigned) {
    g.name(2, o.style);
    g.real(40, o.scale, 1);
    g.number(70, o.justification);
    g.number(71, o.flags);
    g.point(10, o.base);
    g.normal(o.normal);
    for (const dxf::Group &group : g.from) {
        const dxf::Groups rest(&group, g.from.end());
        if (group.code == 11) o.vertices.emplace_back().at = rest.point(11);
        if (o.vertices.empty()) continue;
        MultilineObject::Vertex &vertex = o.vertices.back();
        switch (group.code) {
        case 12:
            vertex.direction = rest.point(12);
            break;
        case 13:
            vertex.miter = rest.point(13);
            break;
        case 74:
            vertex.lines.emplace_back();
            break;
        case 41:
            if (!vertex.lines.empty()) vertex.lines.back().line.push_back(group.number);
            break;
        case 42:
            if (!vertex.lines.empty()) vertex.lines.back().fill.push_back(group.number);
            break;
        }
    }
    // As many lines at each vertex: the file has their number once.
    for (MultilineObject::Vertex &vertex : o.vertices)
        vertex.lines.resize(o.vertices.front().lines.size());
}

void codes(ToGroups &g, const ImageObject &o, unsigned) {
    g.point(10, o.at);
    g.point(11, o.u);
    g.point(12, o.v);
    g.to.addFlat(13, o.pixels);
    g.handle(340, o.definition);
    g.to.add(70, o.display);
    g.to.add(280, o.clipped);
    g.to.add(71, o.clipKind);
    g.to.add(91, static_cast<int>(o.clip.size()));
    for (const Point &p : o.clip)
        g.to.addFlat(14, p);
}

void codes(FromGroups &g, ImageObject &o, unsigned) {
    g.point(10, o.at);
    g.point(11, o.u);
    g.point(12, o.v);
    g.point(13, o.pixels);
    g.handle(340, o.definition);
    g.handle(360, o.reactor);
    g.number(70, o.display, 7);
    g.number(280, o.clipped);
    g.number(71, o.clipKind, 1);
    for (const dxf::Group &group : g.from)
        if (group.code == 14) o.clip.push_back(dxf::Groups(&group, g.from.end()).point(14));
}

namespace {

void edge(ToGroups &g, const HatchObject::Edge &e) {
    g.to.add(72, e.kind);
    g.to.addFlat(10, e.p1);
    switch (e.kind) {
    case HatchObject::Edge::Line:
        g.to.addFlat(11, e.p2);
        break;
    case HatchObject::Edge::Ellipse:
        g.to.addFlat(11, e.p2);
        [[fallthrough]];
    case HatchObject::Edge::Arc:
        g.to.add(40, e.radius);
        g.to.addAngle(50, e.start);
        g.to.addAngle(51, e.end);
        g.to.add(73, e.counterClockwise);
        break;
    default:
        g.to.groups.resize(g.to.groups.size() - 2); // a spline has no single point
        g.to.add(94, e.spline.degree);
        g.to.add(73, e.spline.rational);
        g.to.add(74, e.spline.periodic);
        g.to.add(95, static_cast<int>(e.spline.knots.size()));
        g.to.add(96, static_cast<int>(e.spline.control.size()));
        for (const double knot : e.spline.knots)
            g.to.add(40, knot);
        for (std::size_t i = 0; i < e.spline.control.size(); ++i) {
            g.to.addFlat(10, e.spline.control[i]);
            if (i < e.spline.weights.size()) g.to.add(42, e.spline.weights[i]);
        }
    }
}

} // namespace

void codes(ToGroups &g, const HatchObject &o, unsigned) {
    g.to.add(10, Point{0, 0, o.elevation});
    g.normal(o.normal);
    g.text(2, o.pattern);
    g.to.add(70, o.solid);
    g.to.add(71, 0);
    g.to.add(91, static_cast<int>(o.paths.size()));
    for (const HatchObject::Path &path : o.paths) {
        g.to.add(92, path.flags);
        if (path.flags & HatchObject::IsPolyline) {
            g.to.add(72, 1);
            g.to.add(73, 1);
            g.to.add(93, static_cast<int>(path.vertices.size()));
            for (const HatchObject::Vertex &vertex : path.vertices) {
                g.to.addFlat(10, vertex.at);
                g.to.add(42, vertex.bulge);
            }
        } else {
            g.to.add(93, static_cast<int>(path.edges.size()));
            for (const HatchObject::Edge &e : path.edges)
                edge(g, e);
        }
        g.to.add(97, 0);
    }
    g.to.add(75, o.style);
    g.to.add(76, o.patternKind);
    if (!o.solid) {
        g.to.addAngle(52, o.angle);
        g.to.add(41, o.scale);
        g.to.add(77, o.twice);
        g.to.add(78, static_cast<int>(o.rows.size()));
        for (const HatchObject::Row &row : o.rows) {
            g.to.addAngle(53, row.angle);
            g.to.add(43, row.base.x);
            g.to.add(44, row.base.y);
            g.to.add(45, row.offset.x);
            g.to.add(46, row.offset.y);
            g.to.add(79, static_cast<int>(row.dashes.size()));
            for (const double dash : row.dashes)
                g.to.add(49, dash);
        }
    }
    g.to.add(98, static_cast<int>(o.seeds.size()));
    for (const Point &seed : o.seeds)
        g.to.addFlat(10, seed);
    if (o.gradient.empty()) return;
    g.to.add(450, 1);
    for (const Colour &colour : o.gradient)
        colour.rgb ? g.to.add(421, double(*colour.rgb)) : g.to.add(63, colour.index);
}

void codes(FromGroups &g, HatchObject &o, unsigned) {
    o.elevation = g.from.point(10).z;
    g.normal(o.normal);
    g.text(2, o.pattern);
    g.number(70, o.solid);
    g.number(75, o.style);
    g.number(76, o.patternKind, 1);
    g.angle(52, o.angle);
    g.number(77, o.twice);
    // One code means another thing in each part, so they are walked in their order.
    HatchObject::Path *path = nullptr;
    bool inPattern = false, inSeeds = false;
    for (const dxf::Group &group : g.from) {
        const dxf::Groups rest(&group, g.from.end());
        const double x = group.number;
        if (group.code == 92) {
            path = &o.paths.emplace_back();
            path->flags =
                static_cast<int>(x) & (HatchObject::External | HatchObject::IsPolyline | HatchObject::Outermost);
        } else if (group.code == 75) {
            path = nullptr;
            inPattern = true;
        } else if (group.code == 98) {
            inSeeds = true;
        } else if (inSeeds) {
            if (group.code == 10) o.seeds.push_back(rest.point(10));
        } else if (inPattern) {
            if (group.code == 53) o.rows.emplace_back().angle = x * (pi / 180);
            if (group.code == 41) o.scale = x;
            if (o.rows.empty()) continue;
            HatchObject::Row &row = o.rows.back();
            switch (group.code) {
            case 43:
                row.base.x = x;
                break;
            case 44:
                row.base.y = x;
                break;
            case 45:
                row.offset.x = x;
                break;
            case 46:
                row.offset.y = x;
                break;
            case 49:
                row.dashes.push_back(x);
                break;
            }
        } else if (path && path->flags & HatchObject::IsPolyline) {
            if (group.code == 10) path->vertices.push_back({rest.point(10)});
            if (group.code == 42 && !path->vertices.empty()) path->vertices.back().bulge = x;
        } else if (path) {
            if (group.code == 72) path->edges.emplace_back().kind = static_cast<int>(x);
            if (path->edges.empty()) continue;
            HatchObject::Edge &e = path->edges.back();
            const bool spline = e.kind == HatchObject::Edge::Spline;
            switch (group.code) {
            case 10:
                if (spline)
                    e.spline.control.push_back(rest.point(10));
                else
                    e.p1 = rest.point(10);
                break;
            case 11:
                e.p2 = rest.point(11);
                break;
            case 40:
                if (spline)
                    e.spline.knots.push_back(x);
                else
                    e.radius = x;
                break;
            case 42:
                e.spline.weights.push_back(x);
                break;
            case 50:
                e.start = x * (pi / 180);
                break;
            case 51:
                e.end = x * (pi / 180);
                break;
            case 73:
                (spline ? e.spline.rational : e.counterClockwise) = x != 0;
                break;
            case 74:
                e.spline.periodic = x != 0;
                break;
            case 94:
                e.spline.degree = static_cast<int>(x);
                break;
            }
        }
    }
}

} // namespace engine::files::dwg
