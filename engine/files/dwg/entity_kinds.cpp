/*
 * Translates between the type numbers of a DWG file and the entity names of DXF, in both
 * directions. nameOf folds several types into one name for dimensions, vertices and polylines, and
 * typeOf splits them again by the bits of group 70. What is left goes through one table, searched
 * by number one way and by name the other.
 */
#include "files/dwg/entity_kinds.h"

namespace engine::files::dwg {
namespace {

// The first row with a name wins in typeOf: INSERT gives InsertType, never the grid or the drawn
// table, so InsertType has to stay above them.
constexpr struct {
    unsigned type;
    const char *name;
} names[] = {{LineType, "LINE"},
             {LightPolylineType, "LWPOLYLINE"},
             {TextType, "TEXT"},
             {InsertType, "INSERT"},
             {GridInsertType, "INSERT"},
             {DrawnTableType, "INSERT"}, // drawn as the block that it begins with
             {ArcType, "ARC"},
             {CircleType, "CIRCLE"},
             {HatchType, "HATCH"},
             {MultilineTextType, "MTEXT"},
             {AttributeType, "ATTRIB"},
             {AttributeDefinitionType, "ATTDEF"},
             {PointType, "POINT"},
             {EllipseType, "ELLIPSE"},
             {SplineType, "SPLINE"},
             {SolidType, "SOLID"},
             {TraceType, "TRACE"},
             {Face3dType, "3DFACE"},
             {ShapeType, "SHAPE"},
             {ViewportType, "VIEWPORT"},
             {RayType, "RAY"},
             {XlineType, "XLINE"},
             {LeaderType, "LEADER"},
             {ToleranceType, "TOLERANCE"},
             {MultilineType, "MLINE"},
             {ImageType, "IMAGE"},
             {WipeoutType, "WIPEOUT"},
             {RegionType, "REGION"},
             {Solid3dType, "3DSOLID"},
             {BodyType, "BODY"},
             {OleFrameType, "OLEFRAME"},
             {Ole2FrameType, "OLE2FRAME"},
             {ProxyEntity, "ACAD_PROXY_ENTITY"},
             {SequenceEnd, "SEQEND"}};

} // namespace

QByteArrayView nameOf(unsigned type) {
    // Both ranges rely on the type numbers: everything between the two ends must be of the same
    // family.
    if (type >= OrdinateDimension && type <= DiameterDimension) return "DIMENSION";
    if (type >= Vertex2dType && type <= FaceType) return "VERTEX";
    if (type == Polyline2dType || type == Polyline3dType || type == MeshType || type == FaceMeshType) return "POLYLINE";
    for (const auto &known : names)
        if (known.type == type) return known.name;
    return {};
}

unsigned typeOf(const dxf::Object &object) {
    const dxf::Groups g = object;
    const int flags = g.integer(70);
    if (object.type == "DIMENSION") {
        // Indexed by the low three bits of group 70: 36 & 7 is 4, a radius. The eighth entry keeps
        // an index of 7 inside the array.
        static constexpr Type kinds[] = {LinearDimension, AlignedDimension, AngularLinesDimension, DiameterDimension,
                                         RadiusDimension, AngularDimension, OrdinateDimension,     LinearDimension};
        return kinds[flags & 7];
    }
    if (object.type == "POLYLINE") {
        // With several bits set the order decides: 8 goes before 16, and 16 before 64.
        if (flags & 8) return Polyline3dType;
        if (flags & 16) return MeshType;
        return flags & 64 ? FaceMeshType : Polyline2dType;
    }
    if (object.type == "VERTEX") {
        // Bit 128 comes first because 64 has two meanings: 192 is a vertex of a face mesh, 128
        // alone a face, 64 alone a vertex of a mesh.
        if (flags & 128) return flags & 64 ? FaceVertexType : FaceType;
        if (flags & 64) return MeshVertexType;
        return flags & 32 ? Vertex3dType : Vertex2dType;
    }
    for (const auto &known : names)
        if (object.type == known.name) return known.type;
    return 0;
}

} // namespace engine::files::dwg
