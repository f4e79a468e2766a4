// The header, records, sheets and blocks, and the order of entities.
#include "files/dxf/drawing_reader.h"

#include "document/units.h"
#include "files/dxf/others_codes.h"
#include "files/dxf/written_values.h"
#include "files/exchange/codes.h"

#include <ranges>

namespace engine::files::dxf {
namespace {

// Objects are gathered as they come and become items of the document at two gates. addRecords,
// which the first object or beginEntities sets off, adds the table records kind by kind;
// beginEntities then adds the sheets in order of their tabs. From there on entities go to a
// Destination, found by the block's name in capitals, and are added at once or, where the file has
// its own order of drawing, held with a sort key. finish adds the held ones, sets what is current,
// names the groups and shows the right sheet. Both gates work once, so a record read after the
// first object would not be added.
std::string key(const QByteArray &blockName) {
    const std::string name = blockName.toUpper().toStdString();
    return name == "$MODEL_SPACE" || name == "$PAPER_SPACE" ? '*' + name.substr(1) : name; // as R12 has them
}

bool isModel(const std::string &blockKey) {
    return blockKey == "*MODEL_SPACE";
}
bool isPaper(const std::string &blockKey) { // that of the sheet seen last has no number
    return blockKey.starts_with("*PAPER_SPACE");
}
// Blocks that show a dimension's look, and the arrow that is none: we draw both ourselves.
bool isDrawnByUs(const std::string &blockKey) {
    // Expects a name as key() gives it: "*D12" and "_NONE" are found, "_None" would not be.
    return blockKey.starts_with("*D") || blockKey == "_NONE";
}

} // namespace

// ---- Header and records -------------------------------------------------------------------------------------------

Group DrawingReader::variable(const char *name, double usual) const {
    // The header is one flat list, so the value is the group right behind the name. A name that is
    // absent leaves a distance of 0 and a name at the very end one of 1; both give the usual
    // value. Of a point only the first group is returned.
    const auto isIt = [name](const Group &g) { return g.code == 9 && g.text == name; };
    const auto found = std::ranges::find_if(variables.groups, isIt);
    return variables.groups.end() - found > 1 ? found[1] : Group{0, usual};
}

void DrawingReader::readHeader(const Groups &all) {
    // Kept whole, since setCurrent and finish look variables up long after this.
    variables.groups.assign(all.begin(), all.end());
    document.changeSettings([&](Settings &settings) {
        const double scale = variable("$LTSCALE").number, unit = variable("$INSUNITS").number;
        settings.linetypeScale = scale > 0 ? scale : 1;
        // Clamped while still a double: converting a number that does not fit an int is undefined.
        // 1000 gives 127, and an absent variable leaves the setting as it is.
        settings.pointMode = int(std::clamp(variable("$PDMODE", settings.pointMode).number, 0., 127.));
        settings.pointSize = std::max(0., variable("$PDSIZE").number); // below 0: a share of the view
        settings.realUnits = unitStated(int(std::clamp(unit, 0., 100.)));
        settings.ortho = variable("$ORTHOMODE").number != 0;
    });
    // Entities without a handle are numbered from here in add. Where this is 0 they stay without
    // one.
    freeId = variable("$HANDSEED").handle();
}

void DrawingReader::readRecord(const Object &record) {
    const Groups g = record;
    // Dimension styles have their handle under 105 instead of 5. The name can be looked up by
    // handle from now on, although the record itself waits for addRecords.
    if (const Handle handle = g.handle(record.type == "DIMSTYLE" ? 105 : 5)) file.names[handle] = g.text(2);
    records.push_back(record);
}

template <class Record>
void DrawingReader::addRecord(Record record, const QByteArray &name) {
    if (onlyForOthers(record.properties)) return;
    // A name kept among the properties replaces that of the file, but the id is filed under the
    // file's name, because that is what entities and other records refer to.
    if (const QString original = extractName(record.properties); !original.isEmpty()) record.name = original;
    std::get<FileTables::Ids<Record>>(file.ids)[name] = loading.add(std::move(record));
}

// A kind of records comes after the kinds that it names. Records named but not in their table are added on the way.
void DrawingReader::addRecords() {
    // Set before the work begins, so that later calls return at once. Both readObject and
    // beginEntities call this, as a file may have no objects at all.
    if (std::exchange(recordsAdded, true)) return;
    // Goes through all records once for each kind, so the order of the calls below decides, not
    // that of the file. Each record gets a Reading of its own, whose missing names are then those
    // of this record alone.
    const auto each = [&](const char *type, auto add) {
        for (const Object &record : records) {
            const QByteArray name = Groups(record).text(2);
            if (record.type != type || name.isEmpty()) continue;
            Reading reading(file, document);
            add(record, name, reading);
        }
    };
    const auto addRead = [&](auto read, const QByteArray &name, Reading &reading) {
        // The missing records have to be in the document before the references to them can be
        // settled. DIMSTYLE below and setCurrent keep the same order.
        reading.missing.addTo(loading);
        reading.missing.settleRecord(read);
        addRecord(std::move(read), name);
    };
    each("STYLE", [&](const Object &record, const QByteArray &name, Reading &reading) {
        if (auto style = readTextStyle(record, reading)) addRead(std::move(*style), name, reading);
    });
    each("LTYPE", [&](const Object &record, const QByteArray &name, Reading &reading) {
        if (auto linetype = readLinetype(record, reading)) addRead(std::move(*linetype), name, reading);
    });
    each("LAYER", [&](const Object &record, const QByteArray &name, Reading &reading) {
        addRead(readLayer(record, reading), name, reading);
    });
    // Another program's file says nothing of our own style, whose sizes are in metres.
    document.change(document.dimensionStyles().at(0).id, [&](DimensionStyle &ours) {
        DimensionValues values;
        values.style = ours;
        // realUnits counts from 1, and 0 means that no unit is stated. In millimetres 1 / 0.001
        // gives a scale of 1000, so 0.0025 m becomes 2.5. This needs the settings from readHeader.
        if (const int unit = document.settings().realUnits; unit > 0) values.scale = 1 / metresPerUnit[unit - 1];
        ours = values.scaled();
        ours.arrowBlock = ours.name;
    });
    each("DIMSTYLE", [&](const Object &record, const QByteArray &name, Reading &reading) {
        DimensionValues values = readDimensionStyle(record, reading);
        reading.missing.addTo(loading);
        reading.missing.settleRecord(values.style);
        // Filed before scaling and under the name that the file uses; setCurrent looks here,
        // folded in the same way, to learn whether a style was really in the file.
        file.dimensionValues[values.style.name.toCaseFolded()] = values;
        DimensionStyle style = values.scaled();
        restore(style);
        // valuesOf is taken after restore, so that the record is compared with the style as it
        // will stand in the document.
        storeOthersCodes(record, valuesOf(style), reading, style.properties);
        addRecord(std::move(style), name);
    });
    each("BLOCK_RECORD", [&](const Object &record, const QByteArray &name, Reading &reading) {
        const std::string blockKey = key(name);
        // The model and the papers get their spaces through destinationOf, and blocks drawn by us
        // enter the document only if something names them. wantedBlocks relies on that.
        if (isModel(blockKey) || isPaper(blockKey) || isDrawnByUs(blockKey)) return;
        Block block{.name = reading.text(name)};
        std::vector<Property> kept;
        for (const ApplicationData &part : reading.data(record)) // what handles named will not be there
            if (part.application != u"ACAD" && std::ranges::count(part.items, 1005, &DataItem::code) == 0)
                addProperties(part, kept);
        block.properties.items = std::move(kept);
        // The block is still empty. beginBlock finds it again by this id and fills it, so inserts
        // may name a block before its contents have come.
        std::get<FileTables::Ids<Block>>(file.ids)[name] = loading.add(std::move(block));
    });
    // A file may have several windows of this name, one for each part of a divided screen. Each is
    // laid over the one before.
    each("VPORT", [&](const Object &record, const QByteArray &name, Reading &) {
        if (name.compare("*Active", Qt::CaseInsensitive) == 0) addWindow(record);
    });
    for (const char *type : {"VIEW", "UCS"})
        each(type, [&](const Object &record, const QByteArray &, Reading &reading) {
            storeUnused(record, reading, ofOthers);
        });
    records = {};
}

void DrawingReader::addWindow(const Object &window) {
    const Groups g = window;
    if (const auto view = sheetView(g, g.real(40))) document.setView(document.model(), *view);
    document.changeSettings([&](Settings &s) {
        s.gridSnap = g.integer(75) != 0;
        s.gridShown = g.integer(76) != 0;
        // A spacing of 0 or less leaves the one that was set.
        s.gridX = g.point(15).x > 0 ? g.point(15).x : s.gridX;
        s.gridY = g.point(15).y > 0 ? g.point(15).y : s.gridY;
    });
}

// ---- Sheets, images, groups and draw orders -----------------------------------------------------------------------

void DrawingReader::readObject(const Object &object) {
    // The first object ends the tables: what follows may name layers and styles, which must have
    // their ids by then.
    addRecords();
    const Reading reading(file, document);
    const QByteArray &type = object.type;
    if (type == "IMAGEDEF")
        if (Image image = readImage(object, reading); !image.name.isEmpty())
            file.images[Groups(object).handle(5)] = loading.add(std::move(image));
    if (type.endsWith("OBJECTCONTEXTDATA_CLASS")) // an object's look at another scale
        loading.note(Loading::Problem::Loosened, QStringLiteral("ANNOTATIVE"));
    // The name stands in a dictionary that may come earlier or later, so the two are joined by
    // handle in finish.
    if (type == "GROUP") groups.emplace_back(Groups(object).handle(5), readGroup(object, reading));
    // A name with code 3 is followed by the handle of what it names. The test for the end guards a
    // name with nothing behind it. Entries of all dictionaries share one map, which does no harm
    // as handles are looked up, not names.
    if (type == "DICTIONARY") // where groups have their names
        for (const Group *p = object.groups.data(), *end = p + object.groups.size(); p != end; ++p)
            if (p->code == 3 && p + 1 != end) entries[p[1].handle()] = p->text;
    if (type == "PLOTSETTINGS") storeUnused(object, reading, ofOthers);
    // Held back, because sheets are added in order of their tabs and not as they come.
    if (type == "LAYOUT") layouts.push_back(object);
    if (type == "SORTENTSTABLE") {
        const Groups g = object.part("AcDbSortentsTable");
        const QByteArray name = file.name(g.handle(330));
        if (name.isEmpty()) return;
        // This may create the destination before it has a space; destinationOf or beginEntities
        // fills that in later. The order has to be known before the first entity, since add
        // decides by it whether to hold entities back.
        auto &order = destinations[key(name)].order;
        // Each 331 begins a pair: the entity, then under 5 the handle whose place it takes in the
        // order of drawing. A pair without a key is left out, and the entity keeps its own handle
        // as key.
        g.each(331, [&](const Groups &entity) {
            if (const Handle key = entity.handle(5)) order[entity.handle(331)] = key;
        });
    }
}

void DrawingReader::beginEntities() {
    if (std::exchange(entitiesBegun, true)) return;
    addRecords();
    const auto tab = [&](const Object &object) {
        // The model comes before all papers, whatever tab number the file gives it.
        return isModel(blockOf(object)) ? -1 : object.part("AcDbLayout").integer(71);
    };
    std::ranges::stable_sort(layouts, {}, tab);
    // After sorting, a first tab of 0 or more means that there is no model among the layouts, so
    // one is added ahead of the papers. The test for empty must come first, as front() of nothing
    // is undefined.
    if (layouts.empty() || tab(layouts.front()) >= 0) loading.add(Layout{.name = QStringLiteral("Model")});
    const Reading reading(file, document);
    for (const Object &object : layouts) {
        const std::string blockKey = blockOf(object);
        // What we noted of the whole drawing stands with the model's layout. beginBlock needs it
        // to tell references, and finish restores the document from it.
        if (isModel(blockKey)) notes = reading.properties(object);
        Layout layout = readLayout(object, reading);
        // A new layout brings its own space, and entities find it by the name of the layout's
        // block record. Without a known record there is nothing to find it by, so the layout is
        // left out.
        if (!blockKey.empty() && !onlyForOthers(layout.properties))
            destinations[blockKey].space = document.layouts()[loading.add(std::move(layout))].space;
    }
    layouts = {};
}

std::string DrawingReader::blockOf(const Object &layout) const {
    return key(file.name(layout.part("AcDbLayout").handle(330)));
}

// ---- Blocks and entities ------------------------------------------------------------------------------------------

BlockId DrawingReader::blockNamed(const QByteArray &name) {
    // A reference into the table, so whatever is found or made below is filed under this name for
    // the next time: first the file's own id, then a block that the document has by that name,
    // else a new empty one.
    BlockId &id = std::get<FileTables::Ids<Block>>(file.ids)[name];
    const QString spelt = Reading(file, document).text(name);
    if (!id) id = document.blocks().id(spelt);
    if (!id) id = loading.add(Block{.name = spelt});
    return id;
}

DrawingReader::Destination &DrawingReader::destinationOf(const QByteArray &blockRecord) {
    const std::string blockKey = key(blockRecord);
    // References to elements of an unordered_map outlast later insertions, which is why open and
    // outside may point into it.
    Destination &destination = destinations[blockKey];
    destination.isSheet = isPaper(blockKey);
    if (destination.space) return destination;
    if (isModel(blockKey)) {
        destination.space = document.model();
    } else if (destination.isSheet) { // a file without layouts
        // The count is taken before adding: with the model alone it is 1, which gives "Layout1".
        Layout paper{.name = QStringLiteral("Layout%1").arg(document.layouts().count()), .background = 0xFFFFFF};
        destination.space = document.layouts()[loading.add(std::move(paper))].space;
    } else {
        destination.space = document.blocks()[blockNamed(blockRecord)].space;
    }
    return destination;
}

bool DrawingReader::beginBlock(const Object &object) {
    const Groups g = object;
    openName = g.text(2);
    const std::string blockKey = key(openName);
    // A block that we draw ourselves is refused the first time and noted. When the caller gives it
    // again, insert finds the name there already and the block is read like others.
    if (openName.isEmpty() || (isDrawnByUs(blockKey) && passedOver.insert(blockKey).second)) return false;
    // The space stays empty here, and add asks destinationOf for it once the first entity arrives.
    if (isPaper(blockKey)) { // up to R12 there are no layouts: one is made when something stands on the paper
        open = &destinations[blockKey];
        open->isSheet = true;
        return true;
    }
    open = &destinationOf(openName);
    if (isModel(blockKey)) return true;
    const Reading reading(file, document);
    document.change(blockNamed(openName), [&](Block &b) {
        b.base = g.point(10);
        // Added one by one, since the block may already hold properties from its BLOCK_RECORD.
        for (const Property &p : reading.properties(object).items)
            b.properties.add(p);
        storeOthersCodes(object, Object{"BLOCK", {}, {}}, reading, b.properties);
        const QString original = extractName(b.properties);
        // The earlier name comes back only where no block has it, so that two blocks never share
        // one. The test for references below uses the name as it is after this.
        if (!original.isEmpty() && !document.blocks().find(original)) b.name = original;
        const bool isExternal = g.integer(70) & (4 | 8); // attached or overlaid
        if (isExternal || listsReference(notes, b.name))
            b.file = reading.text(g.text(1)); // others have paths elsewhere
    });
    return true;
}

std::vector<QByteArray> DrawingReader::wantedBlocks() const {
    std::vector<QByteArray> wanted;
    // addRecords left these blocks out, so one that the document has by now was asked for by
    // something, such as an insert.
    for (const std::string &name : passedOver)
        if (document.blocks().find(QString::fromLatin1(name))) wanted.push_back(QByteArray::fromStdString(name));
    return wanted;
}

void DrawingReader::add(ReadEntities read) {
    const auto destinationFor = [&](bool onPaper) -> Destination & {
        // Looked up at the first entity or view that needs it; a drawing with nothing on paper
        // gets no sheet from here.
        if (!open && !outside[onPaper]) outside[onPaper] = &destinationOf(onPaper ? "*PAPER_SPACE" : "*MODEL_SPACE");
        Destination &destination = open ? *open : *outside[onPaper];
        // Only a paper block can lack its space here. openName leads to the same element that open
        // points to, so the call fills it in place.
        if (!destination.space) destinationOf(openName);
        return destination;
    };
    for (const Loaded::Message &note : read.messages.all())
        loading.note(note.problem, note.detail, note.count);
    // Before the entities, whose references to new records are settled below.
    read.missing.addTo(loading);
    for (const ReadEntities::Sheet &sheet : read.sheets)
        document.setView(destinationFor(sheet.onPaper).space, sheet.view);
    for (ReadEntities::One &one : read.entities) {
        if (one.namesNew) one.entity.edit([&](Entity &entity) { read.missing.settle(entity); });
        // Before the order is looked up, because the id is the key there.
        if (!one.entity->id && freeId) one.entity.edit([&](Entity &entity) { entity.id = Id{freeId++}; });
        const Id id = one.entity->id;
        if (one.seenThrough) seenThrough.push_back(id);
        Destination &destination = destinationFor(one.onPaper);
        if (destination.order.empty()) {
            loading.add(std::move(one.entity), destination.space);
        } else {
            // An entity that the table does not list sorts by its own handle. If 20 has key 22 and
            // 22 has key 20, then 20, 21, 22 are drawn as 22, 21, 20.
            const auto found = destination.order.find(id.value);
            destination.sorted.emplace_back(found == destination.order.end() ? id.value : found->second,
                                            std::move(one.entity));
        }
    }
}

// ---- At the end ---------------------------------------------------------------------------------------------------

void DrawingReader::addSorted() {
    for (auto &[name, destination] : destinations) {
        // Stable, so entities with equal keys stay as they came.
        std::ranges::stable_sort(destination.sorted, {}, [](const auto &one) { return one.first; });
        for (auto &[order, entity] : destination.sorted)
            loading.add(std::move(entity), destination.space);
        destination.sorted.clear();
    }
    // Each one goes beneath everything before it, so going backwards keeps their order: for A and
    // B, first B is sent down, then A below it. All entities must be in the document by now.
    for (const Id area : seenThrough | std::views::reverse)
        document.sendToBack(area);
}

// A tick in place of arrows is no block in the file, but a size.
void DrawingReader::addTick() {
    const Table<DimensionStyle> &styles = document.dimensionStyles();
    const auto ticks = [](const DimensionStyle &style) { return style.arrowBlock == tickArrow; };
    if (std::none_of(styles.begin(), styles.end(), ticks) || document.blocks().find(tickArrow)) return;
    const BlockId block = loading.add(Block{.name = tickArrow});
    // One unit wide and high around the origin, for the dimension to scale, and in the colour of
    // whatever inserts it.
    const Entity tick{.color = colorByBlock, .shape = Line{{-0.5, -0.5}, {0.5, 0.5}}};
    loading.add(EntityPtr(tick), document.blocks()[block].space);
}

void DrawingReader::setCurrent() {
    Reading reading(file, document);
    Current now = document.current();
    now.color = colorFrom(int(std::clamp(variable("$CECOLOR", 256).number, 0., 256.)));
    now.weight = weightFrom(int(std::clamp(variable("$CELWEIGHT", -1).number, -3., 211.)));
    now.linetype = reading.linetype(variable("$CELTYPE").text);
    if (const double height = variable("$TEXTSIZE").number; height > 0) now.textHeight = height;
    if (const QByteArray layer = variable("$CLAYER").text; !layer.isEmpty()) now.layer = reading.layer(layer);
    if (const QByteArray style = variable("$TEXTSTYLE").text; !style.isEmpty())
        now.textStyle = reading.textStyle(style);
    // The file may name a style that it does not have: a new one would have no sizes.
    const QByteArray style = variable("$DIMSTYLE").text;
    // Names are folded as in addRecords, so the case of letters does not matter. Otherwise the
    // document's current style stays.
    if (file.dimensionValues.contains(reading.text(style).toCaseFolded()))
        now.dimensionStyle = reading.dimensionStyle(style);
    reading.missing.addTo(loading);
    reading.missing.settleRecord(now);
    document.setCurrent(now);
}

void DrawingReader::finish() {
    // A file without any block or entity still gets its records and sheets.
    beginEntities();
    addSorted();
    addTick();
    setCurrent();
    restore(document, notes);
    const Reading reading(file, document);
    // A group that no dictionary names gets an empty name.
    for (auto &[handle, group] : groups)
        group.name = reading.text(entries[handle]);
    if (!groups.empty()) {
        const auto all = std::views::values(groups);
        setGroups(document, {all.begin(), all.end()});
    }
    // The style that setCurrent has just chosen, so this cannot come earlier: the header's
    // dimension variables are kept in relation to it.
    const DimensionStyle &style = document.dimensionStyles()[document.current().dimensionStyle];
    storeOthersVariables(variables, style, reading, ofOthers);
    Properties own = document.properties();
    // Added to the properties that restore may have set above, instead of replacing them.
    for (const Property &p : ofOthers.items)
        own.add(p);
    document.setProperties(std::move(own));
    // Without a number this is the sheet seen last. Where the header does not say, the model is
    // shown.
    const auto paper = destinations.find("*PAPER_SPACE");
    const bool paperShown = variable("$TILEMODE", 1).number == 0;
    if (paperShown && paper != destinations.end())
        for (const Layout &layout : document.layouts())
            if (layout.space == paper->second.space) document.activate(layout.id);
}

} // namespace engine::files::dxf
