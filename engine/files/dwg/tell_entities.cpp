/*
 * Turns the entities of a DWG file into objects of DXF groups and hands them to the reader, block
 * by block between BLOCK and ENDBLK. From tellBlocks the way goes through tellBlock and tellAllOf
 * to tellEntity, and polylines and inserts come back to tellAllOf for their parts. The flags in
 * told keep an entity from being told twice and show tellLost what no block has claimed. Entities
 * of the model may be made ahead on several threads but are handed over in their turn. All others
 * are built in the one member object, which has to be told before the next is begun.
 */
#include "files/dwg/entity_kinds.h"
#include "files/dwg/extended_codes.h"
#include "files/dwg/table_codes.h"
#include "files/dwg/teller.h"
#include "files/dxf/picture.h"

#include <QtConcurrent>

namespace engine::files::dwg {
namespace {

bool isPart(unsigned type) { // of a polyline, an insert or a block
    return type == AttributeType || type == SequenceEnd || type == BlockStart || type == BlockEnd ||
           (type >= Vertex2dType && type <= FaceType);
}
// Below BlockTable all kinds but the dictionary count as entities; those with higher numbers are
// named one by one.
bool isEntity(unsigned type) {
    return (type > 0 && type < BlockTable && type != DictionaryType) || type == Ole2FrameType ||
           type == LightPolylineType || type == HatchType || type == ProxyEntity || type == ImageType ||
           type == WipeoutType || type == DrawnTableType || type == UnknownEntity;
}

// Without a link of its own an entity is followed by the next handle: after 0x20 comes 0x21.
Handle nextOf(const EntityHead &head, Handle handle) {
    return head.linked ? head.next : handle + 1;
}

} // namespace

void Teller::tellBlocks() {
    for (const Handle block : blocks)
        tellBlock(block);
    tellLost();
    // Lets the wanted blocks be told once more, since tellEntity refuses what is marked. It has to
    // wait for tellLost, which goes by the same marks.
    std::fill(told.begin(), told.end(), false);
    for (const QByteArray &wanted : reader.wantedBlocks())
        for (const Handle block : blocks)
            if (name(block).toUpper() == wanted) tellBlock(block);
}

void Teller::tellBlock(Handle record, const std::vector<Handle> *found) {
    BlockObject block;
    // With entities found elsewhere the block is told even if its record can't be read, then with
    // the values of an empty BlockObject.
    if (!decode(record, BlockRecord, block) && !found) return;
    viewports = 0;
    object.clear();
    object.add(2, name(record));
    object.add(70, (block.external || !block.file.isEmpty()) * 4);
    object.add(10, block.base);
    object.add(1, encoded(block.file));
    // The extended data hang on the entity that starts the block. Under its own guard, damage
    // there costs these data and not the block.
    if (const Place *start = store.find(block.start))
        guarded(
            [&] { object.data = groupsOf(store.open(*start).extended, container.version, container.codePage, names); });
    tell("BLOCK");
    if (found)
        tellAllOf(*found, 0, 0, false);
    else
        tellAllOf(block.entities, block.first, block.last, false);
    // The entities have left their groups in the object.
    object.clear();
    tell("ENDBLK");
}

// What belongs to a block that does not list it: a damaged drawing.
void Teller::tellLost() {
    std::map<Handle, std::vector<Handle>> lost;
    for (const Place &place : store.places()) {
        // Parts are passed over because they make sense only after their polyline or insert.
        if (told[std::size_t(&place - store.places().data())] || !isEntity(place.type) || isPart(place.type)) continue;
        guarded([&] {
            FieldReader f = store.open(place);
            EntityHead head;
            fields(f, head);
            // The space decides first; the owner in the head counts only for entities that are in
            // neither model nor paper space.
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
    // The chain is followed only where nothing is listed. It ends at the last handle, at an entity
    // of the other sort, or when tellEntity gives 0. As that is its answer for one already told, a
    // chain that runs in a circle ends too.
    for (Handle handle = listed.empty() ? first : 0; handle && fits(handle);) {
        const Handle next = tellEntity(handle);
        handle = handle == last ? 0 : next;
    }
}

void Teller::tell(const QByteArray &as) {
    object.type = as;
    reader.entity(object);
    progress();
}

void Teller::progress() {
    // The count can pass the number of places, as BLOCK and ENDBLK count too and wanted blocks
    // come twice; hence the limit of 1.
    if (++count % 4096 == 0) loading.progress(std::min(1., double(count) / double(told.size())));
}

Handle Teller::tellEntity(Handle handle) {
    const Place *place = store.find(handle);
    if (!place || !isEntity(place->type)) return 0;
    const auto index = std::size_t(place - store.places().data());
    if (told[index]) return 0;
    // Marked before it is read, so that tellLost does not try a damaged entity again.
    told[index] = true;
    if (Made one = made(index); one.entity) {
        reader.take(std::move(one.entity));
        progress();
        return one.next;
    }
    // Set as soon as the head is read: damage further on loses this entity, but the chain goes on.
    Handle next = 0;
    guarded([&] {
        FieldReader f = store.open(*place);
        EntityHead head;
        fields(f, head);
        next = nextOf(head, handle);
        object.clear();
        addCommon(f, head, object);
        tellKind(f, place->type, head);
    });
    return next;
}

Teller::Made Teller::made(std::size_t index) {
    const std::size_t most = 1 << 16;
    // Fills the next stretch once the index has passed the end of the last one: up to 65536
    // places, in pieces of 1024. With 3000 left, the pieces begin at 0, 1024 and 2048.
    if (index >= aheadFrom + ahead.size() && reader.inModel()) {
        aheadFrom = index;
        ahead = std::vector<Made>(std::min(most, told.size() - index));
        std::vector<std::size_t> pieces; // where each begins
        for (std::size_t from = 0; from < ahead.size(); from += 1024)
            pieces.push_back(from);
        // Pieces run at the same time, so each has its own reading and object and writes only to
        // its own part of ahead.
        const auto makeSome = [&](std::size_t from) {
            dxf::Reading own = reader.r.beside();
            dxf::Object built;
            for (std::size_t i = from; i < std::min(from + 1024, ahead.size()); ++i)
                ahead[i] = make(store.places()[index + i], built, own);
        };
        // A single piece is not worth the threads: its places stay empty and the entities are told
        // in their turn. The call returns when all pieces are done.
        if (pieces.size() > 1) QtConcurrent::blockingMap(pieces, makeSome);
    }
    const bool isAhead = index >= aheadFrom && index < aheadFrom + ahead.size() && reader.inModel();
    // Taken out, not copied: a second request for the same place gets an empty one.
    return isAhead ? std::exchange(ahead[index - aheadFrom], {}) : Made();
}

// Runs on several threads, hence const and with the objects to work on passed in. An empty result
// is no error; tellEntity then reads the entity itself.
Teller::Made Teller::make(const Place &place, dxf::Object &built, dxf::Reading &own) const {
    Made result;
    if (!isEntity(place.type) || isPart(place.type)) return result;
    // Damage is not noted here, because tellEntity meets it again under guarded, which does so.
    try {
        FieldReader f = store.open(place);
        EntityHead head;
        fields(f, head);
        if (head.space != EntityHead::Model) return result;
        result.next = nextOf(head, place.handle);
        built.clear();
        addCommon(f, head, built);
        withObject(place.type, [&](auto o) {
            fieldsOf(f, o, place.type);
            // Left to tellKind as well, where check counts and notes it.
            if (!f.atEnd() || !f.soundSum) return;
            ToGroups g(built, names);
            codes(g, o, place.type);
            // The name is not copied, so the characters from nameOf have to outlive the object.
            built.type = QByteArray::fromRawData(nameOf(place.type).data(), nameOf(place.type).size());
            result.entity = reader.made(built, own);
        });
    } catch (const Damaged &) {
    }
    return result;
}

void Teller::addCommon(const FieldReader &f, const EntityHead &head, dxf::Object &to) const {
    to.add(5, double(f.own));
    to.add(8, name(head.layer));
    // By layer adds no group, as DXF takes that for granted.
    switch (head.linetypeFlag) {
    case EntityHead::ByBlock:
        to.add(6, "BYBLOCK");
        break;
    case EntityHead::Continuous:
        to.add(6, "CONTINUOUS");
        break;
    case EntityHead::Given:
        to.add(6, name(head.linetype));
        break;
    }
    if (head.rgb) to.add(420, double(*head.rgb));
    if (head.transparency) to.add(440, head.transparency);
    // 256 is by layer and needs no group. Colour 0 beside an rgb value is left out, since 62 with
    // 0 would say by block.
    if (head.colour != 256 && !(head.rgb && head.colour == 0)) to.add(62, head.colour);
    if (head.linetypeScale != 1) to.add(48, head.linetypeScale);
    if (head.invisible) to.add(60, 1);
    if (const int weight = hundredthsOf(head.weight); weight != -1) to.add(370, weight);
    if (!f.extended.empty()) to.data = groupsOf(f.extended, container.version, container.codePage, names);
}

void Teller::tellKind(FieldReader &f, unsigned type, const EntityHead &head) {
    const bool ours = withObject(type, [&]<class Object>(Object o) {
        fieldsOf(f, o, type);
        if (type != DrawnTableType) check(f);                  // a table goes on after the block that shows it
        if (type == ViewportType) object.add(69, ++viewports); // the first one is the sheet
        ToGroups g(object, names);
        codes(g, o, type);
        tell(QByteArray::fromRawData(nameOf(type).data(), nameOf(type).size()));
        // Only after the entity was told, as its parts are built in the same object; their handles
        // are in o.
        if constexpr (std::is_same_v<Object, PolylineObject>) tellParts(o.vertices, o.first, o.last);
        if constexpr (std::is_same_v<Object, InsertObject>)
            if (o.hasAttributes) tellParts(o.attributes, o.first, o.last);
    });
    // Parts met here without fields of their own are passed over in silence; other unknown kinds
    // are shown by their picture.
    if (!ours && !isPart(type)) tellUnknown(f, head);
}

void Teller::tellParts(const std::vector<Handle> &listed, Handle first, Handle last) {
    // SEQEND follows even when there were no parts.
    tellAllOf(listed, first, last, true);
    object.clear();
    tell("SEQEND");
}

// Kinds that only other programs know: as their picture, where the file has one.
void Teller::tellUnknown(FieldReader &f, const EntityHead &head) {
    // Goes back to the picture, whose place and size the head has kept. The object still holds the
    // common groups and is handed to pictureOf before the loop overwrites it.
    f.data.seek(head.graphicsAt);
    const std::vector<dxf::Object> picture =
        dxf::pictureOf(f.data.bytes(head.graphicsSize), object, container.codePage);
    for (const dxf::Object &part : picture) {
        object = part;
        tell(part.type);
    }
    const QByteArrayView name = nameOf(f.type);
    loading.note(picture.empty() ? Loading::Problem::Skipped : Loading::Problem::Redrawn,
                 name.isEmpty() ? store.className(f.type) : QString::fromLatin1(name));
}

} // namespace engine::files::dwg
