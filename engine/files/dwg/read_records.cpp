// FileReader: the header, names, tables and named objects.
#include "files/dwg/entity_objects.h"
#include "files/dwg/extended_codes.h"
#include "files/dwg/file_reader.h"
#include "files/dwg/table_codes.h"

namespace engine::files::dwg {

FileReader::FileReader(const Container &from, Loading &into)
    : container(from), loading(into), reader(into), store(from) {
    // The file's own code page and version stay in the container; the reader is told the same two
    // values for any file.
    reader.file.codePage = dxf::utf8;
    reader.file.version = 1032; // objects are handed on in the form of the latest
}

// The order matters. The names need the header's handles, the header and all records need the
// names, and listEntities needs the blocks that addTables collects. Entities follow once the
// records they refer to are handed on.
void FileReader::read() {
    readHeader();
    readNames();
    addHeader();
    addTables();
    addNamedObjects();
    reader.beginEntities();
    listEntities();
    for (const Handle block : blocks)
        readBlock(block);
    // The reader asks for blocks by upper-case names, after the first round has shown which ones
    // it wants.
    for (const QByteArray &wanted : reader.wantedBlocks())
        for (const Handle block : blocks)
            if (name(block).toUpper() == wanted) readBlock(block);
    reader.finish();
    if (container.damages + store.damages() > 0) loading.note(Loading::Problem::Damaged);
}

void FileReader::readHeader() {
    FieldReader f(container.version, container.codePage);
    try {
        if (!f.openSection(container.header, container.maintenance)) loading.note(Loading::Problem::Damaged);
        fields(f, header);
    } catch (const Damaged &) {
        // A damaged header does not end the reading; the fields that were read before the damage
        // are kept.
        loading.note(Loading::Problem::Damaged);
    }
}

// Gives false when the handle is unknown or belongs to another kind, whose fields would be misread
// as this one's. After a failure o may be partly filled. Head has to fit the kind: a block's start
// is an entity and needs EntityHead. Data left over is only counted, and a wrong checksum only
// noted; neither makes it fail.
template <class Head, class Object>
bool FileReader::decode(Handle handle, unsigned type, Object &o) {
    const Entry *entry = store.find(handle);
    return entry && entry->type == type && guarded([&] {
               FieldReader f = store.open(*entry);
               Head head;
               fields(f, head);
               fieldsOf(f, o, type);
               misread += !f.atEnd();
               if (!f.soundSum) loading.note(Loading::Problem::Damaged);
           });
}

bool FileReader::decodeBlock(Handle record, BlockObject &block) {
    return decode(record, BlockRecord, block);
}

const QByteArray &FileReader::name(Handle record) const {
    // A reference is returned, so a missing name needs an object that lasts. Callers take an empty
    // name for an unknown one.
    static const QByteArray none;
    const auto found = known.find(record);
    return found == known.end() ? none : found->second;
}

// Names first: records refer to each other, whatever their order.
void FileReader::readNames() {
    for (const Entry &entry : store.entries()) {
        // Collected in the order of handles, for table to fall back on.
        if (entry.type >= BlockTable && entry.type <= DimensionStyleRecord) records[entry.type].push_back(entry.handle);
        QString name;
        switch (entry.type) {
        case BlockRecord: {
            // It may lack the number of an unnamed block; where the block begins the name is whole.
            BlockObject block;
            BlockStartObject start;
            // Goes on with the next entry, so such a block gets no name here; addTables can still
            // name the two spaces.
            if (!decodeBlock(entry.handle, block)) continue;
            // If this fails, the start's name is normally still empty and the record's own is
            // used.
            decode<EntityHead>(block.start, BlockStart, start);
            name = start.name.isEmpty() ? block.name : start.name;
            break;
        }
        case MultilineStyleType: {
            MultilineStyle style;
            decode(entry.handle, MultilineStyleType, style);
            name = style.name;
            break;
        }
        case LayerRecord:
        case TextStyleRecord:
        case LinetypeRecord:
        case ApplicationRecord:
        case DimensionStyleRecord:
            // The name is the first field behind the head in these records, so the rest need not
            // be decoded yet.
            guarded([&] {
                FieldReader f = store.open(entry);
                ObjectHead head;
                fields(f, head);
                f.t(name);
            });
            break;
        default:
            continue;
        }
        known[entry.handle] = encoded(name);
    }
    // Set after the loop, so that these fixed spellings replace whatever the file calls the two
    // linetypes.
    known[header.byBlock] = "ByBlock";
    known[header.byLayer] = "ByLayer";
}

void FileReader::addHeader() {
    object.clear();
    const auto variable = [&](const char *as, int code, auto value) {
        object.add(9, as);
        object.add(code, value);
    };
    variable("$LTSCALE", 40, header.linetypeScale);
    variable("$PDMODE", 70, header.pointMode);
    variable("$PDSIZE", 40, header.pointSize);
    variable("$INSUNITS", 70, header.units);
    variable("$ORTHOMODE", 70, int(header.ortho));
    variable("$CECOLOR", 62, header.colour.index);
    // hundredthsOf looks at the lowest five bits only, so the flags can be passed whole.
    variable("$CELWEIGHT", 370, hundredthsOf(header.flags));
    variable("$TEXTSIZE", 40, header.textHeight);
    variable("$TILEMODE", 70, int(header.modelShown));
    const Handle last = store.entries().empty() ? 0 : store.entries().back().handle;
    // Entries ascend, so the last has the highest handle. A seed of 0x20 with a last handle of
    // 0x2F gives "30", which keeps new handles from repeating old ones.
    variable("$HANDSEED", 5, QByteArray::number(qulonglong(std::max(header.seed, last + 1)), 16));
    variable("$CLAYER", 8, name(header.layer));
    variable("$CELTYPE", 6, name(header.linetype));
    variable("$TEXTSTYLE", 7, name(header.textStyle));
    variable("$DIMSTYLE", 2, name(header.dimensionStyle));
    reader.readHeader(object);
}

// Without the table itself, all records that there are.
TableObject FileReader::table(unsigned type) {
    TableObject table;
    for (const Handle handle : records[type])
        if (decode(handle, type, table)) return table;
    // Works because the number of a record kind follows that of its table: 56 is the linetype
    // table and 57 its record.
    return {records[type + 1], {}, header.modelSpace, header.paperSpace};
}

void FileReader::addTables() {
    const TableObject blockTable = table(BlockTable);
    blocks = {blockTable.first, blockTable.second};
    // The two spaces stand first and are not added again if the table lists them too. The
    // iterators are fetched anew each time, as push_back may invalidate them.
    for (const Handle block : blockTable.entries)
        if (std::find(blocks.begin(), blocks.begin() + 2, block) == blocks.begin() + 2) blocks.push_back(block);
    // Takes effect only when readNames left no entry for the handle.
    known.try_emplace(blocks[0], "*Model_Space");
    known.try_emplace(blocks[1], "*Paper_Space");
    for (const Handle record : blocks) {
        object.clear();
        object.type = "BLOCK_RECORD";
        object.addHandle(5, record);
        object.add(2, name(record));
        reader.readRecord(object);
    }
    // The first argument only tells the type of object to decode; its value is not used.
    const auto each = [&]<class Object>(Object, unsigned type, const char *as) {
        for (const Handle record : table(type).entries)
            addRecord<Object>(record, type + 1, as);
    };
    // Text styles come before the linetypes and dimension styles that may name them, and linetypes
    // before layers.
    each(TextStyleObject(), TextStyleTable, "STYLE");
    each(LinetypeObject(), LinetypeTable, "LTYPE");
    each(LayerObject(), LayerTable, "LAYER");
    each(DimensionStyleObject(), DimensionStyleTable, "DIMSTYLE");
    each(WindowObject(), WindowTable, "VPORT");
    each(ViewObject(), ViewTable, "VIEW");
    each(CoordinateObject(), CoordinateTable, "UCS");
}

template <class Object>
void FileReader::addRecord(Handle handle, unsigned type, const char *as) {
    Object o;
    const Entry *entry = store.find(handle);
    if (!entry || !decode(handle, type, o)) return;
    if constexpr (std::is_same_v<Object, DimensionStyleObject>) { // R14 has its arrows by name
        // The name is turned into the block's handle, so codes can treat it like the arrows of
        // later versions. This needs the blocks that addTables collects first.
        for (const Handle block : blocks)
            if (const QString &arrow = o.variables.arrowName; !arrow.isEmpty() && encoded(arrow) == name(block))
                o.variables.arrow = block;
    }
    object.clear();
    object.type = as;
    // In DXF a dimension style has its handle under 105 instead of 5.
    object.addHandle(type == DimensionStyleRecord ? 105 : 5, handle);
    ToGroups g(object, names);
    codes(g, o);
    // Opened a second time for the extended data, because decode keeps its reader to itself.
    guarded([&] { object.data = groupsOf(store.open(*entry), names); });
    // Types 48 to 71 are tables and their records. A dictionary with 42 or a layout with 82 goes
    // the other way.
    if (type < BlockTable || type > ViewportRecord)
        reader.readObject(object);
    else
        reader.readRecord(object);
}

void FileReader::addNamedObjects() {
    // The dictionary comes ahead of the groups, whose names it holds. addRecord adds nothing if
    // the header's handle leads to no dictionary.
    addRecord<DictionaryObject>(header.groups, DictionaryType, "DICTIONARY");
    for (const Entry &entry : store.entries()) {
        if (entry.type == LayoutType) addRecord<LayoutObject>(entry.handle, LayoutType, "LAYOUT");
        if (entry.type == PlotSettingsType) addRecord<PlotSettings>(entry.handle, PlotSettingsType, "PLOTSETTINGS");
        if (entry.type == GroupType) addRecord<GroupObject>(entry.handle, GroupType, "GROUP");
        if (entry.type == ImageDefinitionType)
            addRecord<ImageDefinition>(entry.handle, ImageDefinitionType, "IMAGEDEF");
        if (entry.type == SortOrderType) addRecord<SortOrder>(entry.handle, SortOrderType, "SORTENTSTABLE");
    }
}

} // namespace engine::files::dwg
