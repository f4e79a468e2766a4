#include "files/dwg/entity_codes.h"
#include "files/dwg/extended_codes.h"
#include "files/dwg/picture.h"
#include "files/dwg/table_codes.h"
#include "files/dwg/teller.h"

namespace engine::files::dwg {
namespace {

bool isPart(unsigned type) { // of a polyline, an insert or a block
    return type == AttributeType || type == SequenceEnd || type == BlockStart || type == BlockEnd ||
           (type >= Vertex2dType && type <= FaceType);
}
bool isEntity(unsigned type) {
    return (type > 0 && type < BlockTable && type != DictionaryType) || type == Ole2FrameType ||
           type == LightPolylineType || type == HatchType || type == ProxyEntity || type == ImageType ||
           type == WipeoutType || type == DrawnTableType || type == UnknownEntity;
}

} // namespace

void Teller::tellBlocks() {
    for (const Handle block : blocks)
        tellBlock(block);
    tellLost();
    std::fill(told.begin(), told.end(), false);
    for (const QByteArray &wanted : reader.wantedBlocks())
        for (const Handle block : blocks)
            if (name(block).toUpper() == wanted) tellBlock(block);
}

void Teller::tellBlock(Handle record, const std::vector<Handle> *found) {
    BlockObject block;
    if (!decode(record, BlockRecord, block)) return;
    viewports = 0;
    object.clear();
    object.add(2, name(record));
    object.add(70, block.external * 4 | block.overlay * 8);
    object.add(10, block.base);
    object.add(1, block.file.toUtf8());
    if (const Place *start = store.find(block.start))
        guarded(start->handle, [&] {
            object.data = groupsOf(store.open(*start).extended, container.version, container.codePage, *this);
        });
    tell("BLOCK");
    for (const Handle entity : found                    ? *found
                               : block.entities.empty() ? chain(block.first, block.last)
                                                        : block.entities)
        tellEntity(entity);
    object.clear();
    tell("ENDBLK");
}

// What belongs to a block that does not list it: a damaged drawing.
void Teller::tellLost() {
    std::map<Handle, std::vector<Handle>> lost;
    for (const Place &place : store.places()) {
        if (told[std::size_t(&place - store.places().data())] || !isEntity(place.type) || isPart(place.type)) continue;
        guarded(place.handle, [&] {
            FieldReader f = store.open(place);
            EntityHead head;
            fields(f, head);
            lost[head.space == EntityHead::Model   ? header.modelSpace
                 : head.space == EntityHead::Paper ? header.paperSpace
                                                   : head.owner]
                .push_back(place.handle);
        });
    }
    for (const auto &[owner, entities] : lost)
        tellBlock(owner, &entities);
}

// Before 2004 entities of a block are chained, as are the parts of an entity.
std::vector<Handle> Teller::chain(Handle first, Handle last) {
    std::vector<Handle> handles;
    for (Handle handle = first; handle && handles.size() < store.places().size();) {
        const Place *place = store.find(handle);
        if (!place) break;
        handles.push_back(handle);
        EntityHead head;
        const bool whole = guarded(handle, [&] {
            FieldReader f = store.open(*place);
            fields(f, head);
        });
        if (!whole || handle == last) break;
        handle = head.linked ? head.next : handle + 1;
    }
    return handles;
}

void Teller::tell(QByteArrayView as) {
    object.type = QByteArray::fromRawData(as.data(), as.size());
    reader.entity(object);
    if (++count % 4096 == 0) loading.progress(std::min(1., double(count) / double(told.size())));
}

void Teller::tellEntity(Handle handle) {
    const Place *place = store.find(handle);
    if (!place || !isEntity(place->type)) return;
    const auto index = std::size_t(place - store.places().data());
    if (told[index]) return;
    told[index] = true;
    guarded(handle, [&] {
        FieldReader f = store.open(*place);
        EntityHead head;
        fields(f, head);
        object.clear();
        addCommon(f, head);
        tellKind(f, place->type, head);
    });
}

void Teller::addCommon(const FieldReader &f, const EntityHead &head) {
    object.addHandle(5, f.own);
    object.add(8, name(head.layer));
    switch (head.linetypeFlag) {
    case EntityHead::ByBlock:
        object.add(6, "BYBLOCK");
        break;
    case EntityHead::Continuous:
        object.add(6, "CONTINUOUS");
        break;
    case EntityHead::Given:
        object.add(6, name(head.linetype));
        break;
    }
    if (head.rgb) object.add(420, double(*head.rgb));
    if (head.colour != 256 && !(head.rgb && head.colour == 0)) object.add(62, head.colour);
    if (head.linetypeScale != 1) object.add(48, head.linetypeScale);
    if (head.invisible) object.add(60, 1);
    object.add(370, hundredthsOf(head.weight));
    if (!f.extended.empty()) object.data = groupsOf(f.extended, container.version, container.codePage, *this);
}

template <class Object>
void Teller::tellAs(FieldReader &f, unsigned type, const char *as) {
    Object o;
    fieldsOf(f, o, type);
    if (type != DrawnTableType) check(f); // a table goes on after the block that shows it
    ToGroups g(object, *this);
    if constexpr (std::is_same_v<Object, ViewportObject>) object.add(69, ++viewports); // the first one is the sheet
    codes(g, o, type);
    tell(as);
    if constexpr (std::is_same_v<Object, PolylineObject>) tellParts(o.vertices, o.first, o.last);
    if constexpr (std::is_same_v<Object, InsertObject>)
        if (o.hasAttributes) tellParts(o.attributes, o.first, o.last);
}

void Teller::tellParts(const std::vector<Handle> &listed, Handle first, Handle last) {
    for (const Handle part : listed.empty() ? chain(first, last) : listed)
        if (isPart(store.typeOf(part))) tellEntity(part);
    object.clear();
    tell("SEQEND");
}

// Kinds that only other programs know: as their picture, where the file has one.
void Teller::tellUnknown(FieldReader &f, const EntityHead &head) {
    f.data.seek(head.graphicsAt);
    const std::vector<dxf::Object> picture = pictureOf(f.data.bytes(head.graphicsSize), object, container.codePage);
    for (const dxf::Object &part : picture) {
        object = part;
        tell(part.type);
    }
    static const std::map<unsigned, const char *> fixed = {
        {RegionType, "REGION"},     {Solid3dType, "3DSOLID"},     {BodyType, "BODY"},
        {OleFrameType, "OLEFRAME"}, {Ole2FrameType, "OLE2FRAME"}, {ProxyEntity, "ACAD_PROXY_ENTITY"}};
    const auto name = fixed.find(f.type);
    if (picture.empty())
        loading.note(Loading::Problem::Skipped,
                     name == fixed.end() ? store.className(f.type) : QString::fromLatin1(name->second));
}

void Teller::tellKind(FieldReader &f, unsigned type, const EntityHead &head) {
    static constexpr struct {
        unsigned type;
        const char *as;
        void (Teller::*tell)(FieldReader &, unsigned, const char *);
    } kinds[] = {
        {LineType, "LINE", &Teller::tellAs<LineObject>},
        {LightPolylineType, "LWPOLYLINE", &Teller::tellAs<LightPolyline>},
        {TextType, "TEXT", &Teller::tellAs<TextObject>},
        {InsertType, "INSERT", &Teller::tellAs<InsertObject>},
        {ArcType, "ARC", &Teller::tellAs<ArcObject>},
        {CircleType, "CIRCLE", &Teller::tellAs<CircleObject>},
        {HatchType, "HATCH", &Teller::tellAs<HatchObject>},
        {MultilineTextType, "MTEXT", &Teller::tellAs<MultilineTextObject>},
        {AttributeType, "ATTRIB", &Teller::tellAs<AttributeObject>},
        {AttributeDefinitionType, "ATTDEF", &Teller::tellAs<AttributeObject>},
        {GridInsertType, "INSERT", &Teller::tellAs<InsertObject>},
        {DrawnTableType, "INSERT", &Teller::tellAs<InsertObject>},
        {Vertex2dType, "VERTEX", &Teller::tellAs<VertexObject>},
        {Vertex3dType, "VERTEX", &Teller::tellAs<VertexObject>},
        {MeshVertexType, "VERTEX", &Teller::tellAs<VertexObject>},
        {FaceVertexType, "VERTEX", &Teller::tellAs<VertexObject>},
        {FaceType, "VERTEX", &Teller::tellAs<VertexObject>},
        {Polyline2dType, "POLYLINE", &Teller::tellAs<PolylineObject>},
        {Polyline3dType, "POLYLINE", &Teller::tellAs<PolylineObject>},
        {FaceMeshType, "POLYLINE", &Teller::tellAs<PolylineObject>},
        {MeshType, "POLYLINE", &Teller::tellAs<PolylineObject>},
        {OrdinateDimension, "DIMENSION", &Teller::tellAs<DimensionObject>},
        {LinearDimension, "DIMENSION", &Teller::tellAs<DimensionObject>},
        {AlignedDimension, "DIMENSION", &Teller::tellAs<DimensionObject>},
        {AngularDimension, "DIMENSION", &Teller::tellAs<DimensionObject>},
        {AngularLinesDimension, "DIMENSION", &Teller::tellAs<DimensionObject>},
        {RadiusDimension, "DIMENSION", &Teller::tellAs<DimensionObject>},
        {DiameterDimension, "DIMENSION", &Teller::tellAs<DimensionObject>},
        {PointType, "POINT", &Teller::tellAs<PointObject>},
        {EllipseType, "ELLIPSE", &Teller::tellAs<EllipseObject>},
        {SplineType, "SPLINE", &Teller::tellAs<SplineObject>},
        {SolidType, "SOLID", &Teller::tellAs<CornersObject>},
        {TraceType, "TRACE", &Teller::tellAs<CornersObject>},
        {Face3dType, "3DFACE", &Teller::tellAs<CornersObject>},
        {ShapeType, "SHAPE", &Teller::tellAs<ShapeObject>},
        {ViewportType, "VIEWPORT", &Teller::tellAs<ViewportObject>},
        {RayType, "RAY", &Teller::tellAs<RayObject>},
        {XlineType, "XLINE", &Teller::tellAs<RayObject>},
        {LeaderType, "LEADER", &Teller::tellAs<LeaderObject>},
        {ToleranceType, "TOLERANCE", &Teller::tellAs<ToleranceObject>},
        {MultilineType, "MLINE", &Teller::tellAs<MultilineObject>},
        {ImageType, "IMAGE", &Teller::tellAs<ImageObject>},
        {WipeoutType, "WIPEOUT", &Teller::tellAs<ImageObject>},
    };
    for (const auto &kind : kinds)
        if (kind.type == type) return (this->*kind.tell)(f, type, kind.as);
    if (type != SequenceEnd && type != BlockStart && type != BlockEnd) tellUnknown(f, head);
}

} // namespace engine::files::dwg
