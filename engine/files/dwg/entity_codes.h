// Entities under the codes of DXF. A FromGroups finds what our own DXF writer gives, and no more.
#pragma once

#include "files/dwg/dimension_object.h"
#include "files/dwg/groups.h"
#include "files/dwg/hatch_object.h"
#include "files/dwg/text_objects.h"

namespace engine::files::dwg {

// One body serves both directions, here and in most of the templates below: a ToGroups takes the
// values out of the object, a FromGroups puts them in. That is why the object is not const even
// when it is only written out.
void codes(auto &g, LineObject &o) {
    g.point(10, o.start);
    g.point(11, o.end);
    g.real(39, o.thickness);
    g.normal(o.normal);
}

void codes(auto &g, PointObject &o) {
    g.point(10, o.at);
    g.real(39, o.thickness);
    g.normal(o.normal);
    g.angle(50, o.axis);
}

void codes(auto &g, CircleObject &o) {
    g.point(10, o.centre);
    g.real(40, o.radius);
    g.real(39, o.thickness);
    g.normal(o.normal);
}

void codes(auto &g, ArcObject &o) {
    // The cast picks the overload for circles; without it this function would call itself without
    // end.
    codes(g, static_cast<CircleObject &>(o));
    g.angle(50, o.start);
    g.angle(51, o.end);
}

void codes(auto &g, EllipseObject &o) {
    g.point(10, o.centre);
    g.point(11, o.major);
    g.normal(o.normal);
    g.real(40, o.ratio, 1);
    g.real(41, o.start);
    g.real(42, o.end, 2 * pi);
}

void codes(auto &g, RayObject &o) {
    g.point(10, o.at);
    g.point(11, o.direction);
}

// Corners have the codes 10 to 13. A 3D face keeps a z for each corner and ends with its hidden
// edges, while the other types lie flat at one elevation and so need thickness and normal.
void codes(auto &g, CornersObject &o, unsigned type) {
    for (int i = 0; i < 4; ++i)
        if (type == Face3dType)
            g.point(10 + i, o.corner[i]);
        else
            g.raised(10 + i, o.corner[i], o.elevation);
    if (type == Face3dType) {
        g.number(70, o.hiddenEdges);
        return;
    }
    g.real(39, o.thickness);
    g.normal(o.normal);
}

// Both points share the one elevation. The vertical alignment is 73 for a text but 74 for
// attributes, where DXF uses 73 for the length of the field.
void codes(auto &g, TextObject &o, unsigned type) {
    g.raised(10, o.insert, o.elevation);
    g.real(40, o.height);
    g.text(1, o.text);
    g.angle(50, o.rotation);
    g.real(41, o.width, 1);
    g.angle(51, o.oblique);
    g.name(7, o.style);
    g.number(71, o.effects);
    g.number(72, o.horizontal);
    g.raised(11, o.align, o.elevation);
    g.real(39, o.thickness);
    g.normal(o.normal);
    g.number(type == TextType ? 73 : 74, o.vertical);
}

void codes(auto &g, AttributeObject &o, unsigned type) {
    // The formatting is removed before the text is handed on below. Clearing the flag keeps a
    // second call from treating plain text as formatted.
    if (std::exchange(o.lines, false)) o.text = withoutFormat(o.text).plain;
    codes(g, static_cast<TextObject &>(o), type);
    g.text(2, o.tag);
    g.number(70, o.flags);
    if (type == AttributeDefinitionType) g.text(3, o.prompt);
}

// As DXF has them, embedded in the text.
std::vector<dxf::Group> groupsOf(const MultilineTextObject::Columns &columns);

template <class G>
void codes(G &g, MultilineTextObject &o) {
    g.point(10, o.insert);
    g.real(40, o.height);
    g.real(41, o.width);
    g.number(71, o.attachment);
    g.longText(1, 3, o.text);
    g.name(7, o.style);
    g.normal(o.normal);
    // The object holds a direction where DXF may give an angle. Reading makes the axis from 50, so
    // that 90 degrees become (0, 1), and only then asks for 11; the order must stay so. Writing
    // gives the direction alone.
    double rotation = angle({}, o.axis);
    if constexpr (G::reading) g.angle(50, rotation);
    o.axis = G::reading ? polar({}, rotation, 1) : o.axis;
    g.point(11, o.axis);
    g.real(44, o.spacing, 1);
    g.number(90, o.backdrop);
    g.real(45, o.backdropSize, 1.5);
    g.number(63, o.backdropColour.index, 256);
    // Columns go only outwards, apart from the entity's own groups, as their codes 41, 44, 45 and
    // 71 have other meanings there.
    if constexpr (!G::reading) g.to.embedded = groupsOf(o.columns);
}

void codes(auto &g, InsertObject &o) {
    g.number(66, o.hasAttributes);
    g.name(2, o.block);
    g.point(10, o.at);
    g.real(41, o.scale.x, 1);
    g.real(42, o.scale.y, 1);
    g.real(43, o.scale.z, 1);
    g.angle(50, o.rotation);
    g.number(70, o.columns, 1);
    g.number(71, o.rows, 1);
    g.real(44, o.columnStep);
    g.real(45, o.rowStep);
    g.normal(o.normal);
}

void codes(auto &g, ToleranceObject &o) {
    g.name(3, o.style);
    g.point(10, o.at);
    g.text(1, o.text);
    g.normal(o.normal);
    g.point(11, o.axis);
}

template <class G>
void codes(G &g, DimensionObject &o, unsigned type) {
    // Links the type of the object to DXF's number for the kind and to the codes of its points, in
    // the order in which DimensionObject holds them. A zero ends the codes, so a radius takes only
    // points 0 and 1, as 10 and 15.
    struct Kind {
        unsigned type;
        int number;
        int codes[5]; // of its points
    };
    static constexpr Kind kinds[] = {{LinearDimension, 0, {13, 14, 10}},
                                     {AlignedDimension, 1, {13, 14, 10}},
                                     {AngularLinesDimension, 2, {16, 13, 14, 15, 10}},
                                     {DiameterDimension, 3, {15, 10}},
                                     {RadiusDimension, 4, {10, 15}},
                                     {AngularDimension, 5, {10, 13, 14, 15}},
                                     {OrdinateDimension, 6, {10, 13, 14}}};
    // The search stops before the last entry, so a type that is not found counts as an ordinate
    // and the result can always be used.
    const Kind &kind =
        *std::find_if(std::begin(kinds), std::end(kinds) - 1, [&](const Kind &k) { return k.type == type; });
    // DXF has bit 128 for text that was moved, the reverse of bit 1 in the object. For a linear
    // dimension 0x0B gives 0 | 32 = 32, and reading 32 gives 8 | 1 | 2 = 0x0B again.
    int flags = kind.number | (o.flags & 2 ? 32 : 0) | (o.alongX ? 64 : 0) | (o.flags & 1 ? 0 : 128);
    g.number(70, flags, -1);
    if constexpr (G::reading) {
        o.flags = 8 | (flags & 128 ? 0 : 1) | (flags & 32 ? 2 : 0);
        o.alongX = flags & 64;
    }
    g.name(2, o.block);
    g.name(3, o.style);
    for (int i = 0; i < 5 && kind.codes[i]; ++i)
        g.point(kind.codes[i], o.points[i]);
    g.raised(11, o.textAt, o.elevation);
    g.text(1, o.text);
    g.number(71, o.attachment);
    g.real(42, o.measured);
    g.angle(53, o.textRotation);
    g.angle(51, o.horizontal);
    g.normal(o.normal);
    g.real(40, o.leader);
    g.angle(50, o.rotation);
    g.angle(52, o.oblique);
}

template <class G>
void codes(G &g, PolylineObject &o, unsigned type) {
    // DXF tells the kind of polyline by a bit, the object by its type. The bit is added on the way
    // out and removed on the way in: a mesh with flags 1 is written as 17 and read as 1.
    int kind = 0;
    if (type == Polyline3dType) kind = 8;
    if (type == MeshType) kind = 16;
    if (type == FaceMeshType) kind = 64;
    int flags = o.flags | kind;
    g.number(70, flags);
    if constexpr (G::reading) o.flags = flags & ~kind;
    // Only the elevation counts here; the point itself is not kept.
    Point at;
    g.raised(10, at, o.elevation);
    g.real(39, o.thickness);
    g.real(40, o.startWidth);
    g.real(41, o.endWidth);
    g.number(71, o.m);
    g.number(72, o.n);
    g.number(75, o.curve);
    g.normal(o.normal);
}

void codes(auto &g, VertexObject &o, unsigned type) {
    g.point(10, o.at);
    g.always(40, o.startWidth); // without them the polyline's would count
    g.always(41, o.endWidth);
    g.real(42, o.bulge);
    // A face is known among the vertices by 128 alone, which takes the place of its own flags. The
    // result is stored back, so it is in the object after writing as well.
    int flags = type == FaceType ? 128 : o.flags;
    g.number(70, flags);
    o.flags = flags;
    for (int i = 0; i < 4; ++i)
        g.number(71 + i, o.corners[i]);
}

void codes(auto &g, ViewportObject &o) {
    g.point(10, o.centre);
    g.real(40, o.width);
    g.real(41, o.height);
    g.point(12, o.viewCentre);
    g.point(16, o.direction);
    g.point(17, o.target);
    g.real(42, o.lens);
    g.real(45, o.viewHeight);
    g.angle(51, o.twist);
    g.number(90, o.status);
    g.handles(331, o.frozen);
    g.handle(340, o.clip);
}

void codes(auto &g, SplineObject &o) {
    // Closed is 1, periodic 2 and rational 4, so a closed rational spline has 5. Only the closed
    // bit is put back into the object.
    int flags = o.closed | o.periodic << 1 | o.rational << 2;
    g.number(70, flags);
    o.closed = flags & 1;
    g.number(71, o.degree, 3);
    g.reals(40, o.knots);
    g.reals(41, o.weights);
    g.points(10, o.control);
    // Tangents matter only for a spline given by its fit points. The control points must have been
    // read before this test.
    if (o.control.empty()) {
        g.point(12, o.startTangent);
        g.point(13, o.endTangent);
    }
    g.points(11, o.fit);
}

void codes(auto &g, LeaderObject &o) {
    g.name(3, o.style);
    g.always(71, o.arrow, 1);
    g.number(72, o.curve);
    g.always(73, o.annotation, 3);
    g.points(10, o.points);
    // The origin follows the first point, so this must come after the points; without points it
    // stays as it was.
    if (!o.points.empty()) o.origin = o.points.front();
    g.handle(340, o.note);
    g.normal(o.normal);
    g.point(211, o.axis);
    g.point(212, o.offset);
    g.point(213, o.endOffset);
}

void codes(auto &g, ImageObject &o) {
    g.point(10, o.at);
    g.point(11, o.u);
    g.point(12, o.v);
    g.point(13, o.pixels);
    g.handle(340, o.definition);
    g.handle(360, o.reactor);
    g.always(70, o.display);
    g.always(280, o.clipped);
    g.always(71, o.clipKind);
    g.points(14, o.clip);
}

// ---- These differ by direction. A ToGroups gets what our reader takes, and no more.

void codes(ToGroups &g, const LightPolyline &o);
// These plain overloads are chosen before a template that fits equally well. Here bulges, widths
// and flags are worked out from the groups, which one body for both directions could not do.
void codes(FromGroups &g, LightPolyline &o);
void codes(ToGroups &g, const MultilineObject &o);
void codes(ToGroups &g, const HatchObject &o);
void codes(FromGroups &g, HatchObject &o);

} // namespace engine::files::dwg
