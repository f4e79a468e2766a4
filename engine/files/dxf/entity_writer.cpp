/*
 * Writes entities as objects for one part of the file, with one owner. write() first breaks an
 * entity down into kinds that release 2000 knows, gives a handle to those without an id, and has
 * writeAsItIs() build each object: the function for its shape delivers the shape's own values, and
 * common() puts the shared ones before them. What was written goes into w.order in the same
 * sequence. For a block, beginBlock() must come before its entities and endBlock() after them.
 */
#include "files/dxf/entity_writer.h"

#include "document/editing.h"
#include "document/foreign_moves.h"
#include "files/dxf/foreign.h"
#include "files/dxf/others_codes.h"
#include "files/exchange/codes.h"
#include "files/exchange/extended_data.h"
#include "files/exchange/notes.h"
#include "files/exchange/portable.h"
#include "files/exchange/true_color.h"

namespace engine::files::dxf {

void EntityWriter::beginBlock(const QByteArray &name, const Block &block, int flags) {
    Object o = frame("BLOCK");
    o.add(100, "AcDbBlockBegin");
    o.add(2, name);
    o.add(70, flags); // not marked as external: others would look for the file and leave out what the block holds
    o.add(10, block.base);
    o.add(3, name);
    o.add(1, encoded(block.file));
    // A copy, because some items are taken out and a name may be noted; the block itself stays as
    // it is.
    Properties properties = block.properties;
    properties.items.edit([](std::vector<Property> &items) { std::erase_if(items, isOfOthers); }); // at the record
    if (block.id && w.of(block.id).changed) noteName(properties, block.name);
    w.addData(o, properties);
    addOthersCodes(properties, o);
    w.add(Part::Blocks, std::move(o));
}

void EntityWriter::endBlock() {
    Object o = frame("ENDBLK");
    o.add(100, "AcDbBlockEnd");
    w.add(Part::Blocks, std::move(o));
}

Object EntityWriter::frame(const QByteArray &type) {
    Object o = framed(type, w.fresh(), owner, "AcDbEntity");
    if (onPaper) o.add(67, 1);
    // Takes the first layer of the drawing, so there must be at least one.
    o.add(8, w.of(w.document.layers().at(0).id));
    return o;
}

// Kinds that release 2000 lacks become lines.
static std::vector<Entity> expanded(const Entity &entity, Writing &w) {
    std::vector<Entity> all;
    for (Entity &one : portable(w.document, entity, w.unitsPerMm)) {
        const Foreign *foreign = one.as<Foreign>();
        // Foreign data that can be written back stays as it is; where objectsOf() gives nothing,
        // only lines are left to show it.
        if (!foreign || foreign->type == u"WIPEOUT" || !objectsOf(*foreign).empty()) {
            all.push_back(std::move(one));
            continue;
        }
        const std::vector<Entity> lines = editing::parts(w.document, one);
        if (movedBy(*foreign)) // a solid, whose body says where it lies
            w.messages.add(lines.empty() ? Loaded::Problem::Skipped : Loaded::Problem::Redrawn, foreign->type);
        for (Entity line : lines) {
            // Only the first line takes over the id, so that it stays unique. write() gives fresh
            // handles to entities without one.
            if (all.empty()) line.id = one.id;
            all.push_back(std::move(line));
        }
    }
    return all;
}

void EntityWriter::write(const Entity &entity) {
    for (Entity &one : expanded(entity, w)) {
        // Must come first, as writeAsItIs() uses the id as the handle.
        if (!one.id) one.id = Id{w.fresh()};
        if (writeAsItIs(one)) w.order.push_back(one.id.value);
    }
}

bool EntityWriter::writeAsItIs(const Entity &entity) {
    Object shape;
    std::vector<Object> parts;
    std::visit(
        [&](const auto &its) { // all others have become one of these
            // A shape without a writing function leaves the type empty, and the check below then
            // returns false with nothing added.
            if constexpr (requires { dxf::write(its, shape, parts, entity, w); })
                dxf::write(its, shape, parts, entity, w);
        },
        entity.shape);
    if (shape.type.isEmpty()) return false;
    const Handle handle = entity.id.value;
    Object own = common(shape, entity, handle, owner);
    w.addData(own, entity.properties());
    addOthersCodes(entity.properties(), own);
    w.add(part, std::move(own));
    if (parts.empty()) return true;
    Entity look = entity;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (const Insert *insert = entity.as<Insert>()) {
            // Relies on the parts being the insert's attributes in the same order, one for each.
            // Parts of other kinds look like the entity itself.
            look.layer = insert->attributes[i].layer;
            look.color = insert->attributes[i].color;
        }
        w.add(part, common(parts[i], look, w.fresh(), handle));
    }
    // Parts and SEQEND are owned by the entity, not by the block, and must follow it directly: a
    // reader assigns them by their place in the file.
    w.add(part, common(Object{"SEQEND", {}, {}}, entity, w.fresh(), handle));
    return true;
}

// The values that all entities have, with those of the shape behind them.
Object EntityWriter::common(const Object &shape, const Entity &entity, Handle handle, Handle ownedBy) const {
    Object o = framed(shape.type, handle, ownedBy, "AcDbEntity");
    o.groups.reserve(shape.groups.size() + 12);
    if (onPaper) o.add(67, 1);
    o.add(8, w.of(entity.layer));
    if (entity.linetype != linetypeByLayer) o.add(6, w.records.linetype(entity.linetype));
    const auto exact = w.knowsLooks ? exactIn(entity.properties(), entity.color) : std::nullopt;
    // With an exact colour, code 62 gets the indexed colour that goes with it and 420 the exact
    // one. Values that equal the default are left out here, and headOf() fills in the same ones: 1
    // for code 48, for example.
    const Color color = exact ? exact->beside : entity.color;
    if (color != colorByLayer) o.add(62, colorTo(color));
    if (exact) o.add(420, int(exact->rgb));
    if (const Property *kept = w.knowsLooks ? entity.properties().find(transparency) : nullptr)
        o.add(440, kept->integer());
    if (entity.weight != weightByLayer) o.add(370, weightTo(entity.weight));
    if (entity.linetypeScale != 1) o.add(48, double(entity.linetypeScale));
    if (invisible(entity)) o.add(60, 1);
    // The shape's groups begin with class markers of their own, so the shared values have to stand
    // before them, under AcDbEntity.
    o.groups.insert(o.groups.end(), shape.groups.begin(), shape.groups.end());
    o.data = shape.data;
    return o;
}

} // namespace engine::files::dxf
