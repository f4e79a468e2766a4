// Tells the objects of a DWG file to the reader that makes documents out of DXF's objects.
#pragma once

#include "files/dwg/groups.h"
#include "files/dwg/header_variables.h"
#include "files/dwg/object_store.h"
#include "files/dxf/drawing_reader.h"

#include <unordered_map>

namespace engine::files::dwg {

struct EntityHead;

class Teller {
public:
    Teller(const Container &container, Loading &loading);
    void tellAll();

    // Objects whose fields did not end where they should: what is written here of their kind is wrong.
    int misread = 0;

private:
    using Place = ObjectStore::Place;

    // ---- Everything that is no entity (tell_records.cpp)
    void readHeader();
    void nameRecords();
    void tellHeader();
    void tellTables();
    TableObject table(unsigned type);
    void tellNamedObjects();
    template <class Object>
    void tellRecord(Handle handle, unsigned type, const char *as);

    // ---- Blocks and what stands in them (tell_entities.cpp)
    void tellBlocks();
    void tellBlock(Handle record, const std::vector<Handle> *found = nullptr); // found: instead of what it lists
    void tellLost();
    void tellAllOf(const std::vector<Handle> &listed, Handle first, Handle last, bool parts);
    Handle tellEntity(Handle handle); // the next one in the chain; 0 when it can't be told
    void tellParts(const std::vector<Handle> &listed, Handle first, Handle last);
    void tellKind(FieldReader &f, unsigned type, const EntityHead &head);
    void tellUnknown(FieldReader &f, const EntityHead &head);
    void addCommon(const FieldReader &f, const EntityHead &head, dxf::Object &to) const;
    void tell(const QByteArray &as); // the object that was built
    void progress();

    // Most entities of the model can be made beside each other, in the order in which the file has them.
    struct Made {
        EntityPtr entity; // none: it has to be told in its turn
        Handle next = 0;
    };
    Made make(const Place &place, dxf::Object &built, dxf::Reading &own) const;
    Made made(std::size_t index);
    std::vector<Made> ahead;
    std::size_t aheadFrom = 0; // the place of the first

    const QByteArray &name(Handle record) const;

    template <class Task>
    bool guarded(Task task) {
        try {
            task();
            return true;
        } catch (const Damaged &) {
            loading.note(Loading::Problem::Damaged);
            return false;
        }
    }
    template <class Head = ObjectHead, class Object>
    bool decode(Handle handle, unsigned type, Object &o) {
        const Place *place = store.find(handle);
        return place && place->type == type && guarded([&] {
                   FieldReader f = store.open(*place);
                   Head head;
                   fields(f, head);
                   fieldsOf(f, o, type);
                   check(f);
               });
    }
    void check(const FieldReader &f) {
        misread += !f.atEnd();
        if (!f.soundSum) loading.note(Loading::Problem::Damaged);
    }

    const Container &container;
    Loading &loading;
    dxf::DrawingReader reader;
    ObjectStore store;
    HeaderVariables header;
    std::unordered_map<Handle, QByteArray> known; // names of records
    const RecordNames names = [this](Handle record) { return name(record); };
    std::map<unsigned, std::vector<Handle>> records; // and tables, by their kind
    std::vector<Handle> blocks;                      // in their order, model and paper first
    std::vector<bool> told;                          // entities, by their place
    dxf::Object object;                              // the one that is being built
    int viewports = 0;                               // of the block that is being told
    std::size_t count = 0;
};

} // namespace engine::files::dwg
