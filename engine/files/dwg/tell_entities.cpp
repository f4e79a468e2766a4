#include "files/dwg/entity_kinds.h"
#include "files/dwg/extended_codes.h"
#include "files/dwg/table_codes.h"
#include "files/dwg/teller.h"
#include "files/dxf/picture.h"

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
    if (!decode(record, BlockRecord, block) && !found) return;
    viewports = 0;
    object.clear();
    object.add(2, name(record));
    object.add(70, (block.external || !block.file.isEmpty()) * 4);
    object.add(10, block.base);
    object.add(1, encoded(block.file));
    if (const Place *start = store.find(block.start))
        guarded(
            [&] { object.data = groupsOf(store.open(*start).extended, container.version, container.codePage, names); });
    tell("BLOCK");
    if (found)
        tellAllOf(*found, 0, 0, false);
    else
        tellAllOf(block.entities, block.first, block.last, false);
    object.clear();
    tell("ENDBLK");
}

// What belongs to a block that does not list it: a damaged drawing.
void Teller::tellLost() {
    std::map<Handle, std::vector<Handle>> lost;
    for (const Place &place : store.places()) {
        if (told[std::size_t(&place - store.places().data())] || !isEntity(place.type) || isPart(place.type)) continue;
        guarded([&] {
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
        if (!name(owner).isEmpty()) tellBlock(owner, &entities);
}

// Since 2004 owners list what is theirs; before, it is a chain.
void Teller::tellAllOf(const std::vector<Handle> &listed, Handle first, Handle last, bool parts) {
    const auto fits = [&](Handle handle) { return isPart(store.typeOf(handle)) == parts; };
    for (const Handle handle : listed)
        if (fits(handle)) tellEntity(handle);
    for (Handle handle = listed.empty() ? first : 0; handle && fits(handle);) {
        const Handle next = tellEntity(handle);
        handle = handle == last ? 0 : next;
    }
}

void Teller::tell(const QByteArray &as) {
    object.type = as;
    reader.entity(object);
    if (++count % 4096 == 0) loading.progress(std::min(1., double(count) / double(told.size())));
}

Handle Teller::tellEntity(Handle handle) {
    const Place *place = store.find(handle);
    if (!place || !isEntity(place->type)) return 0;
    const auto index = std::size_t(place - store.places().data());
    if (told[index]) return 0;
    told[index] = true;
    Handle next = 0;
    guarded([&] {
        FieldReader f = store.open(*place);
        EntityHead head;
        fields(f, head);
        next = head.linked ? head.next : handle + 1;
        object.clear();
        addCommon(f, head);
        tellKind(f, place->type, head);
    });
    return next;
}

void Teller::addCommon(const FieldReader &f, const EntityHead &head) {
    object.add(5, double(f.own));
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
    if (head.transparency) object.add(440, head.transparency);
    if (head.colour != 256 && !(head.rgb && head.colour == 0)) object.add(62, head.colour);
    if (head.linetypeScale != 1) object.add(48, head.linetypeScale);
    if (head.invisible) object.add(60, 1);
    if (const int weight = hundredthsOf(head.weight); weight != -1) object.add(370, weight);
    if (!f.extended.empty()) object.data = groupsOf(f.extended, container.version, container.codePage, names);
}

void Teller::tellKind(FieldReader &f, unsigned type, const EntityHead &head) {
    const bool ours = withObject(type, [&]<class Object>(Object o) {
        fieldsOf(f, o, type);
        if (type != DrawnTableType) check(f);                  // a table goes on after the block that shows it
        if (type == ViewportType) object.add(69, ++viewports); // the first one is the sheet
        ToGroups g(object, names);
        codes(g, o, type);
        tell(QByteArray::fromRawData(nameOf(type).data(), nameOf(type).size()));
        if constexpr (std::is_same_v<Object, PolylineObject>) tellParts(o.vertices, o.first, o.last);
        if constexpr (std::is_same_v<Object, InsertObject>)
            if (o.hasAttributes) tellParts(o.attributes, o.first, o.last);
    });
    if (!ours && !isPart(type)) tellUnknown(f, head);
}

void Teller::tellParts(const std::vector<Handle> &listed, Handle first, Handle last) {
    tellAllOf(listed, first, last, true);
    object.clear();
    tell("SEQEND");
}

// Kinds that only other programs know: as their picture, where the file has one.
void Teller::tellUnknown(FieldReader &f, const EntityHead &head) {
    f.data.seek(head.graphicsAt);
    const std::vector<dxf::Object> picture =
        dxf::pictureOf(f.data.bytes(head.graphicsSize), object, container.codePage);
    for (const dxf::Object &part : picture) {
        object = part;
        tell(part.type);
    }
    const QByteArrayView name = nameOf(f.type);
    if (picture.empty())
        loading.note(Loading::Problem::Skipped, name.isEmpty() ? store.className(f.type) : QString::fromLatin1(name));
}

} // namespace engine::files::dwg
