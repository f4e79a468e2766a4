// Reads the objects of a DWG file, and hands them on in the form that DXF has, since both become documents in one way.
#pragma once

#include "files/dwg/groups.h"
#include "files/dwg/header_variables.h"
#include "files/dwg/object_store.h"
#include "files/dwg/table_objects.h"
#include "files/dxf/drawing_reader.h"

namespace engine::files::dwg {

class FileReader {
public:
    FileReader(const Container &container, Loading &loading);
    void read();

    // Objects whose fields did not end where they should: the description of their kind is wrong.
    int misread = 0;

private:
    using Entry = ObjectStore::Entry;

    // ---- Everything that is no entity (read_records.cpp)
    void readHeader();
    void readNames();
    void addHeader();
    void addTables();
    TableObject table(unsigned type);
    void addNamedObjects();
    template <class Object>
    void addRecord(Handle handle, unsigned type, const char *as);
    template <class Head = ObjectHead, class Object>
    bool decode(Handle handle, unsigned type, Object &o);
    bool decodeBlock(Handle record, BlockObject &block);
    const QByteArray &name(Handle record) const;
    bool guarded(auto task) {
        try {
            task();
            return true;
        } catch (const Damaged &) {
            loading.note(Loading::Problem::Damaged);
            return false;
        }
    }

    // ---- Blocks and what stands in them (read_entities.cpp)
    class EntityDecoder;
    struct Piece;
    void listEntities();
    void readLinks();
    void addOrphans();
    void readBlock(Handle record);
    Handle next(Handle entity) const; // in its block, polyline or insert; up to R2000, where these have no lists

    const Container &container;
    Loading &loading;
    dxf::DrawingReader reader;
    ObjectStore store;
    HeaderVariables header;
    std::unordered_map<Handle, QByteArray> known; // names of records
    const RecordNames names = [this](Handle record) { return name(record); };
    std::map<unsigned, std::vector<Handle>> records; // and tables, by their kind
    std::vector<Handle> blocks;                      // in their order, model and paper first
    std::map<Handle, std::vector<Handle>> entities;  // of each block
    std::vector<bool> listed;                        // of these, by their place
    std::vector<Handle> links;                       // to the next entity, by place
    std::size_t entitiesRead = 0;
    dxf::Object object; // under construction
};

} // namespace engine::files::dwg
