// The tables: layers, line types, styles, applications and block records.
#include "files/dxf/write_records.h"

#include "files/dxf/others_codes.h"
#include "files/exchange/codes.h"
#include "files/exchange/dimension_values.h"
#include "files/exchange/notes.h"
#include "files/exchange/portable.h"
#include "files/exchange/true_color.h"
#include "render/printing.h"

namespace engine::files::dxf {
namespace {

// Writes the tables of the file, one Table object for each. Its constructor takes a handle and
// writes the head at once, begin() frames a record that the table owns, and add() appends the
// finished record to the same section, so the order of calls is the order in the file. The
// functions below go through the document and fill such tables, with names and handles from
// Writing. Names of applications are gathered while records and their data are written, so
// writeApplications() has to come after that.
class Table {
public:
    // Type and class name as in the records: LAYER, AcDbLayerTableRecord.
    Table(Writing &writing, Part p, const char *recordType, const char *recordClass)
        : w(writing), type(recordType), part(p), subclass(recordClass), handle(w.fresh()) {
        Object o = framed("TABLE", handle, 0, "AcDbSymbolTable");
        // The name of the table has to stand before its handle, which framed() has already put in.
        o.groups.insert(o.groups.begin(), {2, 0, type});
        o.add(70, 0); // room for as many: nobody counts on it
        if (part == Part::DimensionStyles) o.add(100, "AcDbDimStyleTable");
        w.add(part, std::move(o));
    }
    Object begin(const QByteArray &name, Handle own, int flags = 0) const {
        Object o = framed(type, own, handle, "AcDbSymbolTableRecord");
        o.add(100, subclass);
        o.add(2, name);
        // Block records have no flags under this code, so the argument is ignored for them.
        if (part != Part::BlockRecords) o.add(70, flags);
        return o;
    }
    Object begin(const Reference &named, const Object &values) const { // as valuesOf() gives them
        Object o = framed(type, named.handle, handle, "AcDbSymbolTableRecord");
        // The class has to precede the name and the remaining values to follow it, so the values
        // are split after their first group. They must hold at least that one.
        o.groups.push_back(values.groups.front()); // its class
        o.add(2, named.name);
        o.groups.insert(o.groups.end(), values.groups.begin() + 1, values.groups.end());
        o.data = values.data;
        return o;
    }
    void add(Object o, const auto &record) {
        // The copy keeps the document unchanged while properties are taken out or noted. If the
        // file needed another name for the record, the one it has in the document is kept as a
        // note.
        Properties properties = record.properties;
        properties.removeAll(printing::screenOnly); // a layer says it itself
        if (w.of(record.id).changed) noteName(properties, record.name);
        w.addData(o, properties);
        addOthersCodes(properties, o);
        w.add(part, std::move(o));
    }
    void add(Object o) { w.add(part, std::move(o)); }

    // Members are initialized in the order in which they are declared, and the handle is taken
    // from w, so w has to stay above it.
    Writing &w;
    const char *const type;

private:
    Part part;
    const char *subclass;
    Handle handle;
};

void writeWindow(Writing &w) {
    const View &view = w.document.view(w.document.model());
    const Settings &settings = w.document.settings();
    Table table(w, Part::Windows, "VPORT", "AcDbViewportTableRecord");
    Object o = table.begin("*Active", w.fresh());
    o.addFlat(10, {0, 0});
    o.addFlat(11, {1, 1});
    // The file wants the centre as seen in the turned view, not in the drawing, so it is turned
    // about the origin.
    o.addFlat(12, Transform::rotate({}, view.rotation)(view.centre));
    o.addFlat(13, settings.gridBase);
    o.addFlat(14, {settings.gridX, settings.gridY});
    o.addFlat(15, {settings.gridX, settings.gridY});
    o.add(16, Point{0, 0, 1});
    o.add(17, Point());
    o.add({{40, view.height}, {41, 1.5}, {42, 50}, {43, 0}, {44, 0}, {50, 0}});
    o.addAngle(51, view.rotation);
    o.add({{71, 0}, {72, 100}, {73, 1}, {74, 3}, {75, settings.gridSnap}, {76, settings.gridShown}, {77, 0}, {78, 0}});
    table.add(o);
}

void addElements(Object &o, const std::vector<Linetype::Element> &elements, const Writing &w) {
    // The length of a pattern counts gaps as well, which are negative: 3 and -1.5 make 4.5. It is
    // written before the elements and needs a pass of its own.
    double whole = 0;
    for (const Linetype::Element &element : elements)
        whole += std::abs(element.length);
    o.add({{72, 65}, {73, elements.size()}, {40, whole}});
    for (const Linetype::Element &element : elements) {
        o.add(49, element.length);
        o.add(74, element.text.isEmpty() ? 0 : 2);
        // An element without text ends here; the codes below are expected only after a 2 under
        // code 74.
        if (element.text.isEmpty()) continue;
        o.add(75, 0);
        o.addHandle(340, w.of(element.style).handle);
        o.add(46, element.scale);
        o.addAngle(50, element.rotation);
        o.add({{44, element.offset.x}, {45, element.offset.y}});
        o.add(9, encoded(element.text));
    }
}

void writeLinetypes(Writing &w) {
    Table table(w, Part::Linetypes, "LTYPE", "AcDbLinetypeTableRecord");
    // The fixed ones have their lengths on paper.
    const double mm = unitsPerMm(w.document, w.document.model()) / std::max(1e-9, w.document.settings().linetypeScale);
    const std::pair<LinetypeCode, std::vector<double>> fixed[] = {
        {linetypeByBlock, {}}, {linetypeByLayer, {}}, {linetypeContinuous, {}},   {1, {3, -1.5}},
        {2, {0, -1}},          {3, {3, -1, 0, -1}},   {4, {3, -1, 0, -1, 0, -1}}, {linetypeInvisible, {}}};
    for (const auto &[code, lengths] : fixed) {
        Object o = table.begin(w.records.linetype(code).name, w.records.linetype(code).handle);
        o.add(3, code == linetypeContinuous ? "Solid line" : "");
        std::vector<Linetype::Element> elements;
        for (const double length : lengths)
            elements.push_back({.length = length * mm});
        addElements(o, elements, w);
        table.add(o);
    }
    for (const Linetype &linetype : w.document.linetypes()) {
        // These were written by the loop above and would otherwise appear twice.
        if (fixedLinetype(linetype.name)) continue;
        Object o = table.begin(w.of(linetype.id).name, w.of(linetype.id).handle);
        o.add(3, encoded(linetype.description));
        addElements(o, linetype.elements, w);
        table.add(o, linetype);
    }
}

void writeLayers(Writing &w) {
    Table table(w, Part::Layers, "LAYER", "AcDbLayerTableRecord");
    for (const Layer &layer : w.document.layers()) {
        const FileRecords::Named &named = w.of(layer.id);
        // Frozen is 1 and locked is 4, so a layer that is both gets 5.
        Object o = table.begin(named.name, named.handle, layer.frozen | layer.locked << 2);
        const auto exact = w.knowsLooks ? exactIn(layer.properties, layer.color) : std::nullopt;
        // The sign of the colour says whether the layer is off, which 0 could not carry, so the
        // number is kept from 1 to 255. A layer of colour 7 that is off gets -7. An exact colour
        // follows under its own code, with the number beside it for programs that do not read it.
        const int color = std::clamp<int>(exact ? exact->beside : layer.color, 1, 255);
        o.add(62, layer.off ? -color : color);
        if (exact) o.add(420, int(exact->rgb));
        // A layer cannot take its line type from a layer or a block, so those two become
        // continuous.
        const bool own = layer.linetype != linetypeByLayer && layer.linetype != linetypeByBlock;
        o.add(6, w.records.linetype(own ? layer.linetype : linetypeContinuous));
        if (layer.properties.has(printing::screenOnly)) o.add(290, 0);
        o.add(370, layer.weight < 0 ? -3 : weightTo(layer.weight));
        o.addHandle(390, w.records.plotStyle);
        table.add(o, layer);
    }
}

void writeTextStyles(Writing &w) {
    Table table(w, Part::TextStyles, "STYLE", "AcDbTextStyleTableRecord");
    for (const TextStyle &record : w.document.textStyles()) {
        const TextStyle style = portable(record);
        Object o = table.begin(w.of(style.id), valuesOf(style));
        // A height of 0 leaves the height to each text, and the current one is then given as the
        // last used.
        o.add(42, style.height > 0 ? style.height : w.document.current().textHeight);
        // This data came with the values, so its application has to be entered here to get a
        // record.
        if (!o.data.empty()) w.applications.insert("ACAD");
        table.add(o, style);
    }
}

void writeDimensionStyles(Writing &w) {
    Table table(w, Part::DimensionStyles, "DIMSTYLE", "AcDbDimStyleTableRecord");
    // Handles of the text style and the arrow come from Writing and are added after the values. An
    // arrow handle of 0 means there is none to name.
    const auto begin = [&](const Reference &named, const DimensionStyle &style) {
        Object o = table.begin(named, valuesOf(style));
        o.addHandle(340, w.of(style.textStyle).handle);
        if (const Handle arrow = w.records.arrow(style.arrowBlock)) o.addHandle(342, arrow);
        return o;
    };
    for (const DimensionStyle &record : w.document.dimensionStyles()) {
        DimensionStyle style = portable(record);
        Object o = begin(w.of(style.id), style);
        // Only the copy is reset, and only after begin() has read the style; otherwise the values
        // would be lost, and without it table.add() would see them again among the properties.
        NumberLook().storeIn(style.properties); // said by now
        table.add(o, style);
    }
    if (!w.document.dimensionStyles().find(u"Standard")) { // others want it
        Object o = begin({"Standard", w.fresh()}, DimensionStyle{.name = {}, .arrowBlock = {}});
        w.addData(o, notesOfMissing());
        table.add(o);
    }
}

// The head of the table is written when the argument is constructed, so the table exists even if
// no record follows.
void writeUnused(Table table) {
    for (const Unused &record : unusedOf(table.w.document, table.type)) {
        Object o = table.begin(encoded(record.name), table.w.fresh());
        addOthersCodes(record.codes, o);
        table.add(o);
    }
}

} // namespace

void writeRecords(Writing &w, const std::vector<BlockRecord> &blocks, const std::vector<Order> &orders) {
    writeWindow(w);
    writeLayers(w);
    writeLinetypes(w);
    writeTextStyles(w);
    writeUnused(Table(w, Part::Views, "VIEW", "AcDbViewTableRecord"));
    writeUnused(Table(w, Part::Axes, "UCS", "AcDbUCSTableRecord"));
    writeDimensionStyles(w);
    Table records(w, Part::BlockRecords, "BLOCK_RECORD", "AcDbBlockTableRecord");
    for (const BlockRecord &block : blocks) {
        Object o = records.begin(block.name, block.handle);
        o.addHandle(340, block.layout);
        w.addData(o, block.ofOthers);
        // A block with its own draw order names the dictionary that writeOrder() fills later. The
        // reference goes in behind the first group, ahead of the class; blocks without an order
        // get none.
        for (const Order &order : orders) {
            if (order.record != block.handle) continue;
            Object extension;
            extension.add(102, "{ACAD_XDICTIONARY");
            extension.addHandle(360, order.dictionary);
            extension.add(102, "}");
            o.groups.insert(o.groups.begin() + 1, extension.groups.begin(), extension.groups.end());
        }
        records.add(std::move(o));
    }
}

void writeApplications(Writing &w, const std::map<QByteArray, Handle> &applications) {
    Table table(w, Part::Applications, "APPID", "AcDbRegAppTableRecord");
    // The handles were given out before, and the map yields each name once, in ascending order.
    for (const auto &[name, handle] : applications)
        table.add(table.begin(name, handle));
}

} // namespace engine::files::dxf
