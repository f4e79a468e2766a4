// Dimensions of all kinds. They differ in what they measure.
#pragma once

#include "files/dwg/entity_objects.h"

namespace engine::files::dwg {

struct DimensionObject {
    Point normal{0, 0, 1}, textAt;
    double elevation = 0, textRotation = 0, horizontal = 0, measured = 0;
    int flags = 0x0B;   // 1 text at its usual place, 2 the block belongs to this dimension only
    int attachment = 5; // as of a text of several lines
    QString text;       // empty: what is measured
    // Linear: two measured points and the dimension line. Angular with a vertex: arc, two points, vertex.
    // Angular of lines: arc, then both ends of each. Radius: centre, point. Diameter: both points. Ordinate: origin,
    // point, end.
    Point points[5];
    double rotation = 0, oblique = 0, leader = 0;
    bool alongX = false; // ordinate
    Handle style = 0, block = 0;
};

void fields(auto &f, DimensionObject &o, unsigned type) {
    if (f.since(Version::R2010)) f.rc(0);
    f.point(o.normal);
    f.point2(o.textAt);
    f.bd(o.elevation);
    f.rc(o.flags);
    f.t(o.text);
    f.bd(o.textRotation, o.horizontal);
    f.point(Point{1, 1, 1}); // scale and rotation of its block
    f.bd(0.0);
    if (f.since(Version::R2000)) {
        f.bs(o.attachment, 1);
        f.bd(1.0, o.measured);
    }
    if (f.since(Version::R2007)) f.b(0, 0, 0);
    f.point2(Point{});

    Point *const p = o.points;
    switch (type) {
    case LinearDimension:
    case AlignedDimension:
        f.point(p[0], p[1], p[2]);
        f.bd(o.oblique);
        if (type == LinearDimension) f.bd(o.rotation);
        break;
    case AngularDimension:
        f.point(p[0], p[1], p[2], p[3]);
        break;
    case AngularLinesDimension:
        f.point2(p[0]);
        f.point(p[1], p[2], p[3], p[4]);
        break;
    case RadiusDimension:
    case DiameterDimension:
        f.point(p[0], p[1]);
        f.bd(o.leader);
        break;
    default:
        f.point(p[0], p[1], p[2]);
        f.rc(o.alongX);
    }
    f.h(HardPointer, o.style, o.block);
}

} // namespace engine::files::dwg
