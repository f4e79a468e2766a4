// Copies within a document and from others: links among the copies lead to the copies, and records come along.
#include "document/dimension_parts.h"
#include "document/inside.h"
#include "document/references.h"
#include "document/units.h"
#include "geometry/curves.h"

namespace engine {

// Works on a copy, so the given entity stays as it was. Besides the shape, points among the extra
// properties that are marked as moving go through the same transform, or they would stay behind.
Entity transformed(const Entity &entity, const Transform &by) {
    Entity moved = entity;
    moved.shape = curves::transformed(entity.shape, by);
    const auto &items = entity.properties().items;
    const auto moves = [](const Property &p) { return p.type == Property::MovingPosition; };
    if (std::any_of(items.begin(), items.end(), moves))
        moved.extras.items.edit([&](std::vector<Property> &all) {
            for (Property &property : all)
                if (Point *point = std::get_if<Point>(&property.value); point && moves(property)) *point = by(*point);
        });
    return moved;
}

namespace {

using Handles = boost::unordered_flat_map<Id, Id, std::hash<Id>>;

// Links to copied entities lead to their copies; others are dropped, except in a file, which may name what comes later.
void relink(std::vector<Property> &properties, const Handles &copies, bool dropOthers) {
    // The test also rewrites: a handle with a copy takes the copy's id and stays. With copies 5 to
    // 12, handle 5 becomes 12, while handle 7 is erased when dropOthers is set and stays 7
    // otherwise.
    std::erase_if(properties, [&](Property &property) {
        if (property.type != Property::Handle) return false;
        const auto copy = copies.find(property.handle());
        if (copy != copies.end()) property.value = copy->second;
        return copy == copies.end() && dropOthers;
    });
}
void relink(Entity &entity, const Handles &copies, bool dropOthers) {
    const auto &items = entity.properties().items;
    if (std::any_of(items.begin(), items.end(), [](const Property &p) { return p.type == Property::Handle; }))
        entity.extras.items.edit([&](std::vector<Property> &all) { relink(all, copies, dropOthers); });
    // The outline is a link outside the property list, so it needs its own step. Where it has no
    // copy and others are dropped, it is set to no id, as there is no entry to erase.
    if (Viewport *viewport = entity.as<Viewport>(); viewport && viewport->outline) {
        const auto copy = copies.find(viewport->outline);
        if (copy != copies.end() || dropOthers) viewport->outline = copy == copies.end() ? Id{} : copy->second;
    }
}

} // namespace

// Finds or makes in one document what things of another refer to. What has the same name there counts as the same.
class Document::Inside::Importer {
public:
    Importer(Inside &target, const Document &source) : inside(target), to(target.document), from(source) {}

    Entity operator()(Entity entity) {
        Dimension *dimension = entity.as<Dimension>();
        // The style has to be resolved before the references are exchanged: afterwards the
        // dimension names a style of the target, and how it measured in the source could no longer
        // be told.
        const DimensionStyle before = dimension ? styleOf(from, *dimension) : DimensionStyle{};
        importReferences(entity);
        if (dimension) preserveMeasure(*dimension, before);
        return entity;
    }
    std::vector<Entity> operator()(SpaceId space) {
        std::vector<Entity> entities;
        for (const EntityPtr &entity : from.entities(space))
            entities.push_back((*this)(*entity));
        return entities;
    }

    // The styles that every drawing has become as they are there.
    void styles() {
        copyFirst<TextStyle>();
        copyFirst<DimensionStyle>();
    }

private:
    template <class Owner>
    void importReferences(Owner &owner) {
        references(owner, [this](auto &&reference) { import(reference); });
    }
    template <class Record>
    void import(RecordId<Record> &id) {
        id = imported(id);
    }
    void import(LinetypeCode &code) {
        // A code that stands for no record of its own stays as it is. Otherwise the code is built
        // anew from the imported id: if record 3 becomes record 7, the code becomes linetypeOwn +
        // 7.
        if (const RecordId<Linetype> own = ownLinetype(code))
            code = linetypeOwn + static_cast<LinetypeCode>(imported(own).value);
    }
    template <class Record>
    void import(Name<Record, QString> &name) {
        // The name is read back from the target's record because importing may have changed it. A
        // name that no record of the source has stays untouched.
        if (const RecordId<Record> id = imported(from.table<Record>().id(name.text)))
            name.text = to.table<Record>()[id].name;
    }

    template <class Record>
    void copyFirst() {
        const Record &own = to.table<Record>().at(0);
        const Record *there = from.table<Record>().find(own.name);
        if (!there) return;
        Record record = *there;
        importReferences(record);
        // The content comes from the source but the id stays that of the target's first record, so
        // whatever refers to that record there still finds it.
        record.id = own.id;
        to.replaceRecord(std::move(record));
    }

    std::optional<double> factorThere() const {
        Settings settings = from.settings();
        if (settings.realUnits == 0) settings.realUnits = to.settings().realUnits; // from a sheet
        return dimensionFactor(settings);
    }
    // The style with that name may have another factor or format here, or round more: the dimension goes on telling its
    // length.
    void preserveMeasure(Dimension &dimension, const DimensionStyle &before) const {
        const DimensionStyle &here = to.dimensionStyles()[dimension.style];
        const double factor = before.scaleFactor * units;
        // A unit ten times larger needs one more decimal to tell the same length. With units 0.001
        // and no decimals before, 0 + 3 gives 3, so 1234 can be told as 1.234. The 1e-6 keeps a
        // rounding error in the logarithm from adding a decimal.
        const int decimals = std::max(0, int(std::ceil(before.linearPrecision - std::log10(units) - 1e-6)));
        const auto format = units == 1 ? before.linearUnit : usualFormat(to.settings());
        const bool sameFactor = std::abs((here.scaleFactor != 0 ? here.scaleFactor : 1) / factor - 1) < 1e-6;
        DimensionDetails own = *dimension.own;
        // A value that the dimension already had is rewritten, as it was meant for the old unit;
        // without one, a value is added where the style here would give another result. A style
        // factor of 0 counts as 1, as in styleOf.
        if (own.scaleFactor || !sameFactor) own.scaleFactor = factor;
        if (own.linearUnit || here.linearUnit != format) own.linearUnit = format;
        // Precisions compare only within one format: in fractions the number is a power of two, in
        // decimals a count of digits.
        if (before.linearUnit == format && here.linearPrecision < decimals) own.precision = decimals;
        if (!(own == *dimension.own)) dimension.own = std::move(own);
    }

    template <class Record>
    RecordId<Record> imported(RecordId<Record> id) {
        const Record *found = from.table<Record>().find(id);
        if (!found) return {};
        auto &known = std::get<std::map<RecordId<Record>, RecordId<Record>>>(records);
        // What was imported once is reused, so several entities with one layer or block share the
        // record made for the first.
        if (const auto before = known.find(id); before != known.end()) return before->second;
        Record record = *found;
        if constexpr (std::same_as<Record, DimensionStyle>)
            if (units != 1) changeUnit(record, oldFactor, to.settings());
        // The entry is made before the nested imports below, so a record that leads back to itself
        // ends at the lookup above and does not recurse without end. The reference stays good
        // meanwhile, since a std::map does not move its entries when others are added.
        RecordId<Record> &there = known[id] = to.table<Record>().id(record.name);
        if (there && !record.name.startsWith('*')) return there;
        // A name with a star that is free here is kept. If it is taken, the first free number is
        // used: with *U1 and *U2 present it becomes *U3. Any other name gets here because it is
        // free, so it passes unchanged.
        for (int n = 1; to.table<Record>().find(record.name); ++n) // names that programs gave say nothing
            record.name = QString("*U%1").arg(n);
        record.id = {};
        importReferences(record);
        if constexpr (std::same_as<Record, Block>) {
            // The record still holds the space of the source here, which is where the content is
            // read. Blocks inserted in that content are imported on the way, before this one is
            // defined.
            std::vector<Entity> entities = (*this)(record.space);
            return there = inside.define(std::move(record), std::move(entities), true);
        } else {
            return there = to.add(std::move(record));
        }
    }

    template <class... Record>
    using Maps = std::tuple<std::map<RecordId<Record>, RecordId<Record>>...>;
    Inside &inside;
    Document &to;
    const Document &from;
    // Where both drawings say in which unit their dimensions measure, lengths are told in that of this one.
    const std::optional<double> oldFactor = factorThere(), newFactor = dimensionFactor(to.settings());
    // Members are initialised in the order of their declaration, so the two documents have to
    // stand before the factors, and the factors before this. An old factor of 1 and a new one of
    // 0.001 give 0.001; without one of them nothing is converted.
    const double units = oldFactor && newFactor ? *newFactor / *oldFactor : 1;
    Maps<Layer, Linetype, TextStyle, DimensionStyle, Block, HatchPattern, Image> records;
};

// Works in two passes: the new ids are settled for the whole list first, so that a link can lead
// to an entity that comes later in it. The result has one id for each entity, in the same order,
// which copyLayout relies on.
std::vector<Id> Document::Inside::addLinked(std::vector<Entity> entities, SpaceId where, bool dropOthers) {
    Handles copies;
    std::vector<Id> ids;
    std::unordered_set<Id> given;
    for (const Entity &entity : entities) {
        const Id id = newId(entity.id);
        // Nothing is admitted yet in this pass, so newId may answer the same for two entities with
        // one id. The second then gets a fresh one, and links lead to the first, as emplace keeps
        // the entry that is there.
        ids.push_back(given.insert(id).second ? id : newId({}));
        given.insert(ids.back());
        if (entity.id) copies.emplace(entity.id, ids.back());
    }
    Undo step(document);
    for (std::size_t i = 0; i < entities.size(); ++i) {
        relink(entities[i], copies, dropOthers);
        admit(std::move(entities[i]), ids[i], where);
    }
    step.commit();
    return ids;
}

std::vector<Id> Document::copy(std::span<const Id> ids, const Transform &by, SpaceId to) {
    std::vector<Entity> copies;
    // Ids without an entity are passed over, so the result can be shorter than the ids given.
    for (const Id id : ids)
        if (const EntityPtr entity = find(id)) copies.push_back(transformed(*entity, by));
    return inside->addLinked(std::move(copies), to);
}

std::vector<Id> Document::addCopies(std::vector<Entity> copies, SpaceId to) {
    return inside->addLinked(std::move(copies), to);
}

std::vector<Id> Document::insertFrom(const Document &from, std::span<const Id> ids, const Transform &by, SpaceId to) {
    // Within one document the records are already in place, so there is nothing to import.
    if (&from == this) return copy(ids, by, to);
    Undo step(*this);
    Inside::Importer import(*inside, from);
    std::vector<Entity> copies;
    for (const Id id : ids)
        if (const EntityPtr entity = from.find(id)) copies.push_back(import(transformed(*entity, by)));
    const std::vector<Id> added = inside->addLinked(std::move(copies), to);
    step.commit();
    return added;
}

// A block whose name exists is redefined under its old id, so inserts of it show the new content.
// The old content goes first, then the record is replaced and the space filled again.
BlockId Document::Inside::define(Block block, std::vector<Entity> entities, bool dropOthers) {
    Undo step(document);
    block.id = document.blocks().id(block.name);
    if (block.id) {
        for (const Id id : document.ids(document.blocks()[block.id].space))
            document.remove(id);
        document.replaceRecord(block);
    } else {
        block.id = document.add(block);
    }
    // The space is asked of the stored record, since the block passed in may still carry the space
    // of another drawing or of the block it was copied from.
    addLinked(std::move(entities), document.blocks()[block.id].space, dropOthers);
    step.commit();
    return block.id;
}

BlockId Document::defineBlock(const QString &name, Point base, std::vector<Entity> entities, Properties properties) {
    return inside->define({.name = name, .base = base, .properties = std::move(properties)}, std::move(entities),
                          !inside->quiet());
}

BlockId Document::copyBlock(BlockId block, const QString &name) {
    Block copy = blocks()[block];
    // The content is held by value before define runs: if the name is that of the block itself,
    // define empties the very space it was read from.
    std::vector<Entity> content;
    for (const EntityPtr &entity : entities(copy.space))
        content.push_back(*entity);
    copy.name = name;
    return inside->define(std::move(copy), std::move(content), true);
}

BlockId Document::importAsBlock(const Document &drawing, const QString &name) {
    Undo step(*this);
    std::vector<Entity> entities = Inside::Importer(*inside, drawing)(drawing.model());
    const BlockId block = inside->define({.name = name, .properties = drawing.properties()}, std::move(entities), true);
    step.commit();
    return block;
}

Document Document::exportBlock(BlockId block) const {
    const Block &source = blocks()[block];
    // Moving by the negative base brings the base point to the origin: with a base of (10, 5),
    // what lay there comes to (0, 0).
    Document drawing = exportEntities(ids(source.space), settings(), Transform::move(source.base * -1));
    const WithoutUndo quiet(drawing);
    drawing.setProperties(source.properties);
    return drawing;
}

Document Document::exportEntities(std::span<const Id> ids, const Settings &values, const Transform &by) const {
    Document drawing;
    const WithoutUndo quiet(drawing);
    drawing.setSettings(values);
    // The settings have to be in place by now, as an Importer works out its unit factors when it
    // is made. The styles come before the entities, so that the import by name finds them already
    // as in the source.
    Inside::Importer(*drawing.inside, *this).styles();
    drawing.insertFrom(*this, ids, by);
    return drawing;
}

LayoutId Document::copyLayout(LayoutId layout, const QString &name) {
    Undo step(*this);
    Layout record = layouts()[layout];
    const SpaceId source = record.space;
    record.name = name;
    const LayoutId added = add(std::move(record));
    // Read after the layout was added, since the copied record still named the space of the
    // original.
    const SpaceId space = layouts()[added].space;
    const std::vector<Id> originals = ids(source), made = copy(originals, {}, space);
    Handles copies;
    // Originals and copies are paired by their places in the two lists. The links in the layout's
    // own properties can be set only now that the ids of the copies are known; those to entities
    // outside the sheet are dropped.
    for (std::size_t i = 0; i < std::min(originals.size(), made.size()); ++i)
        copies.emplace(originals[i], made[i]);
    change(added, [&](Layout &copied) {
        copied.properties.items.edit([&](std::vector<Property> &items) { relink(items, copies, true); });
    });
    setView(space, view(source));
    step.commit();
    return added;
}

} // namespace engine
