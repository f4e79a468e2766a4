// The writers of single objects look up names and handles here. Several threads write, each some entities.
#pragma once

#include "files/dxf/drawing_writer.h"
#include "files/dxf/file_records.h"
#include "files/dxf/written_values.h"
#include "files/loading.h"

#include <array>
#include <set>

namespace engine::files::dxf {

class Writing {
public:
    // New handles count from here on, until their objects go into the file. No drawing has such ones.
    static constexpr Handle firstNew = Handle(1) << 52;

    Writing(const FileRecords &all, bool withLooks) : records(all), document(all.document), knowsLooks(withLooks) {}
    const FileRecords &records;
    const Document &document;
    bool knowsLooks;             // else exact colours and transparency stay properties
    double unitsPerMm = 1;       // of the space that is being written
    std::vector<Id> viewports{}; // of the sheet that is being written
    Handle next = firstNew;
    Handle fresh() { return next++; }
    void add(Part part, Object object) { objects[std::size_t(part)].push_back(std::move(object)); }

    template <class Record>
    const FileRecords::Named &of(RecordId<Record> id) const {
        return records.of(id);
    }
    void addData(Object &to, const Properties &properties);
    void addApplication(Object &to, const QByteArray &name); // the extended data that follow are its own

    // The written objects, and notes for the rest of the file.
    std::array<std::vector<Object>, partCount> objects{};
    std::set<QByteArray> applications{};
    struct DimensionBlock { // that shows others what a dimension looks like
        Reference record;
        std::vector<Entity> entities;
    };
    std::vector<DimensionBlock> dimensionBlocks{};
    struct Reactor { // an image's definition knows the entities that show it
        ImageId image;
        Handle handle, entity;
    };
    std::vector<Reactor> reactors{};
    std::vector<Handle> order{}; // of the entities
    Messages messages{};         // of what became something simpler
};

// An object with its handle, its owner, and the first of its class names.
Object framed(const QByteArray &type, Handle handle, Handle owner, const char *subclass);

// Each fills in the type and the values of the shape, which stand behind those that all entities have. Parts follow it:
// attributes, vertices. Nothing is to be written when the type stays empty.
using Parts = std::vector<Object>;

void write(const Line &, Object &, Parts &, const Entity &, Writing &);
void write(const Arc &, Object &, Parts &, const Entity &, Writing &);
void write(const Circle &, Object &, Parts &, const Entity &, Writing &);
void write(const Ellipse &, Object &, Parts &, const Entity &, Writing &);
void write(const PointMark &, Object &, Parts &, const Entity &, Writing &);
void write(const Polyline &, Object &, Parts &, const Entity &, Writing &);
void write(const Text &, Object &, Parts &, const Entity &, Writing &);
void write(const Attribute &, Object &, Writing &);
void write(const MultilineText &, Object &, Parts &, const Entity &, Writing &);
void write(const AttributeDefinition &, Object &, Parts &, const Entity &, Writing &);
void write(const Insert &, Object &, Parts &, const Entity &, Writing &);
void write(const Dimension &, Object &, Parts &, const Entity &, Writing &);
void write(const Hatch &, Object &, Parts &, const Entity &, Writing &);
void write(const ImageReference &, Object &, Parts &, const Entity &, Writing &);
void write(const Viewport &, Object &, Parts &, const Entity &, Writing &);
void write(const Foreign &, Object &, Parts &, const Entity &, Writing &);

} // namespace engine::files::dxf
