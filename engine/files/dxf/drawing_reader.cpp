#include "files/dxf/drawing_reader.h"

#include "files/dxf/as_it_came.h"
#include "files/dxf/foreign.h"
#include "files/dxf/picture.h"
#include "files/dxf/write_records.h"
#include "files/exchange/codes.h"
#include "files/exchange/notes.h"
#include "files/exchange/portable.h"
#include "files/exchange/true_color.h"
#include "geometry/curves.h"

#include <ranges>

namespace engine::files::dxf {
namespace {

std::string key(const QByteArray &blockName) {
    const std::string name = blockName.toUpper().toStdString();
    return name == "$MODEL_SPACE" || name == "$PAPER_SPACE" ? '*' + name.substr(1) : name; // as R12 has them
}

// What a space is kept under; the paper that was seen last has no number.
bool isModel(const std::string &name) {
    return name == "*MODEL_SPACE";
}
bool isPaper(const std::string &name) {
    return name.starts_with("*PAPER_SPACE");
}
// Those that show what a dimension looks like, and the arrow that is none.
bool isDrawnByUs(const std::string &name) {
    return name.starts_with("*D") || name == "_NONE";
}

bool isHidden(const Groups &g) {
    return g.integer(60) & 1;
}
// 2 in the highest byte, and 255 when nothing shines through.
bool shinesThrough(const Object &object) {
    const int transparency = Groups(object).integer(440);
    return (object.type == "HATCH" || object.type == "SOLID") && transparency >> 24 == 2 && (transparency & 255) < 255;
}

// What every entity has.
Entity headOf(const Object &object, Reading &r) {
    const Groups g = object;
    Entity entity;
    entity.id = Id{g.handle(5)};
    entity.layer = r.layer(g.has(8) ? g.text(8) : QByteArray("0"));
    entity.linetype = r.linetype(g.text(6));
    entity.linetypeScale = float(g.real(48, 1));
    entity.weight = weightFrom(g.integer(370, -1));
    if (!object.data.empty()) {
        std::vector<Property> kept;
        for (const ApplicationData &part : r.data(object))
            // a dimension's own values and an old viewport's view, which are read with them
            if (part.application != u"ACAD" || (object.type != "DIMENSION" && object.type != "VIEWPORT"))
                takeData(part, kept);
        entity.extras.items = std::move(kept);
    }
    if (const double thickness = g.real(39)) entity.setThickness(thickness);
    entity.color = colorOf(g, 256, entity.extras);
    if (const Handle note = object.type == "LEADER" ? g.handle(340) : 0)
        entity.extras.set({noteOf, Property::Handle, Id{note}});
    if (const int seenThrough = g.integer(440))
        entity.extras.set({transparency, Property::Int32, std::int32_t(seenThrough)});
    if (object.type == "SOLID" || object.type == "TRACE")
        entity.extras.set({cornersKind, Property::Text, r.text(object.type)});
    return entity;
}

// A text of several lines that is all of one colour has it as its own, and can be given another.
void takeColor(Entity &entity) {
    auto *text = entity.as<MultilineText>();
    if (!text || text->looks->size() != 1 || text->looks->front().from > 0) return;
    LetterLook look = text->looks->front();
    if (look.color) entity.color = std::exchange(look.color, Color(0));
    text->looks.clear();
    if (look != LetterLook()) text->looks = std::vector{look};
}

void liftFromPlane(Shape &shape, Point normal) {
    if (inOurPlane(normal)) return;
    const double elevation = curves::isCurve(shape) ? curves::start(shape).z : 0;
    const Foreign *foreign = std::get_if<Foreign>(&shape);
    const QByteArray data = foreign ? foreign->data : QByteArray(); // stays in that plane
    shape = curves::transformed(shape, fromPlane(normal, elevation));
    if (Foreign *lifted = std::get_if<Foreign>(&shape)) lifted->data = data;
}

} // namespace

// ---- Header, records, layouts

void DrawingReader::header(const Groups &all) {
    Settings settings = document.settings();
    for (const Group *g = all.begin(); g != all.end(); ++g) {
        if (g->code != 9 || g + 1 == all.end()) continue;
        const QByteArray &name = g->text;
        const Group &value = g[1];
        if (name == "$LTSCALE") settings.linetypeScale = value.number > 0 ? value.number : 1;
        if (name == "$PDMODE") settings.pointMode = int(std::clamp(value.number, 0., 127.));
        if (name == "$PDSIZE") settings.pointSize = std::max(0., value.number); // below 0: a share of the view
        if (name == "$INSUNITS") settings.realUnits = unitStated(int(std::clamp(value.number, 0., 100.)));
        if (name == "$ORTHOMODE") settings.ortho = value.number != 0;
        if (name == "$CECOLOR") current.color = colorFrom(int(std::clamp(value.number, 0., 256.)));
        if (name == "$CELWEIGHT") current.weight = weightFrom(int(std::clamp(value.number, -3., 211.)));
        if (name == "$TEXTSIZE" && value.number > 0) current.textHeight = value.number;
        if (name == "$TILEMODE") onPaper = value.number == 0;
        if (name == "$HANDSEED") freeId = toHandle(value.text);
        if (name == "$CLAYER" || name == "$CELTYPE" || name == "$TEXTSTYLE" || name == "$DIMSTYLE")
            variables[name.toStdString()] = value.text;
    }
    document.setSettings(settings);
    ofHeader.groups.assign(all.begin(), all.end());
}

void DrawingReader::record(const Object &record) {
    const Groups g = record;
    if (const Handle handle = g.handle(record.type == "DIMSTYLE" ? 105 : 5)) r.names[handle] = g.text(2);
    records.push_back(record); // they name each other, whatever their order
    if (record.type == "STYLE" || record.type == "DIMSTYLE") originals.push_back(record);
    if (record.type == "VIEW" || record.type == "UCS") unused.push_back(record);
}

void DrawingReader::makeRecords() {
    if (std::exchange(recordsMade, true)) return;
    const auto each = [&](const char *type, void (*read)(const Object &, Reading &)) {
        for (const Object &record : records)
            if (record.type == type && !Groups(record).text(2).isEmpty()) read(record, r);
    };
    each("STYLE", readTextStyle);
    each("LTYPE", readLinetype);
    each("LAYER", readLayer);
    document.change(document.dimensionStyles().at(0).id, // of which another program's file says nothing
                    [](DimensionStyle &ours) { ours.arrowBlock = ours.name; });
    each("DIMSTYLE", readDimensionStyle);
    each("BLOCK_RECORD", [](const Object &record, Reading &reading) {
        const QByteArray name = Groups(record).text(2);
        if (const std::string upper = key(name); !isModel(upper) && !isPaper(upper) && !isDrawnByUs(upper))
            reading.loading().document().change(reading.block(name), [&](Block &b) {
                std::vector<Property> kept;
                for (const ApplicationData &part : reading.data(record)) // what handles named will not be there
                    if (part.application != u"ACAD" && std::ranges::count(part.items, 1005, &DataItem::code) == 0)
                        takeData(part, kept);
                b.properties.items = std::move(kept);
            });
    });
    for (const Object &record : records) {
        const Groups g = record;
        if (record.type != "VPORT" || g.text(2).compare("*Active", Qt::CaseInsensitive) != 0) continue;
        readSheet(g, g.real(40), document.model());
        document.changeSettings([&](Settings &s) {
            s.gridSnap = g.integer(75) != 0;
            s.gridShown = g.integer(76) != 0;
            s.gridX = g.point(15).x > 0 ? g.point(15).x : s.gridX;
            s.gridY = g.point(15).y > 0 ? g.point(15).y : s.gridY;
        });
    }
    records = {};
}

void DrawingReader::readSheet(const Groups &g, double height, SpaceId space) {
    const double twist = g.angle(51);
    if (height > 0)
        document.setView(space, {g.point(17) + Transform::rotate({}, -twist)(g.point(12)), height, normalAngle(twist)});
}

void DrawingReader::object(const Object &object) {
    makeRecords();
    if (object.type == "IMAGEDEF") readImage(object, r);
    if (object.type.endsWith("OBJECTCONTEXTDATA_CLASS")) // an object's look at another scale
        loading.note(Loading::Problem::Loosened, QStringLiteral("ANNOTATIVE"));
    if (object.type == "GROUP") groups.emplace_back(Groups(object).handle(5), readGroup(object, r));
    if (object.type == "DICTIONARY") // where groups have their names
        for (const Group *p = object.groups.data(), *end = p + object.groups.size(); p != end; ++p)
            if (p->code == 3 && p + 1 != end) entries[toHandle(p[1].text)] = p->text;
    if (object.type == "PLOTSETTINGS") unused.push_back(object);
    if (object.type == "LAYOUT") {
        layouts.push_back(object);
        originals.push_back(object);
    }
    if (object.type == "SORTENTSTABLE") {
        const Groups g = object.part("AcDbSortentsTable");
        const QByteArray name = r.name(g.handle(330));
        if (name.isEmpty()) return;
        auto &order = orders[key(name)];
        for (const Group *p = g.begin(); p != g.end(); ++p)
            if (p->code == 331 && p + 1 != g.end() && p[1].code == 5) order[toHandle(p->text)] = toHandle(p[1].text);
    }
}

void DrawingReader::makeLayouts() {
    if (std::exchange(layoutsMade, true)) return;
    makeRecords();
    const auto tab = [&](const Object &object) {
        return isModel(blockOf(object)) ? -1 : object.part("AcDbLayout").integer(71);
    };
    std::stable_sort(layouts.begin(), layouts.end(), [&](const Object &a, const Object &b) { return tab(a) < tab(b); });
    if (layouts.empty() || tab(layouts.front()) >= 0) loading.add(Layout{.name = QStringLiteral("Model")});
    for (const Object &object : layouts) {
        const std::string name = blockOf(object);
        if (isModel(name)) notes = r.properties(object);
        Layout layout = readLayout(object, r);
        if (!name.empty() && !onlyForOthers(layout.properties))
            places[name].space = document.layouts()[loading.add(std::move(layout))].space;
    }
    layouts = {};
    for (const auto &[name, order] : orders)
        places[name].order = &order;
}

std::string DrawingReader::blockOf(const Object &layout) const {
    return key(r.name(layout.part("AcDbLayout").handle(330)));
}

// ---- Entities

DrawingReader::Place &DrawingReader::placeOf(const QByteArray &blockRecord) {
    const std::string name = key(blockRecord);
    Place &place = places[name];
    if (place.space) return place;
    if (isModel(name)) {
        place.space = document.model();
    } else if (isPaper(name)) { // a file without layouts
        Layout paper{.name = QStringLiteral("Layout%1").arg(document.layouts().count()), .background = 0xFFFFFF};
        place.space = document.layouts()[loading.add(std::move(paper))].space;
    } else {
        place.space = document.blocks()[r.block(blockRecord)].space;
    }
    return place;
}

void DrawingReader::beginBlock(const Object &object) {
    const Groups g = object;
    const QByteArray name = g.text(2);
    const std::string upper = key(name);
    passing = name.isEmpty() || (isDrawnByUs(upper) && passedOver.insert(upper).second);
    if (passing) return;
    if (isPaper(upper)) { // up to R12 there are no layouts: one is made when something stands on the paper
        block = &places[upper];
        paperName = name;
        return;
    }
    block = &placeOf(name);
    if (isModel(upper)) return;
    document.change(r.block(name), [&](Block &b) {
        b.base = g.point(10);
        b.file = r.text(g.text(1));
        const Properties own = r.properties(object);
        for (const Property &p : own.items)
            b.properties.add(p);
        keepAsItCame(object, Object{"BLOCK", {}, {}}, r, b.properties);
        if (const QString original = takeName(b.properties); !original.isEmpty()) b.name = original;
    });
}

std::vector<QByteArray> DrawingReader::wantedBlocks() const {
    std::vector<QByteArray> wanted;
    for (const std::string &name : passedOver)
        if (document.blocks().find(QString::fromLatin1(name))) wanted.push_back(QByteArray::fromStdString(name));
    return wanted;
}

void DrawingReader::entity(const Object &object) {
    makeLayouts();
    if (object.type == "BLOCK") {
        close();
        return beginBlock(object);
    }
    if (object.type == "ENDBLK") {
        close();
        block = nullptr;
        passing = false;
        return;
    }
    if (passing) return;
    if (object.type == "VERTEX") {
        if (open && open->vertices) open->vertices->add(object, r);
        return;
    }
    if (object.type == "ATTRIB") {
        if (Insert *insert = open ? open->entity.as<Insert>() : nullptr) {
            Attribute attribute = readAttribute(object, r);
            Shape text = attribute.text;
            liftFromPlane(text, Groups(object).point(210, {0, 0, 1}));
            attribute.text = std::get<Text>(std::move(text));
            insert->attributes.push_back(std::move(attribute));
        }
        return;
    }
    close();
    if (object.type == "SEQEND") return;
    const Groups g = object;
    const bool paper = g.integer(67) != 0;
    if (!block && !outside[paper]) outside[paper] = &placeOf(paper ? "*PAPER_SPACE" : "*MODEL_SPACE");
    Place &place = block ? *block : *outside[paper];
    if (!place.space) placeOf(paperName);
    take(object, place);
}

void DrawingReader::take(const Object &object, Place &place) {
    const Groups g = object;
    const EntityReader *reader = entityReader(object.type);
    if (!reader) { // only another program knows it: as the picture that it left
        const std::vector<Object> picture = pictureOf(object, r.codePage);
        for (const Object &part : picture)
            take(part, place);
        loading.note(picture.empty() ? Loading::Problem::Skipped : Loading::Problem::Redrawn, r.text(object.type));
        return;
    }
    if (object.type == "VIEWPORT" && g.integer(69) == 1) return readSheet(g, g.real(45), place.space);

    if (saysMore(object)) originals.push_back(object);
    Entity entity = headOf(object, r);
    if (!entity.id && freeId) entity.id = Id{freeId++};
    Open next{std::move(entity), &place, reader->planar ? g.point(210, {0, 0, 1}) : Point{0, 0, 1}, isHidden(g), {}};
    if (shinesThrough(object)) seenThrough.push_back(next.entity.id);
    if (object.type == "POLYLINE") {
        next.vertices.emplace(object, r);
        open = std::move(next);
        return;
    }
    shapes.clear();
    if (reader->redrawn) loading.note(Loading::Problem::Redrawn, r.text(object.type));
    reader->read(object, r, shapes);
    if (Dimension *dimension = shapes.size() == 1 ? std::get_if<Dimension>(&shapes[0]) : nullptr)
        for (const Layout &sheet : document.layouts())
            if (sheet.space == place.space && sheet.space != document.model()) readSheetMeasure(object, *dimension, r);
    for (std::size_t i = 0; i < shapes.size(); ++i) {
        Open one = next;
        if (i > 0) one.entity.id = Id{freeId ? freeId++ : 0};
        one.entity.shape = std::move(shapes[i]);
        liftFromPlane(one.entity.shape, next.normal);
        takeColor(one.entity);
        if (i == 0 && one.entity.as<Insert>() && g.integer(66))
            open = std::move(one); // its attributes follow
        else
            deliver(std::move(one));
    }
}

void DrawingReader::close() {
    if (!open) return;
    Open done = *std::exchange(open, {});
    if (done.vertices) {
        std::optional<Shape> shape = done.vertices->finish();
        if (!shape) return;
        done.entity.shape = std::move(*shape);
        liftFromPlane(done.entity.shape, done.normal);
    }
    deliver(std::move(done));
}

void DrawingReader::deliver(Open done) {
    Entity &entity = done.entity;
    if (!restore(entity, done.hidden)) return;
    if (!done.place->order) return loading.add(std::move(entity), done.place->space);
    deliver(EntityPtr(std::move(entity)), false, *done.place);
}

void DrawingReader::deliver(EntityPtr entity, bool made, Place &place) {
    const auto found = place.order->find(entity->id.value);
    const Handle key = found == place.order->end() ? entity->id.value : found->second;
    place.sorted.push_back({key, std::move(entity), made});
}

// ---- Beside others

bool DrawingReader::inModel() {
    makeLayouts();
    if (!outside[0]) outside[0] = &placeOf("*MODEL_SPACE");
    return !passing && (!block || block == outside[0]);
}

EntityPtr DrawingReader::made(const Object &object, Reading &own) const {
    const Groups g = object;
    const EntityReader *reader = entityReader(object.type);
    const bool hasParts = object.type == "POLYLINE" || (object.type == "INSERT" && g.integer(66));
    if (!reader || reader->redrawn || hasParts || saysMore(object) || shinesThrough(object) || !g.handle(5) ||
        g.integer(67))
        return {};
    try {
        Entity entity = headOf(object, own);
        Shapes shapes_;
        reader->read(object, own, shapes_);
        if (shapes_.size() != 1) return {};
        entity.shape = std::move(shapes_[0]);
        if (reader->planar) liftFromPlane(entity.shape, g.point(210, {0, 0, 1}));
        takeColor(entity);
        if (restore(entity, isHidden(g))) return document.prepared(std::move(entity), document.model());
    } catch (const Reading::Waits &) {
    } catch (const Refused &) {
    }
    return {};
}

void DrawingReader::take(EntityPtr made) {
    close();
    Place &model = *outside[0];
    if (model.order)
        deliver(std::move(made), true, model);
    else
        document.adopt(std::move(made), model.space);
}

// What would go back to others otherwise than it came.
void DrawingReader::keepOriginals() {
    Properties own = document.properties();
    for (const Object &object : unused)
        keepUnused(object, r, own);
    document.setProperties(std::move(own));
    if (r.version < 1015) return; // other codes
    const QString &usual = document.dimensionStyles().at(0).name;
    if (std::ranges::none_of(originals, [&](const Object &original) {
            return original.type == "DIMSTYLE" &&
                   r.text(Groups(original).text(2)).compare(usual, Qt::CaseInsensitive) == 0;
        }))
        noteWithoutOurStyle(document);
    Writing w(document);
    std::map<std::pair<QByteArray, QByteArray>, Object> written;
    writeRecords(w, {}, [&](Part, const Object &o) { written[{o.type, Groups(o).text(2)}] = o; });
    for (const Object &original : originals) {
        const Groups g = original;
        const auto keepIn = [&](auto id, const Object &ours) {
            if (id) document.change(id, [&](auto &record) { keepAsItCame(original, ours, r, record.properties); });
        };
        if (saysMore(original)) {
            const Id id{g.handle(5)};
            const EntityPtr entity = document.find(id);
            if (!entity) continue;
            Object ours;
            std::vector<Object> parts;
            writeShape(*entity, ours, parts, w);
            document.change(id, [&](Entity &shown) {
                shown.editProperties([&](Properties &properties) { keepAsItCame(original, ours, r, properties); });
            });
        } else if (original.type == "LAYOUT") {
            const QString name = r.text(original.part("AcDbLayout").text(1));
            const Layout *layout =
                isModel(blockOf(original)) ? &document.layouts().at(0) : document.layouts().find(name);
            if (layout)
                keepIn(layout->id, layoutObject({layout, {}, 0, 0}, document.layouts().position(layout->id), 0, w));
        } else if (const QString name = r.text(g.text(2)); original.type == "STYLE") {
            const TextStyleId id = document.textStyles().id(name);
            keepIn(id, written[{original.type, w.of(id).name}]);
        } else {
            const DimensionStyleId id = document.dimensionStyles().id(name);
            keepIn(id, written[{original.type, w.of(id).name}]);
        }
    }
    Writing now(document); // with what has been kept
    writeRecords(now, {}, [](Part, const Object &) {});
    writeHeader(now, {}, [&](Part, const Object &ours) {
        Properties properties = document.properties();
        keepHeader(ofHeader, ours, now.dimensionStyle, r, properties);
        document.setProperties(std::move(properties));
    });
}

void DrawingReader::finish() {
    makeLayouts();
    close();
    for (auto &[name, place] : places) {
        std::stable_sort(place.sorted.begin(), place.sorted.end(),
                         [](const auto &a, const auto &b) { return a.key < b.key; });
        for (auto &[key, entity, made] : place.sorted)
            made ? void(document.adopt(std::move(entity), place.space)) : loading.add(*entity, place.space);
        place.sorted.clear();
    }
    for (auto area = seenThrough.rbegin(); area != seenThrough.rend(); ++area)
        document.sendToBack(*area);
    // A tick in place of arrows is no block in the file, but a size.
    bool ticks = false;
    for (const DimensionStyle &style : document.dimensionStyles())
        ticks = ticks || style.arrowBlock == tickArrow;
    if (ticks && !document.blocks().find(tickArrow)) {
        Entity tick;
        tick.color = colorByBlock;
        tick.shape = Line{{-0.5, -0.5}, {0.5, 0.5}};
        loading.add(std::move(tick), document.blocks()[loading.add(Block{.name = tickArrow})].space);
    }
    const auto named = [&](const char *variable) { return variables[variable]; };
    Current now = document.current();
    now.color = current.color;
    now.weight = current.weight;
    now.textHeight = current.textHeight;
    if (!named("$CLAYER").isEmpty()) now.layer = r.layer(named("$CLAYER"));
    if (!named("$CELTYPE").isEmpty()) now.linetype = r.linetype(named("$CELTYPE"));
    if (!named("$TEXTSTYLE").isEmpty()) now.textStyle = r.textStyle(named("$TEXTSTYLE"));
    for (const Object &style : originals) // one that the file lacks would have no sizes
        if (style.type == "DIMSTYLE" && Groups(style).text(2).compare(named("$DIMSTYLE"), Qt::CaseInsensitive) == 0)
            now.dimensionStyle = r.dimensionStyle(named("$DIMSTYLE"));
    document.setCurrent(now);
    restore(document, notes);
    for (auto &[handle, group] : groups)
        group.name = r.text(entries[handle]);
    if (!groups.empty()) {
        const auto all = std::views::values(groups);
        setGroups(document, {all.begin(), all.end()});
    }
    keepOriginals();
    if (const auto paper = places.find("*PAPER_SPACE"); onPaper && paper != places.end())
        for (const Layout &layout : document.layouts())
            if (layout.space == paper->second.space) document.activate(layout.id);
}

} // namespace engine::files::dxf
