// Which object holds which kind of entity, and what DXF calls it.
#pragma once

#include "files/dwg/entity_codes.h"

#include <tuple>

namespace engine::files::dwg {

template <class Object, unsigned... types>
struct Kind {
    static bool visitNew(unsigned type, auto &visit) { return ((type == types) || ...) && (visit(Object()), true); }
};
using Kinds = std::tuple<
    Kind<LineObject, LineType>, Kind<LightPolyline, LightPolylineType>, Kind<TextObject, TextType>,
    Kind<InsertObject, InsertType, GridInsertType, DrawnTableType>, Kind<ArcObject, ArcType>,
    Kind<CircleObject, CircleType>, Kind<HatchObject, HatchType>, Kind<MultilineTextObject, MultilineTextType>,
    Kind<AttributeObject, AttributeType, AttributeDefinitionType>, Kind<PointObject, PointType>,
    Kind<VertexObject, Vertex2dType, Vertex3dType, MeshVertexType, FaceVertexType, FaceType>,
    Kind<PolylineObject, Polyline2dType, Polyline3dType, MeshType, FaceMeshType>,
    Kind<DimensionObject, OrdinateDimension, LinearDimension, AlignedDimension, AngularDimension, AngularLinesDimension,
         RadiusDimension, DiameterDimension>,
    Kind<EllipseObject, EllipseType>, Kind<SplineObject, SplineType>,
    Kind<CornersObject, SolidType, TraceType, Face3dType>, Kind<ViewportObject, ViewportType>,
    Kind<RayObject, RayType, XlineType>, Kind<LeaderObject, LeaderType>, Kind<ToleranceObject, ToleranceType>,
    Kind<MultilineObject, MultilineType>, Kind<ImageObject, ImageType, WipeoutType>>;

// Calls visit with an empty object of that kind; false for a kind that is not known here.
bool withObject(unsigned type, auto visit) {
    return std::apply([&](auto... kind) { return (kind.visitNew(type, visit) || ...); }, Kinds());
}

QByteArrayView nameOf(unsigned type);       // empty when DXF has none
unsigned typeOf(const dxf::Object &object); // 0: unknown

} // namespace engine::files::dwg
