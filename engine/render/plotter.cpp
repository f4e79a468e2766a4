// Lists of entities, inheritance through blocks, and lines in their line types.
#include "render/plotter.h"
#include "document/construction_lines.h"
#include "document/references.h"
#include "render/dashes.h"
#include "render/printing.h"

#include <cmath>

namespace engine {

namespace {

constexpr double near = 0.25; // pixels that a drawn chord may be off its curve

QRgb opaque(std::uint32_t rgb) {
    return 0xFF000000 | rgb;
}

// The fixed line types, in mm on paper and screen: DASHED0, DOT0, DASHDOT0, DASHDOTDO.
const std::vector<double> fixedDashes[] = {{3, -1.5}, {0, -1}, {3, -1, 0, -1}, {3, -1, 0, -1, 0, -1}};

// Pixels for a drawing unit, in the direction that has more of them.
double stretch(const Transform &t) {
    return std::max(std::hypot(t.a, t.b), std::hypot(t.c, t.d));
}

} // namespace

// Works out once what stays the same for the whole picture: the looks of the layers by their ids,
// how far texts in line types reach, and the colours of lines and of areas by their numbers.
// penOf() and recolour() then merely look things up.
Frame::Frame(const Document &d, const Paint &h, Scene &s)
    : document(d), how(h), scene(s), linetypeTextReach(s.linetypeTextReach), background(opaque(h.background)),
      locked(opaque(h.lockedColor.value_or(0))) {
    for (const Layer &layer : document.layers()) {
        // The first layer of the document. Parts of blocks that lie on it take the layer of their
        // insert, see penOf().
        if (!zero) zero = layer.id;
        // Ids are used as indices, so ids that are not in use leave default looks between the
        // others.
        if (layer.id.value >= layers.size()) layers.resize(layer.id.value + 1);
        const bool printed = !how.onPaper || !layer.properties.has(printing::screenOnly);
        const bool showsParts = !layer.frozen && printed;
        layers[layer.id.value] = {
            layer.color, layer.weight, layer.linetype, showsParts && !layer.off, layer.locked && how.lockedColor,
            showsParts};
        linetypeTextReach = std::max(linetypeTextReach, textReachOf(document, layer.linetype));
    }
    // Applied after the loop, to the largest reach, so that it counts once and not once per layer.
    linetypeTextReach *= document.settings().linetypeScale;
    if (layers.empty()) layers.resize(1);
    // Slot 0 serves entities without a layer or with one out of range; they look as if they were
    // on the first layer. It exists even in a document without layers.
    layers[0] = layers[zero.value];

    const Palette &palette = document.settings().palette;
    const bool light = qGray(background) > 127;
    for (std::size_t i = 0; i < colors.size(); ++i) {
        colors[i] = opaque(how.pens ? how.pens->color[i] : palette[i]);
        // Compared before black and white changes the colour; afterwards a white pen could no
        // longer be told from the others.
        const bool none = how.pens && colors[i] == background; // what a pen leaves white stays white
        areas[i] = colors[i];
        // Areas keep their brightness as a grey while lines turn black. The factor repeats the
        // grey in red, green and blue: 0x80 becomes 0x808080.
        if (how.blackAndWhite) areas[i] = opaque(0x010101u * std::uint32_t(qGray(colors[i])));
        if (how.blackAndWhite && !none) colors[i] = opaque(0);
    }
    // White lines would vanish on a light background. `areas` was set before and keeps its white.
    if (light && !how.pens && colors[7] == opaque(0xFFFFFF)) colors[7] = opaque(0);
}

// `view` and `toDevice` start out equal. Blocks change `toDevice` alone, and from the difference
// drawEntity() learns what the blocks have done to a text.
Plotter::DrawContext Plotter::contextOf(const Transform &toDevice) const {
    DrawContext context;
    context.toDevice = context.view = toDevice;
    context.scale = stretch(toDevice);
    context.layers = &frame.layers;
    context.owner.layer = frame.layers[0];
    return context;
}

// The inner transformation applies first, then the outer one. The scale has to follow, because
// tolerances, dash lengths and the test for dots are derived from it.
Plotter::DrawContext Plotter::contextInside(const DrawContext &outer, const Transform &inner, const Pen &owner) const {
    DrawContext context = contextInside(outer, owner);
    context.toDevice = outer.toDevice * inner;
    context.scale = stretch(context.toDevice);
    return context;
}

// A shade that is already set goes down to all parts. Otherwise an owner on a locked layer gives
// its parts the colour of locked things, whatever layers they are on.
Plotter::DrawContext Plotter::contextInside(const DrawContext &outer, const Pen &owner) const {
    DrawContext context = outer;
    context.owner = owner;
    ++context.depth;
    if (owner.layer.locked && !context.shade) context.shade = frame.locked;
    return context;
}

void Plotter::draw(SpaceId space, const Transform &toDevice) {
    drawList(frame.scene.list(space), contextOf(toDevice));
}

// The entity need not be in a list, so it goes without a snapshot and its curves are sampled anew.
void Plotter::draw(const Entity &drawn, const Transform &toDevice, std::optional<QRgb> color) {
    DrawContext context = contextOf(toDevice);
    context.shade = color;
    drawEntity(drawn, nullptr, context);
}

// The part of a list that a picture shows, and how large its pixels are there.
struct Plotter::Seen {
    Scene::RoundedBox area; // with room for what sticks out of its box
    float pixel;            // drawing units
    float exactTo;          // so far from the list's origin, boxes are exact to a fraction of a pixel
    bool asLayersSay;       // the looks kept with the list tell all that counts
};

Plotter::Seen Plotter::seenOf(const Scene::List &list, const DrawContext &context) const {
    const double widest = frame.how.pens || frame.how.onPaper ? 2 : 0; // mm
    // Adds up, in pixels, how far ink may reach beyond an entity's box: hairlines, texts in line
    // types, pens and things of fixed size in mm, and point marks. With too small a margin,
    // entities just outside the picture would lose the part that sticks into it.
    const double reach = 1 + canvas.hairline + frame.linetypeTextReach * context.scale +
                         std::max(widest, list.fixed) * frame.how.pixelsPerMm +
                         std::abs(frame.document.settings().pointSize) * std::max(1., context.scale);
    // At 4 pixels per unit a pixel is 0.25 units, and boxes count as exact up to 1024 units from
    // the list's origin.
    const auto pixel = float(1 / context.scale);
    return {list.around(context.behind(canvas.area().adjusted(-reach, -reach, reach, reach))), pixel, 4096 * pixel,
            context.top() && !frame.how.onPaper && !frame.how.pens};
}

// The first three need no entity, only what the list keeps of it.
enum class Plotter::Detail : std::uint8_t { Nothing, PlainDot, PlainLine, Speck, Whole };

// What is smaller than a pixel becomes a dot, and a plain line can be drawn from two corners of
// its box. Far from the origin the rounding of the box would show, so such a line is drawn from
// the entity itself.
Plotter::Detail Plotter::detailOf(const Scene::RoundedBox &bounds, const Scene::Look &look, const Seen &seen) {
    if (!bounds.meets(seen.area)) return Detail::Nothing;
    const bool plain = seen.asLayersSay && look.plain;
    if (bounds.size() < seen.pixel) return plain ? Detail::PlainDot : Detail::Speck;
    return plain && look.line && bounds.farthest() < seen.exactTo ? Detail::PlainLine : Detail::Whole;
}

// Works group by group. One test skips a whole group outside the picture. For the others a first
// pass settles the details and fetches the entities that will be needed, and a second one draws in
// the order of the list, so that later entities cover earlier ones.
void Plotter::drawList(const Scene::List &list, const DrawContext &context) {
    // Written as a negation so that a scale that is not a number ends here too. The limit of depth
    // stops blocks that contain themselves.
    if (list.entities.empty() || !(context.scale > 0) || !std::isfinite(context.scale) || context.depth > 64) return;
    const Seen seen = seenOf(list, context);
    DrawContext tinted = context;
    std::array<Detail, Scene::List::groupSize> details;
    std::vector<bool> buried;
    // Both are read before the loop, which overwrites `done` and `share`. With a share of 1 and
    // four groups, the third begins at 0.5 and hands 0.25 on to what is drawn inside it.
    const double begun = done, step = share / double(list.groups.size());
    for (std::size_t g = 0; g < list.groups.size() && !stopped; ++g) {
        if (context.top() && progress) { // a viewport fills its part of the way
            done = begun + step * double(g);
            share = step;
            stopped = !progress(done);
        }
        if (!list.groups[g].meets(seen.area)) continue;
        const std::size_t first = g * details.size(), end = std::min(list.entities.size(), first + details.size());
        for (std::size_t i = first; i < end; ++i) {
            const Detail detail = details[i - first] = detailOf(list.bounds[i], list.looks[i], seen);
            // Relies on the order of Detail: from Speck on, the entity itself is read.
            if (detail >= Detail::Speck) prefetch(list.entities[i]);
        }
        for (std::size_t i = first; i < end && !stopped; ++i) {
            if (details[i - first] == Detail::Nothing) continue;
            // Asked for once many letters have been drawn and the list is long. The answer then
            // serves for the rest of this list, where the entities it marks are left out.
            if (letters > 30'000 && buried.empty() && list.entities.size() > 1000)
                buried = buriedTexts(list, i, seen.area, context);
            if (!buried.empty() && buried[i]) continue;
            if (!hasRoom(context)) return;
            if (context.top() && frame.how.tint) {
                const std::optional<std::uint32_t> tint = frame.how.tint(list.looks[i].id);
                // `tinted` is used for the whole list, so without a tint the shade is set back;
                // otherwise the tint of the entity before would stay.
                tinted.shade = tint ? opaque(*tint) : context.shade;
            }
            drawListed(list, i, details[i - first], tinted);
        }
    }
}

void Plotter::drawListed(const Scene::List &list, std::size_t i, Detail detail, const DrawContext &context) {
    const Scene::RoundedBox &b = list.bounds[i];
    const Scene::Look &look = list.looks[i];
    const auto corner = [&](bool right, bool top) {
        return context.pixel(list.origin + Point{right ? b.right : b.left, top ? b.top : b.bottom});
    };
    const auto centre = [&] { return (corner(false, false) + corner(true, true)) / 2; };
    if (detail == Detail::PlainDot) {
        drawAsDot(look, context, centre());
    } else if (detail == Detail::PlainLine) {
        // The box does not tell which diagonal the line takes, nor its direction; the look names
        // the corner it starts from and the end is the opposite one. The start matters because
        // dashes are counted from it.
        const QPointF ends[] = {corner(look.fromRight, look.fromTop), corner(!look.fromRight, !look.fromTop)};
        if (const std::optional<Pen> pen = penOf(look, context)) stroke(ends, *pen, context);
    } else if (detail == Detail::Speck && !hasFixedSize(*list.entities[i])) {
        drawAsDot(*list.entities[i], context, centre());
    } else {
        // The pointer into the list lets drawCurve() and the dimensions use what the scene keeps
        // for this entity.
        drawEntity(*list.entities[i], &list.entities[i], context);
    }
}

void Plotter::drawAsDot(const Scene::Look &look, const DrawContext &context, QPointF at) {
    if (const std::optional<Pen> pen = penOf(look, context); pen && pen->linetype != linetypeInvisible)
        canvas.stroke({&at, 1}, Ink{pen->rgb});
}

bool Plotter::hasRoom(const DrawContext &context) {
    // Entities of the space itself are not counted. Those in blocks use up a supply that all who
    // draw this picture share, taken in portions of 10,000 so that the common counter is seldom
    // touched. Once it is empty, drawList() gives up the rest of a block.
    if (context.top() || room-- > 0) return true;
    constexpr int some = 10000; // others work on the same picture
    room = frame.roomInBlocks > 0 && frame.roomInBlocks.fetch_sub(some) > 0 ? some : 0;
    return room > 0;
}

// Things whose size is given in mm do not shrink with the drawing. Their box may be smaller than a
// pixel while they are still readable, so drawListed() must not make dots of them.
bool Plotter::hasFixedSize(const Entity &drawn) const {
    if (const auto *insert = drawn.as<Insert>())
        return frame.scene.list(insert->block).fixed > 0 ||
               std::any_of(insert->attributes.begin(), insert->attributes.end(),
                           [](const Attribute &attribute) { return attribute.text.fixedHeight != 0; });
    const auto *line = drawn.as<Text>();
    const auto *lines = drawn.as<MultilineText>();
    return drawn.as<PointMark>() || (line && line->fixedHeight) || (lines && lines->text.fixedHeight);
}

bool Plotter::drawAsDot(const Entity &drawn, const DrawContext &context, QPointF at) {
    // True ends the search in the blocks around: there is nothing left to draw with.
    if (!hasRoom(context)) return true;
    const std::optional<Pen> pen = penOf(drawn, context);
    if (!pen) return false;
    if (const auto *insert = drawn.as<Insert>()) {
        const DrawContext inner = contextInside(context, *pen);
        const std::vector<EntityPtr> &parts = frame.scene.list(insert->block).entities;
        // From the last part to the first, since the last one lies on top and gives the dot its
        // colour. The first part that leaves a dot ends the search; parts that show nothing return
        // false and the next one is tried.
        return std::any_of(parts.rbegin(), parts.rend(),
                           [&](const EntityPtr &part) { return drawAsDot(*part, inner, at); });
    }
    const Rare<Fill> *fill = fillOf(drawn.shape);
    if ((fill && (*fill)->mask) || pen->linetype == linetypeInvisible || drawn.as<AttributeDefinition>()) return false;
    canvas.stroke({&at, 1}, Ink{pen->rgb});
    return true;
}

// Settles whether something is seen and with what colour, weight and line type; empty when it is
// not drawn. Works on an entity as well as on the look that a list keeps of it.
template <class Drawn>
std::optional<Plotter::Pen> Plotter::penOf(const Drawn &drawn, const DrawContext &context) const {
    std::optional<Pen> found; // given back where it is made: this is asked for each entity
    const std::size_t number = drawn.layer.value;
    // In a block, a part without a layer or on the first one behaves as if it lay on the layer of
    // its insert.
    const bool inherits = !context.top() && (!drawn.layer || drawn.layer == frame.zero);
    const Frame::LayerLook &layer =
        inherits ? context.owner.layer : (*context.layers)[number < context.layers->size() ? number : 0];
    // An insert on a layer that is off still shows its parts, which answer to their own layers. On
    // a frozen layer, or one left out in print, they go with it.
    const bool isSeen = drawn.kind() == Kind::Insert ? layer.showsParts : layer.shown;
    if (!isSeen && drawn.kind() != Kind::Viewport) return found; // of that one only the border stays away
    if (context.top() && frame.document.hidden(drawn.id)) return found;
    if constexpr (std::same_as<Drawn, Entity>) {
        const bool throughWindow = context.layers != &frame.layers; // of a sheet, which is seen as it is printed
        if ((frame.how.onPaper || throughWindow) && drawn.properties().has(printing::screenOnly)) return found;
    }
    Pen &pen = found.emplace();
    pen.layer = layer;
    // The owner is itself a pen from here, with its values already settled, so "by block" works
    // through several levels of nesting.
    pen.weight = drawn.weight == weightByLayer   ? layer.weight
                 : drawn.weight == weightByBlock ? context.owner.weight
                                                 : drawn.weight;
    pen.linetype = drawn.linetype == linetypeByLayer   ? layer.linetype
                   : drawn.linetype == linetypeByBlock ? context.owner.linetype
                                                       : drawn.linetype;
    pen.linetypeScale = drawn.linetypeScale;
    recolour(pen,
             drawn.color == colorByLayer   ? layer.color
             : drawn.color == colorByBlock ? context.owner.color
                                           : drawn.color,
             context);
    return found;
}
// The body stands in this source; this makes the variant for entities available to others.
template std::optional<Plotter::Pen> Plotter::penOf(const Entity &, const DrawContext &) const;

void Plotter::recolour(Pen &pen, Color color, const DrawContext &context) const {
    // The number is kept even when a shade or the colour of locked things replaces the rgb value,
    // because inkOf() looks up the width of the pen by it.
    pen.color = color < 1 || color > 255 ? 7 : color;
    pen.rgb = context.shade ? *context.shade : pen.layer.locked ? frame.locked : frame.colors[pen.color];
}

// A pen as white as the paper would cut what lies below.
bool Plotter::leavesNothing(const Entity &drawn, const Pen &pen) const {
    // Matters just for output with pens, where a white pen means that nothing is drawn.
    if (!frame.how.pens || pen.rgb != frame.background) return false;
    const Rare<Fill> *fill = fillOf(drawn.shape);
    // A filled shape is left out if its fill takes the layer's colour. With a colour of its own
    // the fill may still show, and a mask is there to cover.
    if (fill && *fill) return !(*fill)->mask && (*fill)->color == colorByLayer;
    // These consist of more than strokes of this pen: parts with pens of their own, a picture, or
    // a view of the drawing.
    return drawn.kind() != Kind::Insert && drawn.kind() != Kind::Dimension && drawn.kind() != Kind::Image &&
           drawn.kind() != Kind::Viewport;
}

Ink Plotter::inkOf(const Pen &pen) const {
    const Pens *pens = frame.how.pens;
    // A weight of the entity's own goes before the width of its pen, and both count only with pens
    // or on paper. 0.5 mm at 12 pixels per mm gives 6 pixels; on the screen without pens the width
    // is 0.
    const double mm = (pens || frame.how.onPaper) && pen.weight > 0 ? pen.weight : pens ? pens->width[pen.color] : 0;
    return {pen.rgb, std::max(0., mm) * frame.how.pixelsPerMm, false};
}

// The way that entities, parts of dimensions and mirrored texts all take: find the pen, then draw
// by kind. `snapshot` is null for what does not come from a list, and things are then worked out
// anew.
void Plotter::drawEntity(const Entity &drawn, const EntityPtr *snapshot, const DrawContext &context) {
    const std::optional<Pen> pen = penOf(drawn, context);
    if (!pen || leavesNothing(drawn, *pen)) return;
    const bool written = drawn.as<Text>() || drawn.as<MultilineText>() || drawn.as<ArcText>();
    // A text in a mirrored block stays readable, as one that is mirrored by itself.
    if (written && context.toDevice.mirrors() != context.view.mirrors()) {
        DrawContext plain = context;
        plain.toDevice = context.view;
        plain.scale = stretch(context.view);
        // view.inverse() * toDevice is what the blocks alone do. It is applied to the text itself,
        // and the rest is drawn with the plain view. There both transformations are the same, so
        // this branch is not taken a second time.
        return drawEntity(transformed(drawn, context.view.inverse() * context.toDevice), nullptr, plain);
    }
    switch (drawn.kind()) {
    case Kind::Line: {
        const Line &line = *drawn.as<Line>();
        const QPointF ends[] = {context.pixel(line.start), context.pixel(line.end)};
        return stroke(ends, *pen, context);
    }
    case Kind::Arc:
    case Kind::Circle:
    case Kind::Ellipse:
    case Kind::Polyline:
    case Kind::Rectangle:
    case Kind::Hatch:
        return drawCurve(drawn, snapshot, *pen, context);
    case Kind::Text:
        return drawText(*drawn.as<Text>(), *pen, context);
    case Kind::MultilineText:
        return drawText(fonts::runs(frame.document, *drawn.as<MultilineText>(), unitsPerMm(context)), *pen, context);
    case Kind::ArcText:
        return drawText(fonts::runs(frame.document, *drawn.as<ArcText>()), *pen, context);
    case Kind::Insert:
        return drawInsert(*drawn.as<Insert>(), *pen, context);
    case Kind::AttributeDefinition:
        if (context.top()) { // its tag marks the place while a block is drawn
            Text tag = drawn.as<AttributeDefinition>()->attribute->text;
            tag.string = drawn.as<AttributeDefinition>()->attribute->tag;
            drawText(tag, *pen, context);
        }
        return;
    case Kind::Dimension: {
        // The parts are drawn like those of a block whose insert is the dimension, so "by block"
        // refers to the dimension's pen.
        DrawContext inner = contextInside(context, *pen);
        inner.inDimension = true;
        const Scene::Parts parts = snapshot ? frame.scene.parts(*snapshot) : frame.scene.parts(drawn);
        for (const Entity &part : *parts)
            drawEntity(part, nullptr, inner);
        return;
    }
    case Kind::Image:
        return drawImage(*drawn.as<ImageReference>(), *pen, context);
    case Kind::Point:
        return drawMark(*drawn.as<PointMark>(), *pen, context);
    case Kind::Viewport:
        return drawViewport(*drawn.as<Viewport>(), *pen, context);
    case Kind::Foreign:
        if (isEndless(*drawn.as<Foreign>())) {
            // Cut to the visible area, brought back into drawing units, because the line has no
            // ends of its own.
            const Line line = partOf(*drawn.as<Foreign>(), context.behind(canvas.area()));
            const Point ends[] = {line.start, line.end};
            return trace(ends, *pen, context);
        }
        for (const std::vector<Point> &line : drawn.as<Foreign>()->lines)
            trace(line, *pen, context);
        return;
    }
}

// ---- Curves

void Plotter::drawCurve(const Entity &drawn, const EntityPtr *snapshot, const Pen &pen, const DrawContext &context) {
    // The tolerance in drawing units: at 50 pixels per unit, 0.25 / 50 = 0.005.
    const double error = near / context.scale;
    const Fill &filling = **fillOf(drawn.shape);
    const bool outlined = frame.how.outlines;
    // With outlines alone, a mask without an edge has nothing to show.
    if (outlined && filling.mask && !filling.outline) return;
    const bool filled = !outlined && (filling.kind != Fill::None || filling.mask);
    const auto *polyline = drawn.as<Polyline>();
    const auto *hatch = drawn.as<Hatch>();

    // A single solid loop is filled as it is, however it crosses itself.
    if (hatch && !outlined && hatch->loops.size() == 1 && !hatch->loops[0].cutOut && filling.kind == Fill::Solid &&
        !filling.mask && !filling.outline) {
        std::vector<QPointF> ring;
        for (const Point &p : curves::sample(Polyline{hatch->loops[0].vertices, true, hatch->loops[0].smooth}, error))
            ring.push_back(context.pixel(p));
        // The winding rule fills places that the loop encloses twice in the same sense; an
        // odd-even rule would leave them empty.
        return canvas.fill({ring}, areaOf(filling.color, pen, context), Qt::WindingFill);
    }
    // For hatches and smooth polylines from a list the scene keeps the rings; for others they are
    // made here. `rings` refers to one of the two, so both have to live until the end.
    Scene::Rings kept;
    curves::Rings fresh;
    if (snapshot && (hatch || (polyline && polyline->smooth)))
        kept = frame.scene.rings(*snapshot, error);
    else if (hatch)
        fresh = curves::visible(hatch->loops, error);
    else
        fresh.push_back(curves::sample(drawn.shape, error));
    const curves::Rings &rings = kept ? *kept : fresh;

    if (filled) {
        DeviceRings device;
        for (const std::vector<Point> &ring : rings) {
            std::vector<QPointF> &mapped = device.emplace_back();
            for (const Point &p : ring)
                mapped.push_back(context.pixel(p));
        }
        fillArea(device, filling, pen, context);
        // A filled shape goes on to its edge only if the fill asks for one.
        if (!filling.outline) return;
    }
    if (hatch) {
        for (std::vector<Point> ring : rings) {
            // Without the first point again at the end, the last edge of the ring would be
            // missing.
            if (!ring.empty() && !(ring.front() == ring.back())) ring.push_back(ring.front());
            trace(ring, pen, context);
        }
    } else if (polyline && !polyline->smooth &&
               std::any_of(polyline->vertices.begin(), polyline->vertices.end(),
                           [&](const Vertex &v) { return std::max(v.startWidth, v.endWidth) * context.scale > 1.5; })) {
        // Up to a width of 1.5 pixels the polyline is traced below like a thin line, in its line
        // type.
        drawWide(*polyline, pen, context);
    } else if (!rings.empty()) {
        trace(rings[0], pen, context);
    }
}

void Plotter::trace(std::span<const Point> line, const Pen &pen, const DrawContext &context) {
    // The buffer is a member so that its memory is used again. What stroke() gets is a view of it,
    // valid until the next clear.
    points.clear();
    for (const Point &p : line)
        points.push_back(context.pixel(p));
    stroke(points, pen, context);
}

void Plotter::stroke(std::span<const QPointF> line, const Pen &pen, const DrawContext &context) {
    if (pen.linetype == linetypeContinuous)
        canvas.stroke(line, inkOf(pen));
    else if (pen.linetype != linetypeInvisible)
        strokeDashed(line, pen, context);
}

void Plotter::strokeDashed(std::span<const QPointF> line, const Pen &pen, const DrawContext &context) {
    Ink ink = inkOf(pen);
    const Linetype *own = frame.document.linetypes().find(ownLinetype(pen.linetype));
    // Lengths of a line type of the document grow with the drawing, while those of the fixed ones
    // are mm on the device. The first of these, 3 and -1.5, gives dashes of 12 and gaps of 6
    // pixels at 4 pixels per mm.
    const double scale =
        own ? frame.document.settings().linetypeScale * pen.linetypeScale * context.scale : frame.how.pixelsPerMm;
    // Dashes just outside the picture may still reach into it with half their width or with their
    // text.
    double margin = std::max(ink.width / 2 + 2, textReachOf(frame.document, pen.linetype) * scale);
    Dashes dashes;
    std::vector<int> marks;
    if (own) {
        for (const Linetype::Element &element : own->elements) {
            // Noted before the length is added, so that the index is the same in `dashes.lengths`
            // and in `own->elements`, where the text is looked up later.
            if (!element.text.isEmpty()) marks.push_back(int(dashes.lengths.size()));
            dashes.lengths.push_back(element.length * scale);
        }
    } else if (pen.linetype >= 1 && pen.linetype <= 4) {
        for (const double length : fixedDashes[pen.linetype - 1])
            dashes.lengths.push_back(length * scale);
    }
    // Also draws a solid line when no lengths were found, as the period is 0 then.
    if (!(dashes.period() >= 3)) // too fine to be seen
        return canvas.stroke(line, ink);

    ink.flat = true;
    // Limits how many dashes are cut outside the picture, however far the texts reach.
    margin = std::min(margin, 100 * dashes.period());
    cutIntoDashes(
        line, dashes, canvas.area().adjusted(-margin, -margin, margin, margin),
        [&](std::span<const QPointF> dash) {
            // A dot has a single point and no direction, so it becomes a level stroke: with a
            // width of 6, from 3 pixels left to 3 pixels right.
            if (dash.size() == 1 && ink.width > 1) { // a dot as long as it is wide
                const QPointF half(ink.width / 2, 0), ends[] = {dash[0] - half, dash[0] + half};
                return canvas.stroke(ends, ink);
            }
            canvas.stroke(dash, ink);
        },
        marks,
        [&](int index, QPointF at, QPointF direction) {
            const Linetype::Element &element = own->elements[index];
            Text sign{element.text, element.offset, element.scale, element.rotation, 1, 0, element.style};
            // If the style has a height, the element's scale is a factor to it; otherwise the
            // scale is itself the height.
            if (const TextStyle *style = frame.document.textStyles().find(element.style); style && style->height > 0)
                sign.height *= style->height;
            DrawContext there = context;
            // The x axis follows the line. The y axis is turned so that it points up on the
            // device, where y counts downwards: for direction (1, 0) it is (0, -1).
            there.toDevice = {direction.x() * scale,
                              direction.y() * scale,
                              direction.y() * scale,
                              -direction.x() * scale,
                              at.x(),
                              at.y()};
            there.scale = scale;
            drawText(sign, pen, there);
        });
}

// Lines with a width of their own in the drawing: filled, with sharp corners where the width stays the same.
void Plotter::drawWide(const Polyline &polyline, const Pen &pen, const DrawContext &context) {
    const std::vector<Vertex> &vertices = polyline.vertices;
    // There is at least one vertex, as drawCurve() has found a wide one.
    const float width = vertices[0].startWidth;
    // Four vertices make three segments, or four when closed. The widths at the last vertex of an
    // open polyline therefore do not count.
    const std::size_t count = vertices.size() - !polyline.closed;
    const bool even = std::all_of(vertices.begin(), vertices.begin() + count,
                                  [&](const Vertex &v) { return v.startWidth == width && v.endWidth == width; });
    const double error = near / context.scale;
    // One stroke for the whole line, so that the canvas joins the segments at the corners. With
    // changing widths each segment is drawn by itself.
    if (even) {
        points.clear();
        for (const Point &p : curves::sample(polyline, error))
            points.push_back(context.pixel(p));
        return canvas.stroke(points, Ink{pen.rgb, width * context.scale, true});
    }
    for (std::size_t i = 0; i < count; ++i) {
        const Vertex &from = vertices[i], &to = vertices[(i + 1) % vertices.size()];
        const std::vector<Point> line = curves::sample(Polyline{{Vertex{from.at, from.bulge}, Vertex{to.at}}}, error);
        // Decided per segment: a thin one is traced in its line type, while its neighbours may
        // still be filled.
        if (std::max(from.startWidth, from.endWidth) * context.scale <= 1) {
            trace(line, pen, context);
            continue;
        }
        double length = 0, covered = 0;
        // The whole length is needed first, because the width changes evenly with the way covered.
        // A segment without length gives no outline.
        for (std::size_t k = 1; k < line.size(); ++k)
            length += distance(line[k - 1], line[k]);
        std::vector<QPointF> left, right;
        for (std::size_t k = 0; k < line.size() && length > 0; ++k) {
            // The direction at a point is that from its neighbour before to the one after; at the
            // two ends the point itself takes the place of the missing one.
            const Point along = line[std::min(k + 1, line.size() - 1)] - line[k > 0 ? k - 1 : 0];
            if (k > 0) covered += distance(line[k - 1], line[k]);
            // Divided by the length of `along`, so that `aside` comes out half a width long. From
            // width 2 to 6, halfway: the width is 4, and `aside` measures 2.
            const double half =
                (from.startWidth + (from.endWidth - from.startWidth) * covered / length) / 2 / engine::length(along);
            const Point aside{-along.y * half, along.x * half};
            left.push_back(context.pixel(line[k] + aside));
            right.push_back(context.pixel(line[k] - aside));
        }
        // Up the left side and back down the right one, so that both make a single ring.
        left.insert(left.end(), right.rbegin(), right.rend());
        canvas.fill(DeviceRings{left}, pen.rgb);
    }
}

} // namespace engine
