// Which reader takes which kind of entity.
#include "files/dxf/reading.h"

#include <algorithm>

namespace engine::files::dxf {

// Compares the type with the table from top to bottom, byte for byte, so the names must be in
// capitals as in the file. The result points into the table and must not be deleted; it is null
// for a kind that isn't listed.
const EntityReader *entityReader(QByteArrayView type) {
    struct Entry {
        QByteArrayView type;
        EntityReader reader;
    };
    // Marks kinds whose points are in the coordinates of the plane that code 210 gives, as with
    // ARC or TEXT. LINE, ELLIPSE and SPLINE have theirs in those of the drawing; marking them too
    // would turn them a second time.
    constexpr bool planar = true;
    // Static, because callers get a pointer to an entry that must outlive the call.
    static const Entry entries[] = {
        {"3DFACE", {readFace}},
        {"3DSOLID", {readForeign}},
        {"ACAD_TABLE", {readInsert, planar}}, // drawn as a block
        {"ARC", {readArc, planar}},
        {"ARC_DIMENSION", {readDimension}},
        {"ATTDEF", {readAttributeDefinition, planar}},
        {"BODY", {readForeign}},
        {"CIRCLE", {readCircle, planar}},
        {"DIMENSION", {readDimension}},
        {"ELLIPSE", {readEllipse}},
        {"HATCH", {readHatch, planar}},
        {"HELIX", {readSpline}},
        {"IMAGE", {readImageReference}},
        {"INSERT", {readInsert, planar}},
        {"LARGE_RADIAL_DIMENSION", {readDimension}},
        {"LEADER", {readLeader}},
        {"LINE", {readLine}},
        {"LWPOLYLINE", {readLightPolyline, planar}},
        {"MLINE", {readMultiline}},
        {"MTEXT", {readMultilineText}},
        {"MULTILEADER", {readMultileader}},
        {"POINT", {readPoint}},
        {"POLYLINE", {readForeign, planar}}, // with its vertices
        {"RAY", {readEndlessLine}},
        {"REGION", {readForeign}},
        {"SOLID", {readSolid, planar}},
        {"SPLINE", {readSpline}},
        {"TEXT", {readText, planar}},
        {"TOLERANCE", {readForeign}},
        {"TRACE", {readSolid, planar}},
        {"VIEWPORT", {readViewport}},
        {"WIPEOUT", {readWipeout}},
        {"XLINE", {readEndlessLine}},
    };
    const Entry *found =
        std::find_if(std::begin(entries), std::end(entries), [&](const Entry &e) { return e.type == type; });
    return found == std::end(entries) ? nullptr : &found->reader;
}

} // namespace engine::files::dxf
