#include "files/exchange/portable.h"

#include "files/exchange/hatches.h"
#include "files/exchange/notes.h"
#include "files/exchange/packed.h"
#include "geometry/segment.h"
#include "render/fonts.h"
#include "render/printing.h"

namespace engine::files {
namespace {

// Reserved names of properties.
const QString shown = QStringLiteral("VARKO:SHOWN"); // on entities that only show another's look
const QString fillTag = QStringLiteral("VARKO:FILL"), colorTag = QStringLiteral("VARKO:COLOR"),
              rectangleTag = QStringLiteral("VARKO:RECTANGLE"), fixedTag = QStringLiteral("VARKO:FIXED"),
              heightTag = QStringLiteral("VARKO:HEIGHT"), shownHeightTag = QStringLiteral("VARKO:SHOWNHEIGHT"),
              loopsTag = QStringLiteral("VARKO:LOOPS"), arcTag = QStringLiteral("VARKO:ARCTEXT"),
              centreTag = QStringLiteral("VARKO:CENTRE");

class Maker {
public:
    Maker(const Document &from, const Entity &e, double perMm) : document(from), entity(e), unitsPerMm(perMm) {}

    std::vector<Entity> make() && {
        std::visit([&](const auto &shape) { take(shape); }, Shape(entity.shape));
        result.insert(result.begin() + below, entity);
        return std::move(result);
    }

private:
    template <class Value>
    void note(const QString &tag, Value value) {
        entity.editProperties([&](Properties &p) { p.add(tag, value); });
    }
    void show(Shape shape, Color color, bool under) {
        if (entity.properties().has(printing::screenOnly)) return; // others see nothing of it
        Entity e = entity;
        e.id = {};
        e.extras = {};
        e.editProperties([](Properties &p) { p.add(shown, 1); });
        e.color = color;
        e.shape = std::move(shape);
        result.insert(under ? result.begin() + below++ : result.end(), std::move(e));
    }

    void take(const auto &) {}
    void take(const Arc &arc) { fill(arc); }
    void take(const Circle &circle) { fill(circle); }
    void take(const Ellipse &ellipse) { fill(ellipse); }
    void take(const Polyline &polyline) { fill(polyline); }
    void take(const Rectangle &r) {
        entity.shape = curves::outline(r);
        note(rectangleTag, r.rotation);
        fill(*entity.as<Polyline>());
    }

    // A closed shape's area is a hatch below it.
    void fill(const auto &closed) {
        if (!closed.fill) return;
        const Fill filling = *closed.fill;
        fillOf(entity.shape)->clear();
        note(fillTag, packed(filling));
        std::vector<Loop> loops = loopOf(entity.shape);
        if (filling.mask)
            showMask(loops);
        else if (filling.kind != Fill::None)
            show(Hatch{std::move(loops), filling}, filling.color == colorByLayer ? entity.color : filling.color, true);
        if (!filling.outline) hide();
    }
    void hide() { note(invisibleElsewhere, 1); }

    static std::vector<Loop> loopOf(const Shape &closed) {
        if (const Polyline *p = std::get_if<Polyline>(&closed)) return {{p->vertices, false, p->smooth}};
        LoopBuilder builder;
        if (const Circle *c = std::get_if<Circle>(&closed)) builder.arc(c->centre, c->radius, 0, 2 * pi, false);
        if (const Arc *a = std::get_if<Arc>(&closed)) builder.arc(a->centre, a->radius, a->start, a->end, false);
        if (const Ellipse *e = std::get_if<Ellipse>(&closed)) builder.ellipse(*e, false);
        return {builder.finish()};
    }
    void showMask(const std::vector<Loop> &loops) {
        for (const Loop &loop : pathsOf(Hatch{loops})) {
            const Polyline outline{loop.vertices, true, loop.smooth};
            const Box box = curves::box(outline);
            std::vector<Point> line = curves::sample(outline, 1e-3 * std::hypot(box.width(), box.height()));
            if (line.size() > 1 && line.front() == line.back()) line.pop_back();
            if (!loop.cutOut) show(Foreign{QStringLiteral("WIPEOUT"), {std::move(line)}}, entity.color, true);
        }
    }

    void take(const Hatch &hatch) {
        const Fill filling = *hatch.fill;
        std::vector<Loop> paths = pathsOf(hatch);
        if (paths != hatch.loops) {
            // An entity has room for 16 kB of extended data there; without the loops, what they show remains.
            if (const QString loops = packed(Hatch{hatch.loops}); loops.size() < 12000) note(loopsTag, loops);
            entity.as<Hatch>()->loops = paths;
        }
        if (filling == Fill{.kind = Fill::Solid, .name = {}, .outline = false}) return;
        note(fillTag, packed(filling));
        note(colorTag, std::int32_t(entity.color));
        if (filling.outline)
            for (const Loop &loop : paths)
                show(Polyline{loop.vertices, true, loop.smooth}, entity.color, false);
        if (filling.mask || filling.kind == Fill::None) {
            if (filling.mask) showMask(hatch.loops);
            hide();
        } else if (filling.color != colorByLayer) {
            entity.color = filling.color;
        }
    }

    void size(Text &text) {
        const double height = fonts::height(document, text, unitsPerMm);
        if (text.fixedHeight) note(fixedTag, text.fixedHeight);
        if (height != text.height) {
            note(heightTag, text.height);
            note(shownHeightTag, height);
        }
        text.height = height;
        text.fixedHeight = 0;
    }
    void take(const Text &) { size(*entity.as<Text>()); }
    void take(const MultilineText &) { size(entity.as<MultilineText>()->text); }
    void take(const PointMark &point) {
        if (point.fixedSize) note(fixedTag, point.fixedSize);
    }
    void take(const AttributeDefinition &) {
        entity.as<AttributeDefinition>()->attribute.edit([&](Attribute &a) { size(a.text); });
    }
    void take(const Insert &) {
        for (Attribute &attribute : entity.as<Insert>()->attributes)
            attribute.text.height = fonts::height(document, attribute.text, unitsPerMm);
    }

    // Letter by letter; the first one stands for the text.
    void take(const ArcText &text) {
        Text letter{{}, {}, text.height, 0, 1, 0, text.style, HAlign::Centre, VAlign::Baseline};
        letter.height = fonts::height(document, letter, unitsPerMm);
        const TextStyle *style = document.textStyles().find(text.style);
        if (style && style->widthFactor > 0) letter.widthFactor = float(style->widthFactor);
        const auto width = [&](qsizetype count) {
            return fonts::width(document, text.string.first(count), text.style, letter.height) * letter.widthFactor;
        };
        const double middle = text.start + normalAngle(text.end - text.start) / 2, whole = width(text.string.size());
        std::vector<Text> letters;
        for (qsizetype i = 0; i < text.string.size() && text.radius > 0; ++i) {
            letter.string = text.string.mid(i, 1);
            const double at = middle + (whole - width(i) - width(i + 1)) / 2 / text.radius;
            letter.position = polar(text.centre, at, text.radius);
            letter.rotation = normalAngle(at - pi / 2);
            letters.push_back(letter);
        }
        note(arcTag, packed(text));
        entity.editProperties([&](Properties &p) { p.add(centreTag, text.centre, Property::MovingPosition); });
        for (std::size_t i = 1; i < letters.size(); ++i)
            show(letters[i], entity.color, false);
        entity.shape = letters.empty() ? letter : letters.front();
    }

    const Document &document;
    Entity entity;
    double unitsPerMm;
    std::vector<Entity> result;
    std::ptrdiff_t below = 0;
};

} // namespace

std::vector<Entity> portable(const Document &document, const Entity &entity, double unitsPerMm) {
    return Maker(document, entity, unitsPerMm).make();
}

bool invisible(const Entity &entity) {
    return entity.linetype == linetypeInvisible || entity.properties().has(invisibleElsewhere) ||
           entity.properties().has(printing::screenOnly);
}

// Whether these loops leave what those paths show: others may have moved them.
static bool sameArea(const std::vector<Loop> &loops, const std::vector<Loop> &paths) {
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
    const double near = 1e-3 * (box.width() + box.height());
    return std::abs(area - shownArea) <= near * near * 10 && distance(box.min, shownBox.min) <= near &&
           distance(box.max, shownBox.max) <= near;
}

// Older drawings hide the figures that hide others, until they are filled again.
static const QString maskTag = QStringLiteral("ZonaBorrado");

bool restore(Entity &entity, bool hidden) {
    if (hidden && !invisible(entity) && !entity.properties().has(maskTag)) return false;
    const auto ours = [](const Property &p) { return p.tag->startsWith(u"VARKO:") && p.tag != asItCame; };
    if (std::ranges::none_of(entity.properties().items, ours)) return true;
    const Properties noted = entity.properties();
    if (noted.has(shown)) return false;
    entity.extras.items.edit([&](std::vector<Property> &items) { std::erase_if(items, ours); });

    if (const Property *p = noted.find(colorTag)) entity.color = Color(p->integer());
    if (const Property *p = noted.find(fillTag))
        if (Rare<Fill> *fill = fillOf(entity.shape)) *fill = unpacked<Fill>(p->text());
    if (const Property *p = noted.find(loopsTag)) {
        Hatch own = unpacked<Hatch>(p->text());
        if (Hatch *hatch = entity.as<Hatch>()) {
            // An island in a hole was read as a hatch of its own.
            const auto areas = areasOf(pathsOf(own), Islands::EvenOdd);
            const auto read =
                std::ranges::find_if(areas, [&](const auto &area) { return sameArea(area, hatch->loops); });
            if (read != areas.end() && read != areas.begin()) return false;
            if (read != areas.end()) hatch->loops = std::move(own.loops);
        }
    }
    if (const Property *p = noted.find(rectangleTag)) {
        // As long as it still is one: others may have turned it or moved its corners.
        const Polyline *line = entity.as<Polyline>();
        if (line && line->vertices.size() == 4) {
            const Point a = line->vertices[0].at, b = line->vertices[1].at, c = line->vertices[2].at,
                        d = line->vertices[3].at;
            const double near = 1e-9 * (distance(a, c) + length(a));
            Point along = polar({}, p->real(), 1);
            if (std::abs(cross(along, b - a)) > near) along = polar({}, angle(a, b), 1);
            const Point across{-along.y, along.x};
            if (distance(b + d - a, c) <= near && std::abs(dot(along, d - a)) <= near)
                entity.shape = Rectangle{a, dot(b - a, along), dot(d - a, across), angle({}, along), line->fill};
        }
    }
    if (const Property *p = noted.find(arcTag)) {
        if (const Text *letter = entity.as<Text>()) {
            ArcText text = unpacked<ArcText>(p->text());
            text.style = letter->style;
            if (const Property *centre = noted.find(centreTag))
                if (const Point *at = std::get_if<Point>(&centre->value)) text.centre = *at;
            entity.shape = std::move(text);
        }
    }
    if (PointMark *point = entity.as<PointMark>())
        if (const Property *p = noted.find(fixedTag)) point->fixedSize = p->integer();
    const auto size = [&](Text &text) {
        if (const Property *p = noted.find(fixedTag)) text.fixedHeight = p->integer();
        const Property *height = noted.find(heightTag), *then = noted.find(shownHeightTag);
        if (height && then && std::abs(text.height - then->real()) <= 1e-9 * text.height) text.height = height->real();
    };
    if (Text *text = entity.as<Text>()) size(*text);
    if (MultilineText *text = entity.as<MultilineText>()) size(text->text);
    if (AttributeDefinition *definition = entity.as<AttributeDefinition>())
        definition->attribute.edit([&](Attribute &a) { size(a.text); });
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
    return std::isfinite(scale) && scale > 0 ? scale : 1;
}

} // namespace engine::files
