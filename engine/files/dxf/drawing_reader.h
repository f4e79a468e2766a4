// Makes a document out of a drawing's objects, in whatever kind of file they came.
#pragma once

#include "files/dxf/polyline_parts.h"
#include "files/exchange/notes.h"

#include <unordered_set>

namespace engine::files::dxf {

// Objects come in this order: the header's variables; the records of the tables, block records among them; layouts,
// images and draw orders; then blocks and entities.
class DrawingReader {
public:
    explicit DrawingReader(Loading &into) : r(into), loading(into), document(into.document()) {}
    Reading r; // its encoding and version are the caller's to set

    void header(const Groups &variables); // each a name with code 9 and then its values
    void record(const Object &record);    // LAYER, BLOCK_RECORD …
    void object(const Object &object);    // LAYOUT, IMAGEDEF, SORTENTSTABLE, GROUP …; others are passed over
    // All that stands between BLOCK and ENDBLK belongs to that block, what stands outside to the model or, with code
    // 67, to the paper. Vertices, attributes and SEQEND follow what they belong to.
    void entity(const Object &entity);
    void finish();

    // The model may hold a million, and most are entities by themselves. Such a one can be made by any thread, which
    // has an own r.beside(); none: its object is to be given to entity() in its turn.
    bool inModel(); // what comes next stands in the model, if it has no code 67
    EntityPtr made(const Object &entity, Reading &own) const;
    void take(EntityPtr made); // in its turn

    // Blocks that only show what a dimension looks like are passed over at first, since we draw dimensions ourselves.
    // After all entities these are to be given again, from BLOCK to ENDBLK.
    std::vector<QByteArray> wantedBlocks() const;

private:
    struct Place { // where entities go
        SpaceId space{};
        const std::unordered_map<Handle, Handle> *order = nullptr;
        struct Waiting {
            Handle key;
            EntityPtr entity;
            bool made;
        };
        std::vector<Waiting> sorted{}; // until the end, where there is a draw order
    };
    struct Open { // an entity on its way, or one whose parts follow
        Entity entity;
        Place *place;
        Point normal;
        bool hidden;
        std::optional<PolylineParts> vertices;
    };
    void makeRecords();
    void makeLayouts();
    std::string blockOf(const Object &layout) const;
    void readSheet(const Groups &viewport, double height, SpaceId space);
    Place &placeOf(const QByteArray &blockRecord);
    void beginBlock(const Object &object);
    void take(const Object &object, Place &place);
    void close();
    void keepOriginals();
    void deliver(Open done);
    void deliver(EntityPtr entity, bool made, Place &place);

    Loading &loading;
    Document &document;
    std::vector<Object> records, layouts; // until all are known, since they name each other
    std::vector<Object> originals;        // that say more than we keep
    std::vector<Object> unused;           // of which we keep nothing
    Object ofHeader;
    bool recordsMade = false, layoutsMade = false;
    std::unordered_map<std::string, QByteArray> variables; // names of the current records
    Current current{};
    bool onPaper = false;
    std::uint64_t freeId = 0; // above all handles of the file
    Properties notes;         // of the drawing
    std::vector<std::pair<Handle, EntityGroup>> groups;
    std::unordered_map<Handle, QByteArray> entries; // of dictionaries: names by objects

    // By the names of block records in capitals.
    std::unordered_map<std::string, Place> places;
    std::unordered_map<std::string, std::unordered_map<Handle, Handle>> orders; // keys by entity
    std::unordered_set<std::string> passedOver;

    Place *outside[2] = {}; // the model and the paper
    Place *block = nullptr; // that is being read
    QByteArray paperName;   // of that block, when it is a paper
    bool passing = false;   // over a block
    std::optional<Open> open;
    std::vector<Id> seenThrough; // areas that hide nothing where they come from
    Shapes shapes;               // of one object; kept for its memory
};

} // namespace engine::files::dxf
