/*
 * Turns a file's objects into entities, one object at a time. read() decides whether an object
 * belongs to the entity in `open` or begins a new one; begin() makes the head and shapes, lifts
 * them out of their plane and passes them to add(), which puts them into the result. A polyline,
 * or an insert with attributes, waits in `open` until close() meets the next object that is not a
 * part of it. So objects must come in the file's order, and finish() must come last, since it
 * closes what still waits and moves the result out.
 */
#include "files/dxf/entity_reader.h"

#include "files/dxf/foreign.h"
#include "files/dxf/others_codes.h"
#include "files/dxf/picture.h"
#include "files/dxf/written_values.h"
#include "files/exchange/codes.h"
#include "files/exchange/portable.h"
#include "files/exchange/true_color.h"
#include "files/repeated.h"
#include "geometry/curves.h"

namespace engine::files::dxf {
namespace {

// Without code 210 the normal is (0, 0, 1), the z axis of the drawing.
Point normalOf(const Object &object) {
    return Groups(object).point(210, {0, 0, 1});
}

// 2 in the highest byte, and 255 when nothing shines through.
bool shinesThrough(const Object &object) {
    // For example 0x0200007F has 2 in the highest byte and 127 in the lowest, so it shines
    // through; 0x020000FF does not, and neither does 0, which has no 2 there.
    const int transparency = Groups(object).integer(440);
    return (object.type == "HATCH" || object.type == "SOLID") && transparency >> 24 == 2 && (transparency & 255) < 255;
}

// Id, layer, colour and the like, which all entities have.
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
                addProperties(part, kept);
        // This replaces the whole list, so it must come before the lines below that set further
        // properties; after them it would wipe those out.
        entity.extras.items = std::move(kept);
    }
    if (const double thickness = g.real(39)) entity.setThickness(thickness);
    entity.color = colorOf(g, 256, entity.extras);
    if (const Handle note = object.type == "LEADER" ? g.handle(340) : 0)
        entity.extras.set({noteOf, Property::Handle, Id{note}});
    // Kept as the plain number of code 440, type byte included, so that EntityWriter::common can
    // write it back unchanged.
    if (const int seenThrough = g.integer(440))
        entity.extras.set({transparency, Property::Int32, std::int32_t(seenThrough)});
    // Both kinds go through the same reader and give the same shape, so the type has to be kept
    // beside it.
    if (object.type == "SOLID" || object.type == "TRACE")
        entity.extras.set({cornersKind, Property::Text, r.text(object.type)});
    return entity;
}

// A viewport has more settings there, and a text may be fitted between two points.
void storeOthersCodes(const Object &object, const Reading &r, Entity &entity) {
    const int alignment = object.type == "TEXT" ? Groups(object).integer(72) : 0;
    const Text *text = alignment == 3 || alignment == 5 ? entity.as<Text>() : nullptr;
    // begin() has already lifted the text, while the object's points are still in the coordinates
    // of its plane. The two can only be compared where that plane is ours.
    if (text && inOurPlane(normalOf(object))) storeOthersCodes(object, valuesOf(*text), r, entity.extras);
    if (const Viewport *viewport = entity.as<Viewport>())
        storeOthersCodes(object, valuesOf(*viewport), r, entity.extras);
}

// A text of several lines that is all of one colour has it as its own, and can be given another.
void moveColorToEntity(Entity &entity) {
    auto *text = entity.as<MultilineText>();
    // A look that begins after the first letter leaves the letters before it with another one, so
    // the colour is not that of the whole text.
    if (!text || text->looks->size() != 1 || text->looks->front().from > 0) return;
    LetterLook look = text->looks->front();
    if (look.color) entity.color = std::exchange(look.color, Color(0));
    text->looks.clear();
    // What else the look says, apart from the colour, goes back as the only entry. If nothing is
    // left, the list stays empty.
    if (look != LetterLook()) text->looks = std::vector{look};
}

void liftFromPlane(Shape &shape, Point normal) {
    if (inOurPlane(normal)) return;
    // Only a curve gives the plane a height, the z of its start; other shapes use 0.
    const double elevation = curves::isCurve(shape) ? curves::start(shape).z : 0;
    const Foreign *foreign = std::get_if<Foreign>(&shape);
    // Copied first, because `shape` is overwritten by the next line. Afterwards the lines of a
    // foreign shape are lifted but its data is as it was read.
    const QByteArray data = foreign ? foreign->data : QByteArray(); // stays in that plane
    shape = curves::transformed(shape, fromPlane(normal, elevation));
    if (Foreign *lifted = std::get_if<Foreign>(&shape)) lifted->data = data;
}

} // namespace

void EntityReader::read(const Object &object) {
    if (object.type == "VERTEX") {
        // A vertex without an open polyline is dropped, as is an attribute without an open insert
        // below.
        if (open && open->vertices) open->vertices->add(object, r);
    } else if (object.type == "ATTRIB") {
        if (Insert *insert = open ? open->entity.as<Insert>() : nullptr) readAttributeOf(*insert, object);
    } else {
        // Any other object ends what was open, even where SEQEND is lacking. SEQEND itself does
        // nothing more than that.
        close();
        if (object.type != "SEQEND") begin(object);
    }
}

void EntityReader::readAttributeOf(Insert &insert, const Object &object) {
    Attribute attribute = readAttribute(object, r);
    // Goes through a Shape because liftFromPlane() takes one. The std::get below relies on a
    // transformed Text still being a Text, and throws otherwise.
    Shape text = attribute.text;
    liftFromPlane(text, normalOf(object));
    attribute.text = std::get<Text>(std::move(text));
    insert.attributes.push_back(std::move(attribute));
}

void EntityReader::begin(const Object &object) {
    const Groups g = object;
    const ShapeReader *reader = shapeReader(object.type);
    const bool onPaper = g.integer(67) != 0;
    if (!reader) return readPicture(object);
    // Becomes a view of the sheet in the result, not an entity, and is left out if sheetView()
    // finds none.
    if (object.type == "VIEWPORT" && g.integer(69) == 1) { // the sheet itself
        if (const auto view = sheetView(g, g.real(45))) result.sheets.push_back({onPaper, *view});
        return;
    }

    // Only planar kinds use their normal. The others get the z axis, because their points are not
    // in the coordinates of a plane of their own.
    Open next{headOf(object, r), reader->planar ? normalOf(object) : Point{0, 0, 1}, bool(g.integer(60) & 1), onPaper,
              shinesThrough(object)};
    if (object.type == "POLYLINE") {
        // 4 marks a fitted curve and 16 a mesh: 70 = 4 gives 4 and counts as a curve, 70 = 20
        // gives 20 and does not.
        const bool isCurve = (g.integer(70) & (4 | 16)) == 4; // no mesh; its control points are not kept
        if (isCurve) r.messages.add(Loaded::Problem::Redrawn, r.text(object.type));
        next.vertices.emplace(object, r);
        open = std::move(next);
        return;
    }
    shapes.clear();
    reader->read(object, r, shapes);
    if (shapes.empty())
        r.messages.add(Loaded::Problem::Skipped, r.text(object.type));
    else if (reader->redrawn)
        r.messages.add(Loaded::Problem::Redrawn, r.text(object.type));
    if (Dimension *dimension = shapes.size() == 1 ? std::get_if<Dimension>(&shapes[0]) : nullptr)
        if (sheet || onPaper) readSheetMeasure(object, *dimension, r);
    // The flag is taken and reset, so that the next entity does not seem to name new records too.
    // A polyline has returned above and leaves it set for close().
    const bool namesNew = std::exchange(r.missing.named, false);
    for (std::size_t i = 0; i < shapes.size(); ++i) {
        Open one = next;
        // Several shapes may come from one object, but an id can belong to one entity only: the
        // first keeps it.
        if (i > 0) one.entity.id = {};
        one.entity.shape = std::move(shapes[i]);
        liftFromPlane(one.entity.shape, one.normal);
        moveColorToEntity(one.entity);
        storeOthersCodes(object, r, one.entity);
        if (i == 0 && one.entity.as<Insert>() && g.integer(66)) { // its attributes follow
            open = std::move(one);
            // Put back, because close() takes the flag when the attributes are through; they may
            // name new records as well.
            r.missing.named = namesNew;
        } else {
            add(std::move(one), namesNew);
        }
    }
}

// Entities that only another program knows come with a picture of themselves.
void EntityReader::readPicture(const Object &object) {
    // The parts go to begin() as if they stood in the file themselves. An empty picture means that
    // nothing of the object is left, hence Skipped and not Redrawn.
    const std::vector<Object> picture = pictureOf(object, r.file.codePage);
    for (const Object &part : picture)
        begin(part);
    r.messages.add(picture.empty() ? Loaded::Problem::Skipped : Loaded::Problem::Redrawn, r.text(object.type));
}

void EntityReader::close() {
    if (!open) return;
    // Empties `open` before the entity is passed on, so that it can't be added twice.
    Open done = *std::exchange(open, {});
    if (done.vertices) {
        std::optional<Shape> shape = done.vertices->finish();
        if (!shape) return;
        done.entity.shape = std::move(*shape);
        // The vertices were collected in the coordinates of their plane, so the lifting that
        // begin() does for other shapes happens only here.
        liftFromPlane(done.entity.shape, done.normal);
    }
    add(std::move(done), std::exchange(r.missing.named, false));
}

void EntityReader::add(Open done, bool namesNew) {
    if (!restore(done.entity, done.hidden)) return;
    // Must come before the next line, which moves the entity away into its pointer.
    shareFill(done.entity.shape);
    result.entities.push_back({EntityPtr(std::move(done.entity)), done.onPaper, done.seenThrough, namesNew});
}

ReadEntities EntityReader::finish() {
    // A polyline or insert at the very end has no object after it that would close it, and would
    // be lost without this.
    close();
    result.missing = std::move(r.missing);
    result.messages = std::move(r.messages);
    return std::move(result);
}

} // namespace engine::files::dxf
