// Everything but records and entities: classes, dictionaries, layouts, images, draw orders, and the header.
#include "files/dxf/others_codes.h"
#include "files/dxf/write_records.h"
#include "files/exchange/codes.h"
#include "files/exchange/dimension_values.h"
#include "files/exchange/notes.h"
#include "files/exchange/true_color.h"

namespace engine::files::dxf {
namespace {

// Builds the classes, the objects and the header as lists of groups and hands them to Writing
// under their sections. writeObjects() first takes handles for the dictionaries, then collects
// their entries while it builds groups, setups and layouts, and writes the dictionaries before the
// objects that they name. Sheets, reactors and orders arrive with handles that were given out
// earlier and that records or entities refer to, so they must be used unchanged. The header states
// the next free handle and therefore has to be built after the last one is taken.
struct Dictionary {
    Handle handle, owner;
    std::vector<std::pair<QByteArray, Handle>> entries{}; // which it owns
};
void write(const Dictionary &dictionary, Writing &w) {
    Object o = framed("DICTIONARY", dictionary.handle, dictionary.owner, "AcDbDictionary");
    o.add(281, 1);
    for (const auto &[name, object] : dictionary.entries) {
        o.add(3, name);
        o.addHandle(350, object);
    }
    w.add(Part::Objects, o);
}

void writeImages(Writing &w, Handle dictionary, const std::vector<Writing::Reactor> &reactors) {
    for (const Image &image : w.document.images()) {
        Object o = framed("IMAGEDEF", w.of(image.id).handle, dictionary, "AcDbRasterImageDef");
        // The reactors belong among the general groups of the object, ahead of its class, so they
        // are collected apart and inserted behind the first group. An image shown by three
        // entities lists four handles here: the dictionary and three reactors.
        Object known;
        known.add(102, "{ACAD_REACTORS");
        known.addHandle(330, dictionary);
        for (const Writing::Reactor &reactor : reactors)
            if (reactor.image == image.id) known.addHandle(330, reactor.handle);
        known.add(102, "}");
        o.groups.insert(o.groups.begin() + 1, known.groups.begin(), known.groups.end());
        o.add(90, 0);
        o.add(1, encoded(image.name));
        o.addFlat(10, {double(image.width), double(image.height)});
        o.addFlat(11, {1, 1});
        o.add({{280, 1}, {281, 0}});
        w.add(Part::Objects, o);
    }
    // These are the objects behind the handles listed above. Each is owned by the entity that
    // shows the image, which refers to it by the same handle.
    for (const Writing::Reactor &reactor : reactors) {
        Object o = framed("IMAGEDEF_REACTOR", reactor.handle, reactor.entity, "AcDbRasterImageDefReactor");
        o.add(90, 2);
        o.addHandle(330, reactor.entity);
        w.add(Part::Objects, o);
    }
}

// The keys are the same handles in ascending order.
void writeOrder(const Order &order, Writing &w) {
    const Handle handle = w.fresh();
    // The dictionary has the handle that the block's record names as its extension, and it owns
    // the table of the order.
    write(Dictionary{order.dictionary, order.record, {{"ACAD_SORTENTS", handle}}}, w);
    Object o = framed("SORTENTSTABLE", handle, order.dictionary, "AcDbSortentsTable");
    o.addHandle(330, order.record);
    std::vector<Handle> keys = order.entities;
    std::sort(keys.begin(), keys.end());
    // Entities listed as 30, 10, 20 give the pairs 30 with 10, 10 with 20 and 20 with 30. Going
    // through the keys in ascending order brings back the order of the list.
    for (std::size_t i = 0; i < keys.size(); ++i) {
        o.addHandle(331, order.entities[i]);
        o.addHandle(5, keys[i]);
    }
    w.add(Part::Objects, o);
}

void writeLineStyle(Writing &w, Handle handle, Handle owner) { // of lines that run side by side
    Object o = framed("MLINESTYLE", handle, owner, "AcDbMlineStyle");
    o.add(2, "Standard");
    o.add(70, 0);
    o.add(3, "");
    // Code 71 counts the elements that the loop below writes, so the two must change together.
    o.add({{62, 256}, {51, 90}, {52, 90}, {71, 2}});
    for (const double offset : {0.5, -0.5}) {
        o.add(49, offset);
        o.add(62, 256);
        o.add(6, "ByLayer");
    }
    w.add(Part::Objects, o);
}

Object groupObject(const EntityGroup &group, Handle handle, Handle dictionary) {
    Object o = framed("GROUP", handle, dictionary, "AcDbGroup");
    o.add(300, encoded(group.description));
    o.add(70, int(group.name.startsWith(u'*')));
    o.add(71, int(group.selectable));
    // The id of an entity is its handle in the file, so nothing is looked up.
    for (const Id member : group.members)
        o.addHandle(340, member.value);
    return o;
}

} // namespace

void writeClasses(Writing &w) {
    struct Class {
        const char *type, *name, *application;
        int flags;
        bool entity;
    };
    static constexpr char standard[] = "ObjectDBX Classes", images[] = "ISM";
    // The list is written in full, whether the drawing uses a type or not. The last column tells
    // entities from objects and ends up in code 281.
    const Class classes[] = {{"ACDBDICTIONARYWDFLT", "AcDbDictionaryWithDefault", standard, 0, false},
                             {"ACDBPLACEHOLDER", "AcDbPlaceHolder", standard, 0, false},
                             {"LAYOUT", "AcDbLayout", standard, 0, false},
                             {"PLOTSETTINGS", "AcDbPlotSettings", standard, 0, false},
                             {"SORTENTSTABLE", "AcDbSortentsTable", standard, 0, false},
                             {"IMAGEDEF", "AcDbRasterImageDef", images, 0, false},
                             {"IMAGEDEF_REACTOR", "AcDbRasterImageDefReactor", images, 1, false},
                             {"IMAGE", "AcDbRasterImage", images, 127, true},
                             {"WIPEOUT", "AcDbWipeout", "WipeOut", 127, true}};
    for (const Class &c : classes) {
        Object o;
        o.type = "CLASS";
        o.add(1, c.type);
        o.add(2, c.name);
        o.add(3, c.application);
        o.add({{90, c.flags}, {280, 0}, {281, c.entity}});
        w.add(Part::Classes, o);
    }
}

static Object layoutObject(const Sheet &sheet, int tab, Handle owner, Writing &w) {
    const Layout none{.name = QStringLiteral("Layout1")};
    const Layout &layout = sheet.layout ? *sheet.layout : none;
    // The first tab is the model, so the sheets have to arrive with it in front.
    const bool model = tab == 0;
    Object o = framed("LAYOUT", sheet.object, owner, "AcDbPlotSettings");
    const Object values = valuesOf(layout, model);
    // The first group of the values is left out because framed() has already written the class.
    o.groups.insert(o.groups.end(), values.groups.begin() + 1, values.groups.end());
    o.add(71, tab);
    o.addHandle(330, sheet.record);
    // A sheet without a layout still needs an object, so it gets the values of an empty one and
    // notes that say it was missing. The notes of the document itself travel with the model.
    Properties notes = sheet.layout ? notesOf(layout) : notesOfMissing();
    if (model)
        for (const Property &note : notesOf(w.document).items)
            notes.add(note);
    w.addData(o, notes);
    addOthersCodes(layout.properties, o);
    return o;
}

void writeObjects(Writing &w, const std::vector<Sheet> &sheets, const std::vector<Writing::Reactor> &reactors,
                  const std::vector<Order> &orders) {
    Dictionary root{w.fresh(), 0};
    // Enters the new dictionary in the root and returns it to be filled. The root keeps only the
    // handle, so entries can be added until the dictionaries are written, but a call after that
    // would be lost.
    const auto inner = [&](const char *name) {
        Dictionary dictionary{w.fresh(), root.handle};
        root.entries.emplace_back(name, dictionary.handle);
        return dictionary;
    };
    Dictionary groups = inner("ACAD_GROUP");
    Dictionary images = inner("ACAD_IMAGE_DICT"), layouts = inner("ACAD_LAYOUT"), lines = inner("ACAD_MLINESTYLE");
    Dictionary plots = inner("ACAD_PLOTSETTINGS");
    // This one is not in the list of dictionaries written below, because it needs a type of its
    // own with a default entry.
    const Dictionary styles = inner("ACAD_PLOTSTYLENAME");
    for (const Image &image : w.document.images())
        images.entries.emplace_back(w.of(image.id).name, w.of(image.id).handle);
    std::vector<Object> named;
    for (const EntityGroup &group : groupsOf(w.document)) {
        named.push_back(groupObject(group, w.fresh(), groups.handle));
        // The handle was taken inside the call above, so it is read back from the finished object.
        groups.entries.emplace_back(encoded(group.name), Groups(named.back()).handle(5));
    }
    for (const Unused &setup : unusedOf(w.document, "PLOTSETTINGS")) {
        named.push_back(framed("PLOTSETTINGS", w.fresh(), plots.handle, "AcDbPlotSettings"));
        addOthersCodes(setup.codes, named.back());
        plots.entries.emplace_back(encoded(setup.name), Groups(named.back()).handle(5));
    }
    std::vector<Object> sheetObjects;
    for (const Sheet &sheet : sheets) {
        // The tab is the number of layouts built so far: 0, 1, 2 and so on.
        sheetObjects.push_back(layoutObject(sheet, int(sheetObjects.size()), layouts.handle, w));
        // The key is read from the object so that both names agree. It has to come from the
        // layout's own part, since the plot settings before it can use code 1 as well.
        layouts.entries.emplace_back(sheetObjects.back().part("AcDbLayout").text(1), sheet.object);
    }
    lines.entries.emplace_back("Standard", w.fresh());

    // The root goes first, because readers take the first dictionary among the objects for it. The
    // entries have to be complete by now, as the list holds copies.
    for (const Dictionary &dictionary : {root, groups, images, layouts, lines, plots})
        write(dictionary, w);
    Object plotStyles = framed("ACDBDICTIONARYWDFLT", styles.handle, root.handle, "AcDbDictionary");
    plotStyles.add(281, 1);
    plotStyles.add(3, "Normal");
    // The only entry is the default too. Layers point to the same handle, so the placeholder below
    // must be written under it.
    plotStyles.addHandle(350, w.records.plotStyle);
    plotStyles.add(100, "AcDbDictionaryWithDefault");
    plotStyles.addHandle(340, w.records.plotStyle);
    w.add(Part::Objects, plotStyles);
    Object placeholder;
    placeholder.type = "ACDBPLACEHOLDER";
    placeholder.addHandle(5, w.records.plotStyle);
    placeholder.addHandle(330, styles.handle);
    w.add(Part::Objects, placeholder);

    writeLineStyle(w, lines.entries[0].second, lines.handle);
    for (const std::vector<Object> &objects : {sheetObjects, named})
        for (const Object &object : objects)
            w.add(Part::Objects, object);
    writeImages(w, images.handle, reactors);
    for (const Order &order : orders)
        writeOrder(order, w);
}

static void addDimensionVariables(Object &header, const Writing &w) {
    const DimensionStyle &current = w.document.dimensionStyles()[w.document.current().dimensionStyle];
    const Object variables = variablesOf(current);
    header.groups.insert(header.groups.end(), variables.groups.begin(), variables.groups.end());
    // The text style and the arrow are written by name, and names as they stand in the file are
    // known only to Writing.
    header.add(9, "$DIMTXSTY");
    header.add(7, w.of(current.textStyle));
    // Without such a block in the document the variable is left out.
    if (const BlockId arrow = w.document.blocks().id(arrowTo(current.arrowBlock))) {
        const QByteArray name =
            w.of(arrow).name; // the names of arrows that every program has are written without their underline
        header.add(9, "$DIMBLK");
        header.add(1, name.startsWith('_') ? name.sliced(1) : name);
    }
}

void writeHeader(Writing &w, const Box &extents) {
    const Document &d = w.document;
    const Settings &settings = d.settings();
    const Current &current = d.current();
    Object o;
    // The type of the value chooses the way it is written at compile time. A handle passed as
    // another integer type would come out as a plain number.
    const auto add = [&](const char *name, int code, auto value) {
        o.add(9, name);
        if constexpr (std::is_same_v<decltype(value), Handle>)
            o.addHandle(code, value);
        else
            o.add(code, value);
    };
    add("$ACADVER", 1, "AC1015");
    add("$DWGCODEPAGE", 3, "ANSI_1252");
    add("$INSBASE", 10, Point());
    // A minimum above the maximum says that the drawing is empty.
    add("$EXTMIN", 10, extents.empty() ? Point{1e20, 1e20, 1e20} : extents.min);
    add("$EXTMAX", 10, extents.empty() ? Point{-1e20, -1e20, -1e20} : extents.max);
    add("$ORTHOMODE", 70, int(settings.ortho));
    add("$LTSCALE", 40, settings.linetypeScale);
    add("$TEXTSIZE", 40, current.textHeight > 0 ? current.textHeight : 1);
    add("$TEXTSTYLE", 7, w.of(current.textStyle));
    add("$CLAYER", 8, w.of(current.layer));
    add("$CELTYPE", 6, w.records.linetype(current.linetype));
    add("$CECOLOR", 62, colorTo(current.color));
    add("$CELWEIGHT", 370, weightTo(current.weight));
    add("$DIMSTYLE", 2, w.of(current.dimensionStyle));
    addDimensionVariables(o, w);
    add("$PDMODE", 70, settings.pointMode);
    add("$PDSIZE", 40, std::max(0., settings.pointSize)); // below 0 it is a share of the view there
    add("$MEASUREMENT", 70, 1);
    add("$INSUNITS", 70, settings.realUnits > 0 ? statedUnit(settings.realUnits) : 0); // as somebody said
    // 1 if the model, the first layout, is the active one.
    add("$TILEMODE", 70, int(d.activeLayout() == d.layouts().at(0).id));
    add("$CMLSTYLE", 2, "Standard");
    // Programs give out new handles from here on, so a handle taken after this point could be
    // given twice.
    add("$HANDSEED", 5, w.next);
    addOthersVariables(d.properties(), d.dimensionStyles()[current.dimensionStyle], o);
    w.add(Part::Header, o);
}

} // namespace engine::files::dxf
