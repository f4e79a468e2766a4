// The readers of all kinds of entities by their names in the file.
#include "files/dxf/reading.h"

#include <algorithm>

namespace engine::files::dxf {

// The match is exact, letter case included, and the first hit counts. The pointer leads into a
// table that stays for the whole run, so it can be kept and is never to be deleted; null means
// that no row has the name, and a caller has to test for that.
const ShapeReader *shapeReader(QByteArrayView type) {
    struct Entry {
        QByteArrayView type;
        ShapeReader reader;
    };
    // Names for the flags in the rows. They go by position, so a row that wants only the second
    // one has to write !planar first.
    constexpr bool planar = true, redrawn = true;
    // Built once, at the first call. Several names may share a reader, as SOLID and TRACE share
    // readSolid, but a name repeated further down would never be reached.
    static const Entry entries[] = {
        {"3DFACE", {readFace}},
        {"3DSOLID", {readBody}},
        {"ACAD_TABLE", {readInsert, planar, redrawn}}, // drawn as a block
        {"ARC", {readArc, planar}},
        {"ARC_DIMENSION", {readDimension, !planar, redrawn}},
        {"ATTDEF", {readAttributeDefinition, planar}},
        {"BODY", {readBody}},
        {"CIRCLE", {readCircle, planar}},
        {"DIMENSION", {readDimension}},
        {"ELLIPSE", {readEllipse}},
        {"HATCH", {readHatch, planar}},
        {"HELIX", {readSpline, !planar, redrawn}},
        {"IMAGE", {readImageReference}},
        {"INSERT", {readInsert, planar}},
        {"LARGE_RADIAL_DIMENSION", {readDimension, !planar, redrawn}},
        {"LEADER", {readLeader}},
        {"LINE", {readLine}},
        {"LWPOLYLINE", {readLightPolyline, planar}},
        {"MLINE", {readMultiline, !planar, redrawn}},
        {"MTEXT", {readMultilineText}},
        {"MULTILEADER", {readMultileader, !planar, redrawn}},
        {"POINT", {readPoint}},
        {"POLYLINE", {readForeign, planar}}, // with its vertices
        {"RAY", {readEndlessLine}},
        {"REGION", {readBody}},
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
