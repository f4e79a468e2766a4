// Entities as a DWG file holds them. Hatches and dimensions have files of their own.
#pragma once

#include "files/dwg/fields.h"
#include "files/dwg/object_types.h"

namespace engine::files::dwg {

// What entities of all kinds have in common. A colour is an index, where 256 means by layer and 0
// by block; a full colour stands in rgb. previous and next count only while linked is true.
struct EntityHead {
    enum Space { Owned = 0, Paper = 1, Model = 2 };
    enum Flag { ByLayer = 0, ByBlock = 1, Continuous = 2, Given = 3 };
    int space = Model;
    int colour = 256;
    int transparency = 0; // as code 440 has it
    std::optional<std::uint32_t> rgb;
    double linetypeScale = 1;
    int linetypeFlag = ByLayer, weight = 29;
    bool invisible = false, linked = true; // not linked: the neighbours in the chain are those by handle
    Handle owner = 0, layer = 0, linetype = 0, extension = 0, previous = 0, next = 0;
    std::vector<Handle> reactors;
    std::size_t graphicsAt = 0, graphicsSize = 0; // a picture of the entity: the bit where it starts, and its bytes
};

// One description serves reading and writing, and F::reading tells which it is. The order of the
// calls is the order in the file, so none may move. Numbers and flags come before the first
// handle, so what decides about the handles waits in locals until then.
template <class F>
void fields(F &f, EntityHead &o) {
    const bool r14 = !f.since(Version::R2000), r2004 = f.since(Version::R2004);
    bool hasGraphics = false;
    f.b(hasGraphics);
    // Writing leaves hasGraphics false, so a picture is only ever read. Its place is noted and its
    // content skipped, which leaves the reader at the next field.
    if constexpr (F::reading) {
        if (hasGraphics) {
            if (f.since(Version::R2010))
                f.bll(o.graphicsSize);
            else
                f.rl(o.graphicsSize);
            o.graphicsAt = f.data.position();
            f.skip(o.graphicsSize);
        }
    }
    // Objects before 2000 have their size in bits here; from 2000 on the FieldReader constructor
    // has already dealt with it.
    f.bitSize14();
    std::size_t reactors = o.reactors.size();
    bool noExtension = false, notLinked = !o.linked, linetypeByLayer = true;
    f.bb(o.space);
    f.bl(reactors);
    if (r14) f.b(linetypeByLayer);
    // One flag in the same place with two meanings: since 2004 it tells that there is no extension
    // handle, before that whether the neighbours are left out.
    if (r2004)
        f.b(noExtension);
    else
        f.b(notLinked);
    if (f.since(Version::R2013)) f.b(0);
    int colour = o.colour;
    f.bs(colour);
    if constexpr (F::reading) {
        // The high bits tell what follows the index. 0xA100 has 0x8000 without 0x4000, so an RGB
        // value follows; it has 0x2000, so the transparency follows too; and the low nine bits
        // leave 256. With 0x4000 set the colour has a handle instead, further down.
        if (r2004 && (colour & 0xC000) == 0x8000) {
            std::uint32_t value = 0;
            f.bl(value);
            o.rgb = value & 0xFFFFFF;
        }
        if (r2004 && colour & 0x2000) f.bl(o.transparency);
        o.colour = colour & 0x1FF;
    }
    f.bd(o.linetypeScale);
    if (!r14) f.bb(o.linetypeFlag);
    int material = 0, plotStyle = 0;
    bool visual1 = false, visual2 = false, visual3 = false;
    if (f.since(Version::R2007)) {
        f.bb(material);
        f.rc(0);
    }
    if (!r14) f.bb(plotStyle);
    if (f.since(Version::R2010)) f.b(visual1, visual2, visual3);
    int invisible = o.invisible;
    f.bs(invisible);
    // Only the lowest bit counts; the others are dropped.
    o.invisible = invisible & 1;
    if (!r14) f.rc(o.weight);

    // Entities of the paper and model space name no owner, as the space says it already.
    if (o.space == EntityHead::Owned) f.h(SoftPointer, o.owner);
    // The number was read far above, among the data; the handles themselves stand here.
    f.handles(SoftPointer, o.reactors, reactors);
    if (!noExtension) f.h(HardOwner, o.extension);
    // Before 2000 layer and linetype come ahead of the neighbours, later behind them. The old flag
    // knows only by layer or not, so a linetype of its own is noted as Given, as newer files have
    // it.
    if (r14) {
        f.h(HardPointer, o.layer);
        if (!linetypeByLayer) {
            f.h(HardPointer, o.linetype);
            o.linetypeFlag = EntityHead::Given;
        }
    }
    // Since 2004 no neighbours are stored, and linked keeps the value it had.
    if (!r2004) {
        o.linked = !notLinked;
        if (o.linked) f.h(SoftPointer, o.previous, o.next);
    }
    if constexpr (F::reading) {
        // Tests the local colour, since o.colour has lost its high bits by now. The handle is not
        // kept, but it must be consumed or the layer would be read from its place.
        if (r2004 && colour & 0x4000) f.h(HardPointer, Handle());
    }
    if (!r14) {
        f.h(HardPointer, o.layer);
        if (o.linetypeFlag == EntityHead::Given) f.h(HardPointer, o.linetype);
    }
    // The value 3 means that a handle follows. These handles are dropped, in the order in which
    // their flags were read.
    for (const bool given : {material == 3, plotStyle == 3, visual1, visual2, visual3})
        if (given) f.h(HardPointer, Handle());
}

struct LineObject {
    Point start, end, normal{0, 0, 1};
    double thickness = 0;
};

void fields(auto &f, LineObject &o) {
    if (!f.since(Version::R2000)) {
        f.point(o.start, o.end);
    } else {
        // When both heights are zero they are left out, and a new object already has zero there.
        // The start goes before the end on each axis because the end is coded with the start as
        // its reference.
        bool flat = o.start.z == 0 && o.end.z == 0;
        f.b(flat);
        f.rd(o.start.x);
        f.dd(o.end.x, o.start.x);
        f.rd(o.start.y);
        f.dd(o.end.y, o.start.y);
        if (!flat) {
            f.rd(o.start.z);
            f.dd(o.end.z, o.start.z);
        }
    }
    f.thickness(o.thickness);
    f.normal(o.normal);
}

struct PointObject {
    Point at, normal{0, 0, 1};
    double thickness = 0, axis = 0;
};

void fields(auto &f, PointObject &o) {
    f.point(o.at);
    f.thickness(o.thickness);
    f.normal(o.normal);
    f.bd(o.axis);
}

struct CircleObject {
    Point centre, normal{0, 0, 1};
    double radius = 0, thickness = 0;
};

void fields(auto &f, CircleObject &o) {
    f.point(o.centre);
    f.bd(o.radius);
    f.thickness(o.thickness);
    f.normal(o.normal);
}

struct ArcObject : CircleObject {
    double start = 0, end = 0;
};

void fields(auto &f, ArcObject &o) {
    // The fields of the circle come first, then the two angles.
    fields(f, static_cast<CircleObject &>(o));
    f.bd(o.start, o.end);
}

struct EllipseObject {
    Point centre, major, normal{0, 0, 1}; // the half axis, from the centre
    // The angles are in radians, so an object left as it is describes a whole ellipse.
    double ratio = 1, start = 0, end = 2 * pi;
};

void fields(auto &f, EllipseObject &o) {
    f.point(o.centre, o.major, o.normal);
    f.bd(o.ratio, o.start, o.end);
}

// Rays, and lines without an end.
struct RayObject {
    Point at, direction;
};

void fields(auto &f, RayObject &o) {
    f.point(o.at, o.direction);
}

// flags decides which parts are in the file, so whoever fills the object for writing has to set
// the bits that match the lists and values. After reading, parts without their bit keep their
// defaults.
struct LightPolyline {
    enum Flag {
        HasNormal = 1,
        HasThickness = 2,
        HasWidth = 4,
        HasElevation = 8,
        HasBulges = 16,
        HasWidths = 32,
        HasIds = 1024,
        Closed = 512
    };
    struct Widths {
        double start = 0, end = 0;
    };
    int flags = 0;
    double width = 0, elevation = 0, thickness = 0;
    Point normal{0, 0, 1};
    std::vector<Point> points;
    std::vector<double> bulges;
    std::vector<Widths> widths;
};

void fields(auto &f, LightPolyline &o) {
    f.bs(o.flags);
    if (o.flags & LightPolyline::HasWidth) f.bd(o.width);
    if (o.flags & LightPolyline::HasElevation) f.bd(o.elevation);
    if (o.flags & LightPolyline::HasThickness) f.bd(o.thickness);
    if (o.flags & LightPolyline::HasNormal) f.point(o.normal);
    // All counts come first, then the lists in the order points, bulges, ids, widths. A count that
    // is not in the file stays at the size of the list, zero for a new object.
    std::size_t points = o.points.size(), bulges = o.bulges.size(), widths = o.widths.size(), ids = 0;
    f.bl(points);
    if (o.flags & LightPolyline::HasBulges) f.bl(bulges);
    if (f.since(Version::R2010) && o.flags & LightPolyline::HasIds) f.bl(ids);
    if (o.flags & LightPolyline::HasWidths) f.bl(widths);
    // The first point stands in full; since 2000 each later one is coded against the point before
    // it. The pointer leads into o.points, so f.list must not move earlier points while it runs.
    const Point *before = nullptr;
    f.list(o.points, points, [&](Point &p) {
        if (f.since(Version::R2000) && before) {
            f.dd(p.x, before->x);
            f.dd(p.y, before->y);
        } else {
            f.point2(p);
        }
        before = &p;
    });
    f.list(o.bulges, bulges, [&](double &b) { f.bd(b); });
    // The ids are read over and not kept.
    for (; ids > 0; --ids)
        f.bl(0);
    f.list(o.widths, widths, [&](LightPolyline::Widths &w) { f.bd(w.start, w.end); });
}

// Polylines and meshes whose vertices are entities of their own.
struct PolylineObject {
    int flags = 0, curve = 0; // flags: 1 closed, 2 curve fit, 4 spline fit, 32 closed across (meshes)
    double startWidth = 0, endWidth = 0, thickness = 0, elevation = 0;
    Point normal{0, 0, 1};
    int m = 0, n = 0; // of meshes; of face meshes the vertices and the faces
    Handle first = 0, last = 0, end = 0;
    std::vector<Handle> vertices; // since 2004
};

// The type chooses the layout, and it must be the type that the object has in the file: the same
// flags and curve come in the other order for 3D polylines, and not at all for face meshes.
void fields(auto &f, PolylineObject &o, unsigned type) {
    switch (type) {
    case Polyline2dType:
        f.bs(o.flags, o.curve);
        f.bd(o.startWidth, o.endWidth);
        f.thickness(o.thickness);
        f.bd(o.elevation);
        f.normal(o.normal);
        break;
    case Polyline3dType:
        f.rc(o.curve, o.flags);
        break;
    case FaceMeshType:
        f.bs(o.m, o.n);
        break;
    default:
        f.bs(o.flags, o.curve, o.m, o.n, 0, 0);
    }
    std::size_t count = 0;
    // Since 2004 the polyline lists its vertices. Before, it names only the first and the last,
    // and those between are reached through the chain of entity heads.
    if (f.since(Version::R2004)) {
        f.bl(count);
        f.handles(HardOwner, o.vertices, count);
    } else {
        f.h(SoftPointer, o.first, o.last);
    }
    f.h(HardOwner, o.end);
}

struct VertexObject {
    int flags = 0; // 1 and 8 made by fitting a curve, 16 of its frame: not drawn
    Point at;
    double startWidth = 0, endWidth = 0, bulge = 0;
    int corners[4] = {}; // of faces: from 1 on, negative where the edge is not drawn
};

void fields(auto &f, VertexObject &o, unsigned type) {
    // A face has nothing but its corner numbers: neither flags nor a place, so the rest must not
    // be read.
    if (type == FaceType) {
        f.bs(o.corners[0], o.corners[1], o.corners[2], o.corners[3]);
        return;
    }
    f.rc(o.flags);
    f.point(o.at);
    if (type != Vertex2dType) return;
    f.bd(o.startWidth);
    // A negative start width stands for both ends and no end width follows: -0.5 gives 0.5 at the
    // start and at the end.
    if (o.startWidth >= 0)
        f.bd(o.endWidth);
    else
        o.startWidth = o.endWidth = -o.startWidth;
    f.bd(o.bulge);
    if (f.since(Version::R2010)) f.bl(0);
    f.bd(0.0);
}

// Holds either control points with knots or fit points with tangents, as the form in the file
// says; the other lists stay empty in a new object.
struct SplineObject {
    int degree = 3;
    bool closed = false, periodic = false, rational = false;
    std::vector<double> knots, weights;
    std::vector<Point> control, fit;
    Point startTangent, endTangent;
};

template <class F>
void fields(F &f, SplineObject &o) {
    // The form is 1 for control points and 2 for fit points. When writing, control points win if
    // there are any.
    int form = o.control.empty() ? 2 : 1, flags = 0, knotKind = 0;
    f.bl(form);
    if (f.since(Version::R2013)) {
        f.bl(flags, knotKind);
        // Since 2013 these two numbers overrule the form read before: flags 1 with knot kind 0
        // gives fit points, flags 1 with kind 15 control points, and flags 0 control points as
        // well.
        form = flags & 1 && knotKind != 15 ? 2 : 1;
    }
    f.bl(o.degree);
    if (form & 1) {
        std::size_t knots = o.knots.size(), control = o.control.size();
        bool weighted = !o.weights.empty();
        f.b(o.rational, o.closed, o.periodic);
        f.bd(1e-7, 1e-7);
        f.bl(knots, control);
        f.b(weighted);
        f.list(o.knots, knots, [&](double &k) { f.bd(k); });
        // Each weight stands right behind its point, so the list grows by a placeholder that the
        // next call fills. When writing with weights, there must be one for each control point,
        // since at counts along with them.
        if constexpr (F::reading) o.weights.clear();
        std::size_t at = 0;
        f.list(o.control, control, [&](Point &p) {
            f.point(p);
            if (weighted) {
                if constexpr (F::reading) o.weights.push_back(1);
                f.bd(o.weights[at++]);
            }
        });
    } else {
        std::size_t fit = o.fit.size();
        f.bd(1e-10);
        f.point(o.startTangent, o.endTangent);
        f.bl(fit);
        f.list(o.fit, fit, [&](Point &p) { f.point(p); });
    }
}

// Four corners, in a plane (solid, trace: the last two change places) or in space (3D face).
struct CornersObject {
    Point corner[4], normal{0, 0, 1};
    double thickness = 0, elevation = 0;
    int hiddenEdges = 0; // a bit each
};

void fields(auto &f, CornersObject &o, unsigned type) {
    // Solids and traces store flat corners and one elevation for all four. Only 3D faces have a
    // height at each corner.
    if (type != Face3dType) {
        f.thickness(o.thickness);
        f.bd(o.elevation);
        f.point2(o.corner[0], o.corner[1], o.corner[2], o.corner[3]);
        f.normal(o.normal);
        return;
    }
    if (!f.since(Version::R2000)) {
        f.point(o.corner[0], o.corner[1], o.corner[2], o.corner[3]);
        f.bs(o.hiddenEdges);
        return;
    }
    // flat speaks of the first corner alone: its height is left out when it is zero. The other
    // heights are coded against the corner before, so the corners must go in order. hiddenEdges is
    // left out when no edge is hidden.
    bool allEdges = o.hiddenEdges == 0, flat = o.corner[0].z == 0;
    f.b(allEdges, flat);
    f.point2(o.corner[0]);
    if (!flat) f.rd(o.corner[0].z);
    for (int i = 1; i < 4; ++i) {
        f.dd(o.corner[i].x, o.corner[i - 1].x);
        f.dd(o.corner[i].y, o.corner[i - 1].y);
        f.dd(o.corner[i].z, o.corner[i - 1].z);
    }
    if (!allEdges) f.bs(o.hiddenEdges);
}

struct BlockStartObject {
    QString name;
};

void fields(auto &f, BlockStartObject &o) {
    f.t(o.name);
}

struct InsertObject {
    Point at, scale{1, 1, 1}, normal{0, 0, 1};
    double rotation = 0;
    int columns = 1, rows = 1;
    double columnStep = 0, rowStep = 0;
    Handle block = 0, first = 0, last = 0, end = 0;
    std::vector<Handle> attributes; // since 2004
    bool hasAttributes = false;
};

// Reads or writes plain inserts, grids and the beginning of drawn tables, as the type says. The
// object must be new when reading, because parts of the scale that are left out rely on its
// default of 1.
void fields(auto &f, InsertObject &o, unsigned type) {
    f.point(o.at);
    if (!f.since(Version::R2000)) {
        f.point(o.scale);
    } else {
        Point &s = o.scale;
        int form = 0; // what is left out: nothing, 1 x, 2 y and z, 3 all
        // For writing, the shortest form that fits: (2, 2, 2) gives 2, (1, 2, 3) gives 1, (1, 1,
        // 1) gives 3 and (2, 3, 4) gives 0. The test for 1 comes second so that it overrules form
        // 2. When reading, the form from the file replaces this choice.
        if (s.x == s.y && s.x == s.z) form = 2;
        if (s.x == 1) form = s == Point{1, 1, 1} ? 3 : 1;
        f.bb(form);
        if (form == 0 || form == 2) f.rd(s.x);
        if (form == 0 || form == 1) {
            f.dd(s.y, s.x);
            f.dd(s.z, s.x);
        } else {
            // In form 3 nothing was read, so x is still 1 and the others become 1 too.
            s.y = s.z = s.x;
        }
    }
    f.bd(o.rotation);
    f.point(o.normal);
    f.b(o.hasAttributes);
    std::size_t count = 0;
    if (f.since(Version::R2004) && o.hasAttributes) f.bl(count);
    // Other types store no grid and keep one column and one row.
    if (type == GridInsertType) {
        f.bs(o.columns, o.rows);
        f.bd(o.columnStep, o.rowStep);
    }
    f.h(HardPointer, o.block);
    // A drawn table ends here even if it has attributes, and its attribute handles stay unset.
    if (!o.hasAttributes || type == DrawnTableType) return;
    if (f.since(Version::R2004))
        f.handles(HardOwner, o.attributes, count);
    else
        f.h(SoftPointer, o.first, o.last);
    f.h(HardOwner, o.end);
}

struct LeaderObject {
    int annotation = 3, curve = 0; // annotation: 0 text, 1 tolerance, 2 block, 3 none; curve: 1 smooth
    std::vector<Point> points;
    Point origin, normal{0, 0, 1}, axis{1, 0, 0}, offset, endOffset;
    bool arrow = true;
    Handle note = 0, style = 0;
};

// The constants hold the places of fields that the object does not keep; without them all that
// follows would shift. Some of these places exist only in older versions.
void fields(auto &f, LeaderObject &o) {
    f.b(0);
    f.bs(o.annotation, o.curve);
    std::size_t count = o.points.size();
    f.bl(count);
    f.list(o.points, count, [&](Point &p) { f.point(p); });
    f.point(o.origin, o.normal, o.axis, o.offset, o.endOffset);
    if (!f.since(Version::R2000)) f.bd(0.0);
    if (!f.since(Version::R2010)) f.bd(0.0, 0.0);
    f.b(0, o.arrow);
    f.bs(0);
    if (!f.since(Version::R2000)) {
        f.bd(0.0);
        f.b(0, 0);
        f.bs(0, 0);
    }
    f.b(0, 0);
    f.h(SoftOwner, o.note);
    f.h(HardPointer, o.style);
}

struct ToleranceObject {
    Point at, axis{1, 0, 0}, normal{0, 0, 1};
    QString text;
    Handle style = 0;
};

void fields(auto &f, ToleranceObject &o) {
    // Three values that only files before 2000 have; they are not kept.
    if (!f.since(Version::R2000)) {
        f.bs(0);
        f.bd(0.0, 0.0);
    }
    f.point(o.at, o.axis, o.normal);
    f.t(o.text);
    f.h(HardPointer, o.style);
}

struct MultilineObject {
    double scale = 1;
    int justification = 0, flags = 1; // flags: 2 closed
    Point base, normal{0, 0, 1};
    struct Parameters {
        std::vector<double> line, fill;
    };
    // A corner of the multiline. lines has one entry for each line of the style, in the same order
    // at every vertex.
    struct Vertex {
        Point at, direction, miter;
        std::vector<Parameters> lines; // the first number of each: how far it lies out along the miter
    };
    std::vector<Vertex> vertices;
    Handle style = 0;
};

void fields(auto &f, MultilineObject &o) {
    // The number of lines is stored once for the whole entity, so all vertices must have as many
    // as the first.
    std::size_t lines = o.vertices.empty() ? 0 : o.vertices[0].lines.size(), count = o.vertices.size();
    f.bd(o.scale);
    f.rc(o.justification);
    f.point(o.base, o.normal);
    f.bs(o.flags);
    f.rc(lines);
    f.bs(count);
    f.list(o.vertices, count, [&](MultilineObject::Vertex &v) {
        f.point(v.at, v.direction, v.miter);
        f.list(v.lines, lines, [&](MultilineObject::Parameters &p) {
            // For each line two lists follow one another, each with its own count: first the
            // numbers of the line, then those of the fill.
            for (std::vector<double> *const numbers : {&p.line, &p.fill}) {
                std::size_t size = numbers->size();
                f.bs(size);
                f.list(*numbers, size, [&](double &x) { f.bd(x); });
            }
        });
    });
    f.h(HardPointer, o.style);
}

struct ViewportObject {
    Point centre, target, direction{0, 0, 1}, viewCentre;
    double width = 0, height = 0, twist = 0, viewHeight = 0, lens = 50;
    int status = 0x8020;
    std::vector<Handle> frozen;
    Handle clip = 0, record = 0; // record: of the viewports that stand on the current paper, up to 2000
};

// Before 2000 only the frame and the record are here. Later the whole view follows, with constants
// in the places of settings that are not kept.
void fields(auto &f, ViewportObject &o) {
    f.point(o.centre);
    f.bd(o.width, o.height);
    if (!f.since(Version::R2000)) {
        f.h(HardPointer, o.record);
        return; // the view stands in the extended data
    }
    f.point(o.target, o.direction);
    f.bd(o.twist, o.viewHeight, o.lens, 0.0, 0.0, 0.0);
    f.point2(o.viewCentre, Point{}, Point{10, 10}, Point{10, 10});
    f.bs(100);
    if (f.since(Version::R2007)) f.bs(0);
    std::size_t frozen = o.frozen.size();
    f.bl(frozen, o.status);
    f.t(QString());
    f.rc(0);
    f.b(0, 1);
    axisFields(f);
    if (f.since(Version::R2004)) f.bs(0);
    lightFields(f);
    // The handles keep this order, and the empty ones at the end stand for those that are not
    // kept. The record is among them only before 2004.
    f.handles(HardPointer, o.frozen, frozen);
    f.h(HardPointer, o.clip);
    if (!f.since(Version::R2004)) f.h(HardPointer, o.record);
    f.h(HardPointer, Handle(), Handle());
    if (f.since(Version::R2007)) f.h(HardPointer, Handle(), Handle(), Handle(), Handle());
}

// A picture; without one, and filled with the background, it is a wipeout.
struct ImageObject {
    // The edges of the picture are these steps times the number of pixels: a u of length 0.1 and
    // 200 pixels make 20 units.
    Point at, u, v; // one pixel to the right, and one up
    Point pixels;
    int display = 7, clipKind = 1; // 1 box, 2 polygon; display: 4 clipped
    bool clipped = false;
    std::vector<Point> clip; // pixels from the upper left corner, half a pixel less
    Handle definition = 0, reactor = 0;
};

void fields(auto &f, ImageObject &o) {
    f.bl(0);
    f.point(o.at, o.u, o.v);
    f.point2(o.pixels);
    f.bs(o.display);
    f.b(o.clipped);
    f.rc(50, 50, 0);
    if (f.since(Version::R2010)) f.b(0);
    f.bs(o.clipKind);
    // A box has two corners and no count in the file; a polygon has its count in front. clipKind
    // must be known before either.
    std::size_t corners = o.clipKind == 1 ? 2 : o.clip.size();
    if (o.clipKind != 1) f.bl(corners);
    f.list(o.clip, corners, [&](Point &p) { f.point2(p); });
    f.h(HardPointer, o.definition);
    f.h(HardOwner, o.reactor);
}

} // namespace engine::files::dwg
