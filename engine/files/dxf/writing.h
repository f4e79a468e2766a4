// What the writers of single objects share while a document is taken apart.
#pragma once

#include "files/dxf/drawing_writer.h"
#include "files/exchange/extended_data.h"

#include <atomic>
#include <map>

namespace engine::files::dxf {

class Writing {
public:
    explicit Writing(const Document &from);
    // To write entities on a thread of its own. Who needs a handle there is thrown Waits: handles are given in order.
    Writing beside() const;
    struct Waits {};

    const Document &document;
    double unitsPerMm = 1;  // of the space that is being written
    bool knowsLooks = true; // the exact colours and transparency of others; else they stay properties
    Handle fresh() {
        if (helps) throw Waits();
        return next++;
    }
    Handle seed() const { return next; }

    // With a record's name as others allow it, where some signs are not.
    struct Named : Reference {
        bool changed = false; // the name is not quite ours
    };
    template <class Record>
    const Named &of(RecordId<Record> id) const {
        const auto &all = std::get<Names<Record>>(known->names);
        const auto found = all.find(id.value);
        return found == all.end() ? all.begin()->second : found->second;
    }
    Reference linetype(LinetypeCode code) const;
    Handle arrow(const QString &block) const; // the block record's; 0: the usual solid arrow
    const Named &inserted(BlockId block) const;
    // What others did not have goes to them only when something needs it.
    DimensionStyleId spareStyle;
    BlockId spareArrow; // of that style
    struct Needed {
        std::array<std::atomic<bool>, linetypeInvisible + 1> linetypes{}; // the fixed ones
        std::atomic<bool> spareArrow = false, noArrow = false;
    };
    std::shared_ptr<Needed> needed = std::make_shared<Needed>();

    void addData(Object &to, const Properties &properties);
    Reference application(const QByteArray &name);

    // Gathered on the way, to be written later.
    struct DimensionBlock {
        Reference record;
        std::vector<Entity> entities;
    };
    std::vector<DimensionBlock> dimensionBlocks;
    std::map<QByteArray, Handle> applications;
    struct Reactor { // an image's definition knows the entities that show it
        ImageId image;
        Handle handle, entity;
    };
    std::vector<Reactor> reactors;
    struct Order { // of entities, where it is not that of their handles
        Handle record, dictionary;
        std::vector<Handle> entities;
    };
    std::vector<Order> orders;
    Object dimensionStyle{};           // the current one
    Handle plotStyle = 0;              // the one that every layer has
    Handle noArrow = 0;                // an empty block
    int dimensions = 0, viewports = 0; // that were written

private:
    template <class Record>
    struct Names : std::map<std::uint32_t, Named> {};
    struct Records {
        std::tuple<Names<TextStyle>, Names<Linetype>, Names<Layer>, Names<DimensionStyle>, Names<Image>, Names<Block>>
            names;
        std::map<LinetypeCode, Reference> fixedLinetypes;
    };
    Writing(const Document &from, std::shared_ptr<const Records> records) : document(from), known(std::move(records)) {}
    template <class Record>
    void name(const Table<Record> &table, Records &records);
    std::shared_ptr<const Records> known;
    Handle next = 0;
    bool helps = false;
};

QByteArray encoded(const QString &text); // in code page 1252, without line ends

// Fills in the type and what is the shape's own, behind what every entity has. `parts` follow it: attributes, vertices.
// Nothing is to be written when the type stays empty.
void writeShape(const Entity &entity, Object &object, std::vector<Object> &parts, Writing &writing);

void write(const Line &, Object &, const Entity &);
void write(const Arc &, Object &, const Entity &);
void write(const Circle &, Object &, const Entity &);
void write(const Ellipse &, Object &, const Entity &);
void write(const PointMark &, Object &, const Entity &);
void write(const Polyline &, Object &, std::vector<Object> &parts, const Entity &);
void write(const Text &, Object &, Writing &);
void write(const Attribute &, Object &, Writing &);
void write(const MultilineText &, Object &, Writing &);
void write(const AttributeDefinition &, Object &, Writing &);
void write(const Insert &, Object &, std::vector<Object> &parts, Writing &);
void write(const Dimension &, Object &, const Entity &, Writing &);
void write(const Hatch &, Object &, const Entity &, Writing &);
void write(const ImageReference &, Object &, const Entity &, Writing &);
void write(const Viewport &, Object &, Writing &);
void write(const Foreign &, Object &, std::vector<Object> &parts, const Entity &, Writing &);

} // namespace engine::files::dxf
