// FileReader: which entities stand in which block, and the entities themselves.
#include "files/dwg/entity_kinds.h"
#include "files/dwg/extended_codes.h"
#include "files/dwg/file_reader.h"
#include "files/dwg/table_codes.h"
#include "files/dxf/picture.h"
#include "files/in_pieces.h"

namespace engine::files::dwg {
namespace {

// These are left out of the blocks' lists, because readParts and readBlock fetch them through the
// object that they belong to.
bool isPart(unsigned type) { // of a polyline, an insert or a block
    return type == AttributeType || type == SequenceEnd || type == BlockStart || type == BlockEnd ||
           (type >= Vertex2dType && type <= FaceType);
}
// Type 0, an unknown class, is no entity. An entity kind numbered from 0x10000 on must be named
// here, or listEntities and addOrphans pass it over.
bool isEntity(unsigned type) {
    return (type > 0 && type < BlockTable && type != DictionaryType) || type == Ole2FrameType ||
           type == LightPolylineType || type == HatchType || type == ProxyEntity || type == ImageType ||
           type == WipeoutType || type == DrawnTableType || type == UnknownEntity;
}

} // namespace

// ---- Which entities stand in which block --------------------------------------------------------------------------

// Since 2004 blocks list their entities. Before, each entity names the next one.
void FileReader::listEntities() {
    // Runs parallel to the store's entries. It gives an entity one place at most, and shows
    // addOrphans which ones have none.
    listed.assign(store.entries().size(), false);
    // Must come before the chains are followed, as next looks into links. From R2004 on links
    // stays empty and next gives 0.
    if (container.version < Version::R2004) readLinks();
    const auto add = [&](Handle block, Handle entity) { // false: it is no entity, or has its place already
        const Entry *entry = store.find(entity);
        if (!entry || !isEntity(entry->type) || isPart(entry->type)) return false;
        const auto index = std::size_t(entry - store.entries().data());
        if (listed[index]) return false;
        listed[index] = true;
        entities[block].push_back(entity);
        return true;
    };
    for (const Handle record : blocks) {
        BlockObject block;
        // Entities of a record that cannot be decoded stay unlisted, so addOrphans can still place
        // them by their owner.
        if (!decodeBlock(record, block)) continue;
        for (const Handle entity : block.entities)
            add(record, entity);
        // The chain is followed only where the block has no list. With first A, A leading to B,
        // and last B, it adds A and B and stops. A damaged chain that returns to A stops too,
        // because add refuses what is listed already.
        for (Handle entity = block.entities.empty() ? block.first : 0; entity && add(record, entity);)
            entity = entity == block.last ? 0 : next(entity);
    }
    // Comes last: before all blocks are through, an entity without a place is not yet an orphan.
    addOrphans();
}

void FileReader::readLinks() {
    // One link for each entry of the store; 0 ends a chain and is also what entries that are no
    // entities keep.
    links.assign(store.entries().size(), 0);
    constexpr std::size_t pieceSize = 4096;
    std::vector<std::size_t> pieces; // where they begin
    for (std::size_t from = 0; from < links.size(); from += pieceSize)
        pieces.push_back(from);
    // Each piece writes only its own stretch of links, so the threads need no lock: 10000 entries
    // make pieces from 0, 4096 and 8192. The call returns when all are done, so the links are
    // complete for listEntities.
    QtConcurrent::blockingMap(pieces, [&](std::size_t from) {
        for (std::size_t i = from; i < std::min(links.size(), from + pieceSize); ++i) {
            const Entry &entry = store.entries()[i];
            if (!isEntity(entry.type)) continue;
            try {
                FieldReader f = store.open(entry);
                EntityHead head;
                fields(f, head);
                // Without a link of its own an entity is followed by the next handle: 0x2A leads
                // to 0x2B.
                links[i] = head.linked ? head.next : entry.handle + 1;
            } catch (const Damaged &) { // the chain ends there
            }
        }
    });
}

Handle FileReader::next(Handle entity) const {
    const Entry *entry = store.find(entity);
    return entry && !links.empty() ? links[std::size_t(entry - store.entries().data())] : 0;
}

// In a damaged drawing a block may not list all its entities. The others are found by their owner.
void FileReader::addOrphans() {
    for (const Entry &entry : store.entries()) {
        if (listed[std::size_t(&entry - store.entries().data())] || !isEntity(entry.type) || isPart(entry.type))
            continue;
        guarded([&] {
            FieldReader f = store.open(entry);
            EntityHead head;
            fields(f, head);
            Handle owner = head.owner;
            // For the two spaces the head's mark decides, and the handle of the space comes from
            // the header instead of the owner field.
            if (head.space == EntityHead::Model) owner = header.modelSpace;
            if (head.space == EntityHead::Paper) owner = header.paperSpace;
            // Leaves only the lambda, so one entity is dropped and the loop goes on. An owner
            // without a known name cannot become a block.
            if (name(owner).isEmpty()) return;
            // An owner that the block table lacks joins the blocks here, since read goes through
            // that list to read them.
            if (std::ranges::count(blocks, owner) == 0) blocks.push_back(owner);
            entities[owner].push_back(entry.handle);
        });
    }
}

// ---- Entities -----------------------------------------------------------------------------------------------------

// Each thread has one.
class FileReader::EntityDecoder {
public:
    EntityDecoder(const FileReader &from, dxf::EntityReader reader) : file(from), entities(std::move(reader)) {}
    dxf::ReadEntities finish() { return entities.finish(); }
    // Counts objects whose fields did not end where their data ends. Each decoder has its own
    // count, so threads do not share one; readBlock adds them up.
    int misread = 0;

    // isSheet: the first viewport of a sheet is the sheet itself.
    void read(Handle handle, bool isSheet = false) {
        const Entry *entry = file.store.find(handle);
        if (!entry) return;
        try {
            FieldReader f = file.store.open(*entry);
            EntityHead head;
            fields(f, head);
            object.clear();
            // The common groups must be in the object before readKind, as readPicture hands them
            // on as the start of each part of the picture.
            addCommon(f, head);
            if (isSheet) object.add(69, 1);
            readKind(f, entry->type, head);
        } catch (const Damaged &) {
            // A part is read by a call of its own, so a damaged vertex is lost alone and its
            // polyline goes on.
            entities.note(Loaded::Problem::Damaged);
        }
    }

private:
    void finishObject(QByteArrayView type) {
        // fromRawData does not copy, so the characters of the type must outlive the object's use
        // of them.
        object.type = QByteArray::fromRawData(type.data(), type.size());
        entities.read(object);
    }

    void addCommon(const FieldReader &f, const EntityHead &head) {
        object.add(5, double(f.own));
        object.add(8, file.name(head.layer));
        if (head.linetypeFlag == EntityHead::ByBlock) object.add(6, "BYBLOCK");
        if (head.linetypeFlag == EntityHead::Continuous) object.add(6, "CONTINUOUS");
        if (head.linetypeFlag == EntityHead::Given) object.add(6, file.name(head.linetype));
        if (head.rgb) object.add(420, double(*head.rgb));
        if (head.transparency) object.add(440, head.transparency);
        // 256 is the default and not written. With a true colour an index of 0 is left out as
        // well; without one, 0 is written.
        if (head.colour != 256 && !(head.rgb && head.colour == 0)) object.add(62, head.colour);
        if (head.linetypeScale != 1) object.add(48, head.linetypeScale);
        if (head.invisible) object.add(60, 1);
        if (const int weight = hundredthsOf(head.weight); weight != -1) object.add(370, weight);
        if (!f.extended.empty()) object.data = groupsOf(f, file.names);
    }

    void readKind(FieldReader &f, unsigned type, const EntityHead &head) {
        const bool isKnown = withObject(type, [&]<class Kind>(Kind o) {
            fieldsOf(f, o, type);
            if (type != DrawnTableType) { // a table goes on after the block that shows it
                misread += !f.atEnd();
                if (!f.soundSum) entities.note(Loaded::Problem::Damaged);
            }
            ToGroups g(object, file.names);
            codesOf(g, o, type);
            finishObject(nameOf(type));
            // Only after finishObject: reading the parts clears and refills the same object. Their
            // handles come from o, which is not touched.
            if constexpr (std::is_same_v<Kind, PolylineObject>) readParts(o.vertices, o.first, o.last);
            if constexpr (std::is_same_v<Kind, InsertObject>)
                if (o.hasAttributes) readParts(o.attributes, o.first, o.last);
        });
        if (!isKnown && !isPart(type)) readPicture(f, head);
    }

    void readParts(const std::vector<Handle> &inList, Handle first, Handle last) {
        const auto isOne = [&](Handle handle) { return isPart(file.store.typeOf(handle)); };
        for (const Handle part : inList)
            if (isOne(part)) read(part);
        // No chain can be longer than the number of entries. Where links is empty this is 0, and
        // then only the list counts.
        std::size_t left = file.links.size(); // a damaged chain may run in a circle
        for (Handle part = inList.empty() ? first : 0; part && isOne(part) && left > 0; --left) {
            read(part);
            part = part == last ? 0 : file.next(part);
        }
        // The end is handed on even when no part was found, as it closes the run of vertices or
        // attributes in DXF.
        object.clear();
        finishObject("SEQEND");
    }

    // Kinds that only other programs know: as their picture, where the file has one.
    void readPicture(FieldReader &f, const EntityHead &head) {
        // The head remembers where the picture lies, so it does not matter how far the reader has
        // come.
        f.data.seek(head.graphicsAt);
        const std::vector<dxf::Object> picture =
            dxf::pictureOf(f.data.bytes(head.graphicsSize), object, file.container.codePage);
        for (const dxf::Object &part : picture)
            entities.read(part);
        const QByteArrayView name = nameOf(f.type);
        entities.note(picture.empty() ? Loaded::Problem::Skipped : Loaded::Problem::Redrawn,
                      name.isEmpty() ? file.store.className(f.type) : QString::fromLatin1(name));
    }

    const FileReader &file;
    dxf::EntityReader entities;
    dxf::Object object; // under construction
};

struct FileReader::Piece {
    // A view into the block's list of entities, which must not change while the pieces are in use.
    std::span<const Handle> handles;
    dxf::ReadEntities entities{};
    int misread = 0;
};

void FileReader::readBlock(Handle record) {
    BlockObject block;
    // The result is not needed: a record that fails still gives a block with its name and whatever
    // fields were read.
    decodeBlock(record, block);
    object.clear();
    object.type = "BLOCK";
    object.add(2, name(record));
    // The bits of DXF: 4 for an external reference, 8 for an overlay.
    object.add(70, block.external * 4 + block.overlay * 8);
    object.add(10, block.base);
    object.add(1, encoded(block.file));
    if (const Entry *start = store.find(block.start))
        guarded([&] { object.data = groupsOf(store.open(*start), names); });
    // The reader may decline a block, and then none of its entities is decoded. read comes back
    // for those in wantedBlocks.
    if (!reader.beginBlock(object)) return;

    constexpr std::size_t pieceSize = 1024;
    const std::span<const Handle> all = entities[record];
    const auto isViewport = [&](Handle handle) { return store.typeOf(handle) == ViewportType; };
    const auto sheet = std::ranges::find_if(all, isViewport);
    std::vector<Piece> pieces;
    for (std::size_t from = 0; from < all.size(); from += pieceSize)
        pieces.push_back({all.subspan(from, std::min(pieceSize, all.size() - from))});
    std::optional<Document> copy; // threads look records up in it, while the drawing grows
    // Up to 1024 entities make one piece and need no copy; 1025 make two.
    if (pieces.size() > 1) copy.emplace(loading.document());
    const Document &drawing = copy ? *copy : loading.document();
    const auto readPiece = [&](Piece &piece) {
        EntityDecoder decoder(*this, reader.entityReader(drawing));
        // Taken by reference, because the sheet is recognised by its address in the list. A copied
        // handle would never match.
        for (const Handle &handle : piece.handles)
            decoder.read(handle, sheet != all.end() && &handle == &*sheet);
        piece.entities = decoder.finish();
        piece.misread = decoder.misread;
    };
    // The shared counts are changed only in this second function, while readPiece keeps its
    // results in its piece.
    inPieces(pieces, readPiece, [&](Piece &piece) {
        reader.add(std::move(piece.entities));
        misread += piece.misread;
        entitiesRead += piece.handles.size();
        loading.progress(std::min(1., double(entitiesRead) / double(store.entries().size())));
        return true;
    });
    reader.endBlock();
}

} // namespace engine::files::dwg
