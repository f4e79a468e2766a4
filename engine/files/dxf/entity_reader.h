// Makes entities of a file's objects, on any thread. DrawingReader puts them into the drawing, in the file's order.
#pragma once

#include "files/dxf/polyline_parts.h"

namespace engine::files::dxf {

// Entities that stand one after the other in the file, and what they need.
struct ReadEntities {
    struct One {
        EntityPtr entity;         // without an id where the file gives none
        bool onPaper = false;     // of those outside of blocks
        bool seenThrough = false; // an area that hides nothing where it comes from
        bool namesNew = false;    // one of the missing records
    };
    struct Sheet {
        bool onPaper;
        View view; // of a whole sheet
    };
    std::vector<One> entities{};
    std::vector<Sheet> sheets{};
    NewRecords missing{};
    Messages messages{};
};

class EntityReader {
public:
    // onSheet: the entities stand in the block of a sheet.
    EntityReader(const FileTables &file, const Document &drawing, bool onSheet) : r(file, drawing), sheet(onSheet) {}

    // Vertices, attributes and SEQEND follow what they belong to.
    void read(const Object &object);
    void note(Loaded::Problem problem, const QString &detail = {}) { r.messages.add(problem, detail); }
    ReadEntities finish();

private:
    struct Open { // an entity on its way, or one whose parts follow
        Entity entity;
        Point normal;
        bool hidden, onPaper, seenThrough;
        std::optional<PolylineParts> vertices{};
    };
    void begin(const Object &object);
    void readPicture(const Object &object);
    void readAttributeOf(Insert &insert, const Object &object);
    void close();
    void add(Open done, bool namesNew);

    Reading r;
    ReadEntities result;
    bool sheet;
    std::optional<Open> open;
    Shapes shapes; // of one object; kept for its memory
};

} // namespace engine::files::dxf
