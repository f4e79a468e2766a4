// The pieces that EXPLODE leaves of an entity.
#include "document/construction_lines.h"
#include "document/dimension_parts.h"
#include "document/editing.h"
#include "geometry/curves.h"
#include "render/fonts.h"

namespace engine::editing {
namespace {

// Colour, line type and weight "by block" are those of the insert, and so is the layer of what lies on "0". On a layer
// of its own a part keeps what the insert had from the insert's layer.
void resolve(const Document &document, Entity &part, const Entity &insert) {
    // This has to come first: the next line compares the layer the part ends up on with the
    // insert's. A part from layer "0" thus finds no other layer and copies a "by layer" of the
    // insert as it stands, since both now mean the same layer.
    if (part.layer == document.layers().at(0).id) part.layer = insert.layer;
    const Layer *other = part.layer == insert.layer ? nullptr : document.layers().find(insert.layer);
    const auto take = [&](auto value, auto byBlock, auto byLayer, auto ofLayer) {
        // For a part on its own layer "by layer" would mean the wrong layer, so the layer's value
        // is written out. An insert coloured by layer on a red layer gives such a part red itself,
        // while an insert coloured green gives it green.
        if (part.*value == byBlock) part.*value = other && insert.*value == byLayer ? other->*ofLayer : insert.*value;
    };
    take(&Entity::color, colorByBlock, colorByLayer, &Layer::color);
    take(&Entity::linetype, linetypeByBlock, linetypeByLayer, &Layer::linetype);
    take(&Entity::weight, weightByBlock, weightByLayer, &Layer::weight);
}

// Scaled unevenly, a turned insert would lean over: no insert can say that, its parts can.
bool leans(const Insert &insert, const Transform &by) {
    // The insert's two axes, at right angles before, are sent through the transform. Turned by 45°
    // and stretched to twice the width they become (1.41, 0.71) and (-1.41, 0.71), whose product
    // is -1.5: it leans. Turned by 0° or 90° the product stays 0.
    const Point x = by.direction(polar({}, insert.rotation, 1)),
                y = by.direction(polar({}, insert.rotation + pi / 2, 1));
    // Measured against both lengths, so that the outcome does not depend on how large the scale
    // is.
    return std::abs(dot(x, y)) > 1e-9 * length(x) * length(y);
}

// A dimension goes on saying what it said in the block.
void preserveMeasure(const Document &document, const Dimension &before, Dimension &after) {
    if (before.kind == Dimension::Angular || before.kind == Dimension::AngularLines) return;
    // A dimension that measured 10 and measures 20 after being placed at double scale gets its
    // factor multiplied by 10 / 20, so its text still shows the old value. The factor goes into
    // the dimension's own details, leaving the style to others that use it.
    const double was = measurement(before), is = measurement(after);
    if (is > 0 && std::abs(was - is) > 1e-9 * is)
        after.own.edit(
            [&](DimensionDetails &own) { own.scaleFactor = styleOf(document, before).scaleFactor * was / is; });
}

// Appends the parts of an insert to those already found. The transform leads from the space the
// insert lies in to the one where the parts shall lie, so it grows with each level of nesting. An
// insert whose block is not found adds nothing, not even its attributes.
void addInsert(const Document &document, const Entity &entity, const Transform &by, std::vector<Entity> &parts) {
    const Insert &insert = *entity.as<Insert>();
    const Block *block = document.blocks().find(insert.block);
    if (!block) return;
    const Transform place = by * insertTransform(insert, block->base);
    for (const EntityPtr &inner : document.entities(block->space)) {
        if (inner->kind() == Kind::AttributeDefinition) continue; // the insert has its own
        Entity part = *inner;
        // Done before going deeper, because the resolved part is the insert whose values the next
        // level inherits.
        resolve(document, part, entity);
        if (const Insert *nested = part.as<Insert>(); nested && leans(*nested, place))
            addInsert(document, part, place, parts);
        else
            parts.push_back(transformed(part, place));
        // A nested insert is no dimension, so the last part is looked at only after the other
        // branch has just appended it.
        if (const Dimension *dimension = part.as<Dimension>())
            preserveMeasure(document, *dimension, *parts.back().as<Dimension>());
    }
    // Attributes already stand in the insert's own surroundings, not in the block's, so they are
    // moved by the outer transform alone. Hidden and empty ones leave nothing behind.
    for (const Attribute &attribute : insert.attributes)
        if (!attribute.hidden && !attribute.text.string.isEmpty()) {
            // Starting from a copy of the insert gives the text its line type and weight, and its
            // layer where the attribute names none.
            Entity part = entity;
            part.id = {};
            part.extras = {};
            part.color = attribute.color;
            if (attribute.layer) part.layer = attribute.layer;
            part.shape = attribute.text;
            resolve(document, part, entity);
            parts.push_back(transformed(part, by));
        }
}

// The lines of a text, each where it stood.
std::vector<Shape> linesOf(const Document &document, const MultilineText &text) {
    if (text.text.fixedHeight != 0) return {}; // they would part at another scale
    const std::vector<QString> lines = fonts::lines(document, text);
    const double pitch =
        fonts::linePitch * (text.lineSpacing > 0 ? text.lineSpacing : 1) * fonts::height(document, text.text);
    const VAlign align = text.text.vertical;
    // The share of the other lines that stands above the anchor.
    const double above = align == VAlign::Bottom ? 1 : align == VAlign::Middle ? 0.5 : 0;
    const TextStyle *style = document.textStyles().find(text.text.style);
    std::vector<Shape> parts;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        // An empty line makes no text but still counts in the index, so the gap it left stays.
        if (lines[i].isEmpty()) continue;
        Text line = text.text;
        line.string = lines[i];
        if (style && style->widthFactor > 0) line.widthFactor = static_cast<float>(style->widthFactor);
        // With three lines anchored in the middle the offsets are +1, 0 and -1 pitch; at the
        // bottom they are 2, 1 and 0, otherwise 0, -1 and -2. They run at right angles to the
        // text's direction, so turned text keeps its lines in place.
        const double up = pitch * (above * static_cast<double>(lines.size() - 1) - static_cast<double>(i));
        line.position = polar(line.position, line.rotation + pi / 2, up);
        parts.push_back(line);
    }
    return parts;
}

// A closed figure without its fill; a smooth curve as a polyline; a polyline or a rectangle as lines and arcs.
std::vector<Shape> piecesOf(const Shape &curve) {
    const Polyline *polyline = std::get_if<Polyline>(&curve);
    if ((polyline && !polyline->smooth) || std::holds_alternative<Rectangle>(curve)) return curves::pieces(curve);
    if (polyline) {
        const Box extent = curves::box(curve);
        // The fineness follows the larger side: a curve 200 wide and 50 high is sampled with 0.02.
        Polyline plain = curves::path(curves::sample(curve, 1e-4 * std::max(extent.width(), extent.height())));
        plain.closed = curves::isClosed(curve);
        // The closed flag already draws the edge back to the start, so the last sampled point is
        // not kept as a second start.
        if (plain.closed && plain.vertices.size() > 1) plain.vertices.pop_back();
        return plain.vertices.size() > 1 ? std::vector<Shape>{plain} : std::vector<Shape>{};
    }
    Shape empty = curve;
    Rare<Fill> *fill = fillOf(empty);
    // Without a fill to take away there is nothing to leave, and the empty list tells explode to
    // keep the entity. A filled circle therefore explodes once, into its outline, and not again.
    if (!fill || !*fill) return {};
    fill->clear();
    return {empty};
}

// An empty list means that the shape can't be taken apart. Hatches leave the outlines of their
// loops as closed polylines, and foreign shapes leave their lines unless they are endless.
std::vector<Shape> shapesOf(const Document &document, const Shape &shape) {
    if (curves::isCurve(shape)) return piecesOf(shape);
    if (const MultilineText *text = std::get_if<MultilineText>(&shape)) return linesOf(document, *text);
    std::vector<Shape> parts;
    if (const Hatch *hatch = std::get_if<Hatch>(&shape))
        for (const Loop &loop : hatch->loops)
            parts.push_back(Polyline{loop.vertices, true, loop.smooth});
    if (const Foreign *foreign = std::get_if<Foreign>(&shape); foreign && !isEndless(*foreign))
        for (const std::vector<Point> &line : foreign->lines)
            parts.push_back(curves::path(line));
    return parts;
}

} // namespace

std::vector<Entity> parts(const Document &document, const Entity &entity) {
    if (entity.kind() == Kind::Dimension) return dimensionParts(document, entity);
    std::vector<Entity> all;
    if (entity.kind() == Kind::Insert) {
        addInsert(document, entity, {}, all);
        return all;
    }
    const auto add = [&](Shape shape, Color color) {
        // The copy carries over layer, line type and weight; the cleared id keeps the part from
        // passing for the entity it came from.
        Entity &part = all.emplace_back(entity);
        part.id = {};
        part.shape = std::move(shape);
        part.color = color;
    };
    const auto *lines = entity.as<MultilineText>();
    if (lines && lines->looks && lines->text.fixedHeight == 0) {
        // Pieces with a colour of their own keep it, the others take that of the whole text.
        for (auto &[text, color] : fonts::pieces(document, *lines))
            add(std::move(text), color ? color : entity.color);
        return all;
    }
    for (Shape &shape : shapesOf(document, entity.shape))
        add(std::move(shape), entity.color);
    return all;
}

// Replaces an entity by its parts in the same space and returns their ids. An unknown id, or an
// entity without parts, gives an empty list and leaves the document and its undo steps as they
// were.
Ids explode(Document &document, Id id) {
    const EntityPtr entity = document.find(id);
    if (!entity) return {};
    std::vector<Entity> left = parts(document, *entity);
    if (left.empty()) return {};
    Undo step(document);
    // Asked before the removal, while the document still knows where the entity lies.
    const SpaceId space = document.spaceOf(id);
    document.remove(id);
    Ids ids = document.addCopies(std::move(left), space);
    step.commit();
    return ids;
}

} // namespace engine::editing
