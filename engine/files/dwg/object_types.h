// The kinds of objects that have a number of their own.
// From 500 on the number is that of a class, which the file names.
#pragma once

namespace engine::files::dwg {

enum Type : unsigned {
    TextType = 1,
    AttributeType,
    AttributeDefinitionType,
    BlockStart,
    BlockEnd,
    SequenceEnd,
    InsertType,
    GridInsertType,
    Vertex2dType = 10,
    Vertex3dType,
    MeshVertexType,
    FaceVertexType,
    FaceType,
    Polyline2dType,
    Polyline3dType,
    ArcType,
    CircleType,
    LineType,
    OrdinateDimension,
    LinearDimension,
    AlignedDimension,
    AngularDimension,
    AngularLinesDimension,
    RadiusDimension,
    DiameterDimension,
    PointType,
    Face3dType,
    FaceMeshType,
    MeshType,
    SolidType,
    TraceType,
    ShapeType,
    ViewportType,
    EllipseType,
    SplineType,
    RegionType,
    Solid3dType,
    BodyType,
    RayType,
    XlineType,
    DictionaryType,
    OleFrameType,
    MultilineTextType,
    LeaderType,
    ToleranceType,
    MultilineType,
    BlockTable,
    BlockRecord,
    LayerTable,
    LayerRecord,
    TextStyleTable,
    TextStyleRecord,
    LinetypeTable = 56,
    LinetypeRecord,
    ViewTable = 60,
    ViewRecord,
    CoordinateTable,
    CoordinateRecord,
    WindowTable,
    WindowRecord,
    ApplicationTable,
    ApplicationRecord,
    DimensionStyleTable,
    DimensionStyleRecord,
    ViewportTable,
    ViewportRecord,
    GroupType,
    MultilineStyleType,
    Ole2FrameType,
    LightPolylineType = 77,
    HatchType,
    XrecordType,
    PlaceholderType,
    LayoutType = 82,
    ProxyEntity = 498,
    ProxyObject,
    FirstClass,
    // Kinds that are always classes; numbers of our own.
    ImageType = 0x10000,
    WipeoutType,
    ImageDefinitionType,
    ImageReactorType,
    DictionaryWithDefaultType,
    SortOrderType,
    PlotSettingsType,
    DrawnTableType,
    UnknownEntity,
    UnknownObject
};

// Some kinds share their fields and codes with others and must know which they are.
void fieldsOf(auto &f, auto &o, unsigned type) {
    if constexpr (requires { fields(f, o, type); })
        fields(f, o, type);
    else
        fields(f, o);
}
void codesOf(auto &g, auto &o, unsigned type) {
    if constexpr (requires { codes(g, o, type); })
        codes(g, o, type);
    else
        codes(g, o);
}

} // namespace engine::files::dwg
