// Turns the objects of a drawing of release 2000, told as DXF has them, into those of a DWG file.
#pragma once

#include "files/dwg/groups.h"
#include "files/dwg/header_variables.h"
#include "files/dwg/object_store.h"
#include "files/dxf/drawing_writer.h"

#include <map>

namespace engine::files::dwg {

struct EntityHead;

class Assembler final : public dxf::Output {
public:
    void add(dxf::Part part, const std::vector<dxf::Object> &objects, QByteArray) override {
        for (const dxf::Object &object : objects)
            add(part, object);
    }
    void finish();

    struct WrittenObject { // of an object in `content`
        Handle handle;
        std::size_t from;
        qsizetype size;
    };
    std::vector<WrittenObject> written; // by ascending handles, after finish()
    std::vector<char> content;
    HeaderVariables header{};
    std::map<QByteArray, int> leftOut; // kinds of entities that the file has no place for
    std::vector<ClassObject> classes;

private:
    void add(dxf::Part part, const dxf::Object &object);
    struct Table {
        Handle handle = 0;
        TableObject object{};
    };
    struct Block {
        int space = 0; // Owned, as EntityHead has it
        BlockObject object{};
    };
    struct Entity { // waits for the next one, as each names its neighbours
        dxf::Object object;
        std::vector<dxf::Object> parts{};
        Handle previous = 0, next = 0;
        int space = 0;
    };

    std::map<Handle, DimensionStyleObject> dimensionStyles;
    void addClass(const dxf::Object &object);
    void addHeader(const dxf::Object &object);
    void addRecord(dxf::Part part, const dxf::Object &object);
    void addBlockRecord(const dxf::Object &object, Handle handle);
    void addBlock(const dxf::Object &object);
    void addEntity(const dxf::Object &object);
    void addObject(const dxf::Object &object);
    void writeWaiting(Handle next);
    void write(Entity &entity, Handle viewportRecord = 0);
    // complete(object) fills in what its codes don't say.
    void writeEntity(const dxf::Object &object, const EntityHead &head, auto complete);
    void writeSheets();
    void writeTables();

    template <class Object>
    Object convert(unsigned type, const dxf::Object &source, bool ownedByDictionary = false);
    void write(unsigned type, Handle handle, const std::vector<dxf::Group> &data, auto head, auto &object);

    FieldWriter writer;
    std::map<unsigned, unsigned> classNumbers; // by the numbers that we have for their types
    std::map<dxf::Part, Table> tables;
    std::map<Handle, Block> blocks;
    Block *block = nullptr; // whose entities are being added
    std::optional<Entity> waiting;
    std::vector<Entity> sheetViewports; // on the current paper: they get records, when all handles are known
};

} // namespace engine::files::dwg
