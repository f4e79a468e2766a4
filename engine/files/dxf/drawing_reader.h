// Makes a document out of a drawing's objects, in whatever kind of file they came. They come in this order: the
// header's variables; the records of the tables, block records among them; layouts, images and draw orders; then blocks
// and entities.
#pragma once

#include "files/dxf/entity_reader.h"

#include <set>

namespace engine::files::dxf {

class DrawingReader {
public:
    explicit DrawingReader(Loading &into) : loading(into), document(into.document()) {}
    FileTables file; // its encoding and version are the caller's to set

    void readHeader(const Groups &variables); // each a name with code 9 and then its values
    void readRecord(const Object &record);    // LAYER, BLOCK_RECORD …
    void readObject(const Object &object);    // LAYOUT, IMAGEDEF, SORTENTSTABLE, GROUP …; others are passed over

    void beginEntities(); // nothing of the above comes any more
    // Entities belong to the block that was begun, else to the model or, with code 67, to the paper. Several threads
    // may read some of them each. They look records up in a copy of the drawing, since the drawing itself grows
    // meanwhile.
    bool beginBlock(const Object &block); // false: its entities are not wanted now
    void endBlock() { open = nullptr; }
    EntityReader entityReader(const Document &known) const { return {file, known, open && open->isSheet}; }
    void add(ReadEntities read); // in their order
    bool inBlock() const { return open; }
    // Blocks that show what a dimension looks like are passed over, since we draw dimensions ourselves. These have
    // inserts all the same: the caller has to give them again after all entities.
    std::vector<QByteArray> wantedBlocks() const;
    void finish();

private:
    struct Destination { // where entities go
        SpaceId space{};
        bool isSheet = false;
        std::unordered_map<Handle, Handle> order{}; // keys by entity, where the file has another order of drawing
        std::vector<std::pair<Handle, EntityPtr>> sorted{}; // by key, until the end
    };
    template <class Record>
    void addRecord(Record record, const QByteArray &name);
    void addRecords();
    void addWindow(const Object &window);
    std::string blockOf(const Object &layout) const;
    BlockId blockNamed(const QByteArray &name);
    Destination &destinationOf(const QByteArray &blockRecord);
    void addSorted();
    void addTick();
    void setCurrent();
    Group variable(const char *name, double usual = 0) const; // usual: where the header does not have it

    Loading &loading;
    Document &document;
    std::vector<Object> records, layouts; // until all are known, since they name each other
    Object variables;                     // of the header
    bool recordsAdded = false, entitiesBegun = false;
    std::uint64_t freeId = 0; // above all handles of the file
    Properties notes;         // of the drawing, as we have written it
    Properties ofOthers;      // for which we have no use
    std::vector<std::pair<Handle, EntityGroup>> groups;
    std::unordered_map<Handle, QByteArray> entries; // of dictionaries: names by objects

    // By the names of block records in capitals.
    std::unordered_map<std::string, Destination> destinations;
    std::set<std::string> passedOver;

    Destination *outside[2] = {}; // the model and the paper
    Destination *open = nullptr;  // the block that was begun
    QByteArray openName;
    std::vector<Id> seenThrough; // areas that hide nothing where they come from
};

} // namespace engine::files::dxf
