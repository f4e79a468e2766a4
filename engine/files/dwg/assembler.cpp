#include "files/dwg/assembler.h"

#include "files/dwg/entity_kinds.h"
#include "files/dwg/extended_codes.h"
#include "files/dwg/table_codes.h"

namespace engine::files::dwg {
namespace {

Handle handleOf(const dxf::Object &object) {
    return dxf::Groups(object).handle(object.type == "DIMSTYLE" ? 105 : 5);
}

// Handles that programs attach to an object stand between two groups 102.
std::vector<Handle> between(const dxf::Object &object, QByteArrayView begin) {
    std::vector<Handle> handles;
    bool inside = false;
    for (const dxf::Group &group : object.groups) {
        if (group.code == 102)
            inside = group.text == begin;
        else if (inside)
            handles.push_back(group.handle());
    }
    return handles;
}

Handle ownerOf(const dxf::Object &object) {
    bool inside = false;
    for (const dxf::Group &group : object.groups) {
        if (group.code == 102) inside = group.text != "}";
        if (group.code == 330 && !inside) return group.handle();
    }
    return 0;
}

EntityHead headOf(const dxf::Object &object) {
    EntityHead head;
    const dxf::Groups g = object;
    const auto record = [&](int code) { return static_cast<Handle>(g.real(code)); };
    head.layer = record(8);
    head.colour = g.integer(62, 256);
    head.linetypeScale = g.real(48, 1);
    head.invisible = g.integer(60) & 1;
    head.weight = weightNumber(g.integer(370, -1));
    if (g.has(6)) {
        head.linetypeFlag = EntityHead::Given;
        head.linetype = record(6);
    }
    return head;
}

} // namespace

void Assembler::write(unsigned type, Handle handle, const std::vector<dxf::Group> &data, auto head, auto &object) {
    const auto number = classNumbers.find(type);
    writer.begin(number == classNumbers.end() ? type : number->second, handle);
    writer.extended(extendedOf(data));
    fields(writer, head);
    fieldsOf(writer, object, type);
    const QByteArray &bytes = writer.finished();
    written.push_back({handle, content.size(), bytes.size()});
    content.insert(content.end(), bytes.begin(), bytes.end());
}

template <class Object>
Object Assembler::convert(unsigned type, const dxf::Object &source, bool ownedByDictionary) {
    Object object;
    if constexpr (requires(FromGroups g) { codes(g, object); }) {
        FromGroups g(source);
        codes(g, object);
    }
    ObjectHead head{ownerOf(source), 0, between(source, "{ACAD_REACTORS")};
    if (ownedByDictionary && head.owner && head.reactors.empty()) head.reactors = {head.owner};
    write(type, handleOf(source), source.data, std::move(head), object);
    return object;
}

void Assembler::add(dxf::Part part, const dxf::Object &object) {
    using dxf::Part;
    switch (part) {
    case Part::Header:
        addHeader(object);
        break;
    case Part::Classes:
        addClass(object);
        break;
    case Part::Blocks:
    case Part::Entities:
        if (object.type == "BLOCK" || object.type == "ENDBLK")
            addBlock(object);
        else
            addEntity(object);
        break;
    case Part::Objects:
        addObject(object);
        break;
    default:
        if (object.type == "TABLE")
            tables[part].handle = handleOf(object);
        else
            addRecord(part, object);
    }
}

// ---- Classes, header, tables, named objects

void Assembler::addClass(const dxf::Object &object) {
    const dxf::Groups g = object;
    const auto text = [&](int code) { return FromGroups::decoded(g.text(code)); };
    const unsigned number = FirstClass + static_cast<unsigned>(classes.size());
    classes.push_back({static_cast<int>(number), g.integer(90),
                       g.integer(281) ? ClassObject::EntityKind : ClassObject::ObjectKind, text(3), text(2), text(1)});
    classNumbers[typeOfClass(text(1))] = number;
}

void Assembler::addHeader(const dxf::Object &object) {
    for (auto g = object.groups.begin(); g != object.groups.end(); ++g) {
        if (g->code != 9 || g + 1 == object.groups.end()) continue;
        const QByteArray &name = g->text;
        const dxf::Groups values(&g[1], &object.groups.back() + 1);
        const double x = g[1].number;
        const auto record = static_cast<Handle>(x);
        if (name == "$EXTMIN") header.min = values.point(10);
        if (name == "$EXTMAX") header.max = values.point(10);
        if (name == "$ORTHOMODE") header.ortho = x != 0;
        if (name == "$LTSCALE") header.linetypeScale = x;
        if (name == "$TEXTSIZE") header.textHeight = x;
        if (name == "$TEXTSTYLE") header.textStyle = record;
        if (name == "$CLAYER") header.layer = record;
        if (name == "$CELTYPE") header.linetype = record;
        if (name == "$DIMSTYLE") header.dimensionStyle = record;
        if (name == "$CECOLOR") header.colour.index = int(x);
        if (name == "$CELWEIGHT") header.flags = (header.flags & ~31) | weightNumber(int(x));
        if (name == "$PDMODE") header.pointMode = int(x);
        if (name == "$PDSIZE") header.pointSize = x;
        if (name == "$INSUNITS") header.units = int(x);
        if (name == "$TILEMODE") header.modelShown = x != 0;
        if (name == "$HANDSEED") header.seed = g[1].handle();
    }
    header.dimensions = dimensionStyles[header.dimensionStyle].variables;
}

void Assembler::addRecord(dxf::Part part, const dxf::Object &object) {
    using dxf::Part;
    const Handle handle = handleOf(object);
    if (part == Part::BlockRecords) return addBlockRecord(object, handle);
    if (part == Part::Windows) convert<WindowObject>(WindowRecord, object);
    if (part == Part::Views) convert<ViewObject>(ViewRecord, object);
    if (part == Part::Axes) convert<CoordinateObject>(CoordinateRecord, object);
    if (part == Part::Layers) convert<LayerObject>(LayerRecord, object);
    if (part == Part::TextStyles) convert<TextStyleObject>(TextStyleRecord, object);
    if (part == Part::Applications) convert<ApplicationObject>(ApplicationRecord, object);
    if (part == Part::DimensionStyles)
        dimensionStyles[handle] = convert<DimensionStyleObject>(DimensionStyleRecord, object);
    TableObject &table = tables[part].object;
    if (part == Part::Linetypes) {
        const QString name = convert<LinetypeObject>(LinetypeRecord, object).name.toUpper();
        if (name == u"CONTINUOUS") header.continuous = handle;
        if (name == u"BYBLOCK") header.byBlock = table.first = handle;
        if (name == u"BYLAYER") header.byLayer = table.second = handle;
        if (name == u"BYBLOCK" || name == u"BYLAYER") return;
    }
    table.entries.push_back(handle);
}

void Assembler::addBlockRecord(const dxf::Object &object, Handle handle) {
    Block &own = blocks[handle];
    const std::vector<Handle> extension = between(object, "{ACAD_XDICTIONARY");
    own.object.layout = dxf::Groups(object).handle(340);
    write(BlockRecord, handle, object.data, ObjectHead{ownerOf(object), extension.empty() ? 0 : extension[0], {}},
          own.object);
    TableObject &table = tables[dxf::Part::BlockRecords].object;
    if (own.space == EntityHead::Model)
        header.modelSpace = table.first = handle;
    else if (own.space == EntityHead::Paper)
        header.paperSpace = table.second = handle;
    else
        table.entries.push_back(handle);
}

void Assembler::addObject(const dxf::Object &object) {
    const QByteArray &type = object.type;
    const Handle handle = handleOf(object);
    if (type == "DICTIONARY") {
        const DictionaryObject root = convert<DictionaryObject>(DictionaryType, object, true);
        if (ownerOf(object) != 0) return;
        header.dictionary = handle;
        const std::pair<const char16_t *, Handle *> known[] = {{u"ACAD_GROUP", &header.groups},
                                                               {u"ACAD_LAYOUT", &header.layouts},
                                                               {u"ACAD_MLINESTYLE", &header.multilineStyles},
                                                               {u"ACAD_PLOTSETTINGS", &header.plotSettings},
                                                               {u"ACAD_PLOTSTYLENAME", &header.plotStyles}};
        for (const DictionaryObject::Item &item : root.items)
            for (const auto &[name, to] : known)
                if (item.name == QStringView(name)) *to = item.object;
    }
    if (type == "ACDBDICTIONARYWDFLT") convert<DictionaryObject>(DictionaryWithDefaultType, object, true);
    if (type == "ACDBPLACEHOLDER") convert<PlaceholderObject>(PlaceholderType, object, true);
    if (type == "LAYOUT") convert<LayoutObject>(LayoutType, object, true);
    if (type == "PLOTSETTINGS") convert<PlotSettings>(PlotSettingsType, object, true);
    if (type == "GROUP") convert<GroupObject>(GroupType, object, true);
    if (type == "IMAGEDEF") convert<ImageDefinition>(ImageDefinitionType, object);
    if (type == "IMAGEDEF_REACTOR") convert<ImageReactor>(ImageReactorType, object);
    if (type == "SORTENTSTABLE") convert<SortOrder>(SortOrderType, object);
    if (type == "MLINESTYLE") {
        convert<MultilineStyle>(MultilineStyleType, object, true);
        header.multilineStyle = handle;
    }
}

// ---- Blocks and entities

void Assembler::addBlock(const dxf::Object &object) {
    const dxf::Groups g = object;
    const Handle record = ownerOf(object), handle = handleOf(object);
    EntityHead head = headOf(object);
    BlockStartObject start{FromGroups::decoded(g.text(2))};
    if (object.type == "BLOCK") {
        block = &blocks[record];
        if (start.name == u"*Model_Space") block->space = EntityHead::Model;
        if (start.name == u"*Paper_Space") block->space = EntityHead::Paper;
        BlockObject &o = block->object;
        o.start = handle;
        o.base = g.point(10);
        o.file = FromGroups::decoded(g.text(1)); // not marked as external: such a block would hold nothing
        o.anonymous = start.name.startsWith(u'*') && !start.name.contains(u"_Space");
        // The record of an unnamed block lacks its number.
        o.name = start.name;
        if (start.name.startsWith(u'*'))
            while (o.name.back().isDigit())
                o.name.chop(1);
    } else {
        writeWaiting(0);
        block->object.end = handle;
    }
    head.space = block->space;
    head.owner = record;
    if (object.type == "BLOCK") {
        write(BlockStart, handle, object.data, head, start);
    } else {
        PlaceholderObject end;
        write(BlockEnd, handle, object.data, head, end);
        block = nullptr;
    }
}

void Assembler::addEntity(const dxf::Object &object) {
    if (waiting && (object.type == "ATTRIB" || object.type == "VERTEX" || object.type == "SEQEND")) {
        waiting->parts.push_back(object);
        return;
    }
    const unsigned type = typeOf(object);
    if (type == 0 || (type >= RegionType && type <= BodyType)) { // bodies are kept in a form of their own here
        ++leftOut[object.type];
        return;
    }
    const Handle handle = handleOf(object);
    writeWaiting(handle);
    BlockObject &o = block->object;
    waiting = Entity{object, {}, o.last, 0, block->space};
    if (!o.first) o.first = handle;
    o.last = handle;
    o.hasAttributes = o.hasAttributes || type == AttributeDefinitionType;
}

void Assembler::writeWaiting(Handle next) {
    if (!waiting) return;
    waiting->next = next;
    if (waiting->object.type == "VIEWPORT" && waiting->space == EntityHead::Paper)
        sheetViewports.push_back(std::move(*waiting));
    else
        write(*waiting);
    waiting.reset();
}

void Assembler::writeEntity(const dxf::Object &object, const EntityHead &head, auto complete) {
    const unsigned type = typeOf(object);
    const bool hasValues = withObject(type, [&](auto o) {
        if constexpr (!std::is_same_v<decltype(o), MultilineObject>) { // which our own writer never gives
            FromGroups g(object);
            codesOf(g, o, type);
            complete(o);
            write(type, handleOf(object), object.data, head, o);
        }
    });
    PlaceholderObject end;
    if (!hasValues) write(SequenceEnd, handleOf(object), object.data, head, end);
}

void Assembler::write(Entity &entity, Handle viewportRecord) {
    const dxf::Object &object = entity.object;
    const Handle handle = handleOf(object);
    EntityHead head = headOf(object);
    head.space = entity.space;
    head.owner = ownerOf(object);
    head.previous = entity.previous;
    head.next = entity.next;
    const std::vector<dxf::Object> &parts = entity.parts;
    const auto link = [&](auto &o) { // the last part is what ends them
        o.first = handleOf(parts.front());
        o.last = parts.size() > 1 ? handleOf(parts[parts.size() - 2]) : 0;
        o.end = handleOf(parts.back());
    };
    writeEntity(object, head, [&](auto &o) {
        if constexpr (requires { o.last; })
            if (!parts.empty()) link(o);
        if constexpr (requires { o.frozen; }) o.record = viewportRecord;
    });
    for (std::size_t i = 0; i < parts.size(); ++i) {
        EntityHead own = headOf(parts[i]);
        own.space = EntityHead::Owned;
        own.owner = handle;
        const bool ends = i + 1 == parts.size();
        if (i > 0 && !ends) own.previous = handleOf(parts[i - 1]);
        if (i + 2 < parts.size()) own.next = handleOf(parts[i + 1]);
        writeEntity(parts[i], own, [](auto &) {});
    }
}

// ---- At the end

void Assembler::finish() {
    writeSheets();
    writeTables();
    std::sort(written.begin(), written.end(),
              [](const WrittenObject &a, const WrittenObject &b) { return a.handle < b.handle; });
}

void Assembler::writeSheets() {
    TableObject table;
    header.viewportTable = header.seed++;
    for (Entity &viewport : sheetViewports) {
        ViewportRecordObject record;
        record.viewport = handleOf(viewport.object);
        record.previous = table.entries.empty() ? 0 : table.entries.back();
        table.entries.push_back(header.seed++);
        write(ViewportRecord, table.entries.back(), {}, ObjectHead{header.viewportTable, 0, {}}, record);
        write(viewport, table.entries.back());
    }
    write(ViewportTable, header.viewportTable, {}, ObjectHead(), table);
}

void Assembler::writeTables() {
    const struct {
        dxf::Part part;
        unsigned type;
        Handle &inHeader;
    } all[] = {{dxf::Part::BlockRecords, BlockTable, header.blocks},
               {dxf::Part::Layers, LayerTable, header.layers},
               {dxf::Part::TextStyles, TextStyleTable, header.textStyles},
               {dxf::Part::Linetypes, LinetypeTable, header.linetypes},
               {dxf::Part::Views, ViewTable, header.views},
               {dxf::Part::Axes, CoordinateTable, header.coordinateSystems},
               {dxf::Part::Windows, WindowTable, header.windows},
               {dxf::Part::Applications, ApplicationTable, header.applications},
               {dxf::Part::DimensionStyles, DimensionStyleTable, header.dimensionStyles}};
    for (const auto &[part, type, inHeader] : all) {
        Table &table = tables[part];
        inHeader = table.handle;
        if (type == DimensionStyleTable) table.object.more = table.object.entries;
        write(type, table.handle, {}, ObjectHead(), table.object);
    }
}

} // namespace engine::files::dwg
