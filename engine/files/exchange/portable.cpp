/*
 * Turns an entity into a list that other programs can draw, and makes it whole again after
 * reading. portable() copies it into an Outgoing, and the type of its shape picks a convert(),
 * which simplifies the copy, notes what gets lost as tagged properties and adds further entities
 * by show(). restore() goes the other way: it drops the further entities, strips the tags from the
 * rest and hands a copy of them to the restore functions, whose order matters. Those act only on a
 * shape of the expected kind, as others may have changed it.
 */
#include "files/exchange/portable.h"

#include "files/exchange/hatches.h"
#include "files/exchange/notes.h"
#include "files/exchange/packed.h"
#include "geometry/segment.h"
#include "render/fonts.h"
#include "render/printing.h"

namespace engine::files {
namespace {

// An entity on its way to others. Each kind that they don't know gets a convert() here, with its way back below it.
class Outgoing {
public:
    Outgoing(const Document &from, const Entity &e, double perMm) : document(from), entity(e), unitsPerMm(perMm) {}

    template <class Value>
    void note(const QString &tag, Value value) {
        entity.editProperties([&](Properties &p) { p.add(tag, value); });
    }
    // The entity stays in the list though others are not to show it, since it carries the notes
    // that restore() needs.
    void hide() { note(invisibleElsewhere, 1); }
    void show(Shape shape, Color color, bool under); // a further entity
    std::vector<Entity> withWhatShowsIt() &&;

    const Document &document;
    Entity entity;
    const double unitsPerMm;

private:
    std::vector<Entity> others;
    std::ptrdiff_t below = 0; // so many of them are drawn first
};

const QString shownTag = QStringLiteral("VARKO:SHOWN"); // on the further entities

// Takes over what the entity has beside id, extras, colour and shape. Without the id it is not
// taken for the entity itself, and shownTag lets restore() drop it.
void Outgoing::show(Shape shape, Color color, bool under) {
    if (entity.properties().has(printing::screenOnly)) return; // others see nothing of it
    Entity e = entity;
    e.id = {};
    e.extras = {};
    e.editProperties([](Properties &p) { p.add(shownTag, 1); });
    e.color = color;
    e.shape = std::move(shape);
    // The entity's own place is at `below`: with A and B under it and C over it, `others` is A B C
    // and `below` is 2, and withWhatShowsIt() makes it A B entity C.
    others.insert(under ? others.begin() + below++ : others.end(), std::move(e));
}

std::vector<Entity> Outgoing::withWhatShowsIt() && {
    others.insert(others.begin() + below, std::move(entity));
    return std::move(others);
}

void convert(Outgoing &, const auto &) {}

// ---- Filled shapes: others know no areas but hatches, which lie below the outline

const QString fillTag = QStringLiteral("VARKO:FILL");

std::vector<Loop> loopOf(const Shape &closed) {
    if (const Polyline *p = std::get_if<Polyline>(&closed)) return {{p->vertices, false, p->smooth}};
    LoopBuilder builder;
    if (const Circle *c = std::get_if<Circle>(&closed)) builder.arc(c->centre, c->radius, 0, 2 * pi, false);
    if (const Arc *a = std::get_if<Arc>(&closed)) builder.arc(a->centre, a->radius, a->start, a->end, false);
    if (const Ellipse *e = std::get_if<Ellipse>(&closed)) builder.ellipse(*e, false);
    return {builder.finish()};
}

void showMask(Outgoing &to, const std::vector<Loop> &loops) {
    for (const Loop &loop : pathsOf(Hatch{loops})) {
        const Polyline outline{loop.vertices, true, loop.smooth};
        const Box box = curves::box(outline);
        // Curves become chords, with a tolerance of a thousandth of the box's diagonal: 0.5 for a
        // box of 300 by 400.
        std::vector<Point> line = curves::sample(outline, 1e-3 * std::hypot(box.width(), box.height()));
        if (line.size() > 1 && line.front() == line.back()) line.pop_back();
        if (!loop.cutOut) to.show(Foreign{QStringLiteral("WIPEOUT"), {std::move(line)}}, to.entity.color, true);
    }
}

// The shape must be of a kind for which fillOf() gives a place, even an empty one. The fill moves
// out of the shape into a note, and a hatch or masks below take over its look.
void convertFilled(Outgoing &to) {
    Rare<Fill> &fill = *fillOf(to.entity.shape);
    if (!fill) return;
    const Fill filling = *fill;
    fill.clear();
    to.note(fillTag, packed(filling));
    std::vector<Loop> loops = loopOf(to.entity.shape);
    const Color color = filling.color == colorByLayer ? to.entity.color : filling.color;
    if (filling.mask)
        showMask(to, loops);
    else if (filling.kind != Fill::None)
        to.show(Hatch{std::move(loops), filling}, color, true);
    if (!filling.outline) to.hide();
}
void convert(Outgoing &to, const Arc &) {
    convertFilled(to);
}
void convert(Outgoing &to, const Circle &) {
    convertFilled(to);
}
void convert(Outgoing &to, const Ellipse &) {
    convertFilled(to);
}
void convert(Outgoing &to, const Polyline &) {
    convertFilled(to);
}

void restoreFill(Entity &entity, const Properties &noted) {
    const Property *filling = noted.find(fillTag);
    Rare<Fill> *fill = fillOf(entity.shape);
    if (filling && fill) *fill = unpacked<Fill>(filling->text());
}

// ---- Hatches: ours may have loops that overlap, an outline, and a colour beside the entity's

const QString loopsTag = QStringLiteral("VARKO:LOOPS"), colorTag = QStringLiteral("VARKO:COLOR");

void convert(Outgoing &to, const Hatch &hatch) {
    const Fill filling = *hatch.fill;
    std::vector<Loop> paths = pathsOf(hatch);
    if (paths != hatch.loops) {
        // An entity has room for 16 kB of extended data there; without the loops, what they show remains.
        if (const QString loops = packed(Hatch{hatch.loops}); loops.size() < 12000) to.note(loopsTag, loops);
        to.entity.as<Hatch>()->loops = paths;
    }
    // A plain solid filling needs no notes; the loops are noted before this, because they may
    // differ all the same.
    if (filling == Fill{.kind = Fill::Solid, .name = {}, .outline = false}) return;
    to.note(fillTag, packed(filling));
    to.note(colorTag, std::int32_t(to.entity.color));
    // Has to come before the colour changes: with 1 for the entity and 3 for the filling, the
    // outlines go out in 1 and the hatch in 3.
    if (filling.outline)
        for (const Loop &loop : paths)
            to.show(Polyline{loop.vertices, true, loop.smooth}, to.entity.color, false);
    if (filling.mask || filling.kind == Fill::None) {
        if (filling.mask) showMask(to, hatch.loops);
        to.hide();
    } else if (filling.color != colorByLayer) {
        to.entity.color = filling.color;
    }
}

// Whether these loops leave what those paths show: others may have moved them.
bool sameArea(const std::vector<Loop> &loops, const std::vector<Loop> &paths) {
    // Compares only the outer box and the area, so a different split into loops or another
    // starting point does not matter.
    const auto boxAndArea = [](const std::vector<Loop> &all) {
        const curves::Rings rings = curves::visible(all, 1e-3);
        Box box;
        for (const std::vector<Point> &ring : rings)
            for (const Point &p : ring)
                box.add(p);
        return std::pair(box, curves::area(rings));
    };
    const auto [box, area] = boxAndArea(loops);
    const auto [shownBox, shownArea] = boxAndArea(paths);
    // For a box of 60 by 40, `near` is 0.1: corners may be off by that much, and the area by 0.1 *
    // 0.1 * 10 = 0.1.
    const double near = 1e-3 * (box.width() + box.height());
    return std::abs(area - shownArea) <= near * near * 10 && distance(box.min, shownBox.min) <= near &&
           distance(box.max, shownBox.max) <= near;
}

// False for an island in a hole: it was read as a hatch of its own, and is among the loops of the first one.
bool restoreLoops(Entity &entity, const Properties &noted) {
    const Property *loops = noted.find(loopsTag);
    Hatch *hatch = entity.as<Hatch>();
    if (!loops || !hatch) return true;
    Hatch own = unpacked<Hatch>(loops->text());
    const auto areas = areasOf(pathsOf(own), Islands::EvenOdd);
    const auto read = std::ranges::find_if(areas, [&](const auto &area) { return sameArea(area, hatch->loops); });
    // No area fits: the hatch was changed elsewhere and stays as it was read. Otherwise the first
    // area gets all the loops back and the rest go, so that nothing is there twice.
    if (read == areas.end()) return true;
    if (read != areas.begin()) return false;
    hatch->loops = std::move(own.loops);
    return true;
}

// ---- Rectangles are closed polylines there

const QString rectangleTag = QStringLiteral("VARKO:RECTANGLE"); // its rotation

// The polyline has to be in place before convertFilled(), which looks for the fill there.
void convert(Outgoing &to, const Rectangle &rectangle) {
    to.note(rectangleTag, rectangle.rotation);
    to.entity.shape = curves::outline(rectangle);
    convertFilled(to);
}

// As long as it still is one: others may have turned it or moved its corners.
void restoreRectangle(Entity &entity, const Properties &noted) {
    const Property *rotation = noted.find(rectangleTag);
    const Polyline *line = entity.as<Polyline>();
    if (!rotation || !line || line->vertices.size() != 4) return;
    const Point a = line->vertices[0].at, b = line->vertices[1].at, c = line->vertices[2].at, d = line->vertices[3].at;
    // Grows with the distance from the origin, as the rounding of coordinates does: with a at
    // (3000, 4000) and a diagonal of 1000 it is 6e-6.
    const double near = 1e-9 * (distance(a, c) + length(a));
    // The noted rotation is tried first, because it keeps a negative width: with rotation 0, a at
    // (10, 0) and b at (4, 0), b lies on that line and the width becomes -6. Only when b is off
    // the line does the direction from a to b count.
    Point along = polar({}, rotation->real(), 1);
    if (std::abs(cross(along, b - a)) > near) along = polar({}, angle(a, b), 1);
    const Point across{-along.y, along.x};
    const bool rectangular = distance(b + d - a, c) <= near && std::abs(dot(along, d - a)) <= near;
    if (rectangular) entity.shape = Rectangle{a, dot(b - a, along), dot(d - a, across), angle({}, along), line->fill};
}

// ---- Texts and marks whose size is that of the paper, and texts as high as their style says

const QString fixedTag = QStringLiteral("VARKO:FIXED"), heightTag = QStringLiteral("VARKO:HEIGHT"),
              shownHeightTag = QStringLiteral("VARKO:SHOWNHEIGHT");

// Writes the height that fonts::height() works out into the text itself. Both heights are noted
// when they differ, the old one to go back to and the new one to see whether others changed it.
void convertSize(Outgoing &to, Text &text) {
    const double height = fonts::height(to.document, text, to.unitsPerMm);
    if (text.fixedHeight) to.note(fixedTag, text.fixedHeight);
    if (height != text.height) {
        to.note(heightTag, text.height);
        to.note(shownHeightTag, height);
    }
    text.height = height;
    text.fixedHeight = 0;
}
void convert(Outgoing &to, const Text &) {
    convertSize(to, *to.entity.as<Text>());
}
void convert(Outgoing &to, const MultilineText &) {
    convertSize(to, to.entity.as<MultilineText>()->text);
}
void convert(Outgoing &to, const AttributeDefinition &) {
    to.entity.as<AttributeDefinition>()->attribute.edit([&](Attribute &a) { convertSize(to, a.text); });
}
void convert(Outgoing &to, const Insert &) {
    for (Attribute &attribute : to.entity.as<Insert>()->attributes)
        attribute.text.height = fonts::height(to.document, attribute.text, to.unitsPerMm);
}
void convert(Outgoing &to, const PointMark &point) {
    if (point.fixedSize) to.note(fixedTag, point.fixedSize);
}

void restoreSize(Entity &entity, const Properties &noted) {
    const Property *fixed = noted.find(fixedTag), *height = noted.find(heightTag), *then = noted.find(shownHeightTag);
    const auto restore = [&](Text &text) {
        if (fixed) text.fixedHeight = fixed->integer();
        // The old height returns only if nobody changed the shown one: noted as 0 and shown as
        // 2.5, a text read with 2.5 gets 0 again, one read with 5 keeps 5.
        const bool untouched = height && then && std::abs(text.height - then->real()) <= 1e-9 * text.height;
        if (untouched) text.height = height->real();
    };
    if (PointMark *point = entity.as<PointMark>(); point && fixed) point->fixedSize = fixed->integer();
    if (Text *text = entity.as<Text>()) restore(*text);
    if (MultilineText *text = entity.as<MultilineText>()) restore(text->text);
    if (AttributeDefinition *definition = entity.as<AttributeDefinition>())
        definition->attribute.edit([&](Attribute &a) { restore(a.text); });
}

// ---- Texts along an arc: a text for each letter, of which the first one stands for the whole

const QString arcTag = QStringLiteral("VARKO:ARCTEXT"), centreTag = QStringLiteral("VARKO:CENTRE");

void convert(Outgoing &to, const ArcText &text) {
    Text letter{{}, {}, text.height, 0, 1, 0, text.style, HAlign::Centre, VAlign::Baseline};
    letter.height = fonts::height(to.document, letter, to.unitsPerMm);
    const TextStyle *style = to.document.textStyles().find(text.style);
    if (style && style->widthFactor > 0) letter.widthFactor = float(style->widthFactor);
    const auto width = [&](qsizetype count) {
        return fonts::width(to.document, text.string.first(count), text.style, letter.height) * letter.widthFactor;
    };
    const double middle = text.start + normalAngle(text.end - text.start) / 2, whole = width(text.string.size());
    std::vector<Text> letters;
    for (qsizetype i = 0; i < text.string.size() && text.radius > 0; ++i) {
        letter.string = text.string.mid(i, 1);
        // The angle of the letter's middle, which lies halfway between width(i) and width(i + 1).
        // Three letters of width 2 at radius 10 get middle + 0.2, middle and middle - 0.2: the
        // angles fall, so the text runs clockwise.
        const double at = middle + (whole - width(i) - width(i + 1)) / 2 / text.radius;
        letter.position = polar(text.centre, at, text.radius);
        letter.rotation = normalAngle(at - pi / 2);
        letters.push_back(letter);
    }
    to.note(arcTag, packed(text));
    // Noted apart from the packed text, as a position that goes along when others move the entity;
    // restoreArcText() prefers it to the packed one.
    to.entity.editProperties([&](Properties &p) { p.add(centreTag, text.centre, Property::MovingPosition); });
    for (std::size_t i = 1; i < letters.size(); ++i)
        to.show(letters[i], to.entity.color, false);
    // With no letters an empty text stands in, so that the note still has its entity.
    to.entity.shape = letters.empty() ? letter : letters.front();
}

void restoreArcText(Entity &entity, const Properties &noted) {
    const Property *arc = noted.find(arcTag), *centre = noted.find(centreTag);
    const Text *letter = entity.as<Text>();
    if (!arc || !letter) return;
    ArcText text = unpacked<ArcText>(arc->text());
    // The packed form holds no references, hence the style comes from the letter. It is read
    // before entity.shape is replaced, because `letter` points into that.
    text.style = letter->style;
    if (const Point *moved = centre ? std::get_if<Point>(&centre->value) : nullptr) text.centre = *moved;
    entity.shape = std::move(text);
}

// Older drawings hide the figures that hide others, until they are filled again.
const QString maskTag = QStringLiteral("ZonaBorrado");

} // namespace

std::vector<Entity> portable(const Document &document, const Entity &entity, double unitsPerMm) {
    Outgoing to(document, entity, unitsPerMm);
    // Visits the caller's entity, so the shape given to convert() stays whole while the copy in
    // `to` gets another.
    std::visit([&](const auto &shape) { convert(to, shape); }, entity.shape);
    return std::move(to).withWhatShowsIt();
}

bool invisible(const Entity &entity) {
    return entity.linetype == linetypeInvisible || entity.properties().has(invisibleElsewhere) ||
           entity.properties().has(printing::screenOnly);
}

bool restore(Entity &entity, bool hidden) {
    if (hidden && !invisible(entity) && !entity.properties().has(maskTag)) return false;
    const auto ours = [](const Property &p) { return p.tag->startsWith(u"VARKO:") && p.tag != asItCame; };
    if (std::ranges::none_of(entity.properties().items, ours)) return true;
    // A copy, because the tags are erased from the entity before the restore functions read them.
    const Properties noted = entity.properties();
    if (noted.has(shownTag)) return false;
    entity.extras.items.edit([&](std::vector<Property> &items) { std::erase_if(items, ours); });

    if (const Property *color = noted.find(colorTag)) entity.color = Color(color->integer());
    // Has to come before restoreRectangle(), which takes the fill from the polyline into the new
    // rectangle.
    restoreFill(entity, noted);
    if (!restoreLoops(entity, noted)) return false;
    restoreRectangle(entity, noted);
    restoreSize(entity, noted);
    restoreArcText(entity, noted);
    return true;
}

double unitsPerMm(const Document &document, SpaceId space) {
    const Layout *layout = &document.layouts().at(0);
    for (const Layout &known : document.layouts())
        if (known.space == space) layout = &known;
    const double scale = layout->print.drawingUnits / layout->print.paperMm;
    // Nobody has said how it is printed: as on the screen.
    if (layout->space == document.model() && layout->print.drawingUnits == layout->print.paperMm)
        return document.view(layout->space).height / document.windowHeight();
    // A paper size of 0 gives infinity or no number at all, and the result is then 1, as it is for
    // a scale of 0 or less.
    return std::isfinite(scale) && scale > 0 ? scale : 1;
}

} // namespace engine::files
