// What can be seen and hit of each kind of entity.
#include "document/construction_lines.h"
#include "document/dimension_parts.h"
#include "document/finder.h"
#include "document/point_sign.h"
#include "geometry/curves.h"
#include "render/fonts.h"

namespace engine {
// The figure refers to the curve instead of copying it, so the curve must outlive it.
Figure figureOf(const Shape &curve) {
    Figure figure{curve};
    if (const Rare<Fill> *fill = fillOf(curve); fill && *fill) {
        // A mask counts as filled even without a fill kind. What is filled loses its edge unless
        // the fill asks for an outline.
        figure.filled = (*fill)->kind != Fill::None || (*fill)->mask;
        figure.outline = !figure.filled || (*fill)->outline;
    }
    // The widest vertex counts for the whole length: widths 2 and 6 give a half width of 3
    // everywhere.
    if (const Polyline *polyline = std::get_if<Polyline>(&curve))
        for (const Vertex &v : polyline->vertices)
            figure.halfWidth = std::max({figure.halfWidth, v.startWidth / 2., v.endWidth / 2.});
    return figure;
}

// Each function visits the figures of one kind, until a visit says that it is enough, and gives whether one did.
struct Finder::Figures {
    Finder &finder;
    const Entity &entity;
    const Shape &shape; // the entity's, in its place
    const Where &where;
    const Visit &visit;

    // Takes the kinds without an overload of their own. Figures often refer to temporaries, so a
    // visit must not keep them after it returns.
    bool of(const auto & /*curve*/) const { return visit(figureOf(shape)); }

    bool of(const Text &text) const { return ofText(text); }
    bool of(const MultilineText &text) const { return ofText(text); }
    bool of(const ArcText &text) const {
        // A line through the middle of the letters, as wide as they are high: radius 10 and height
        // 2 give an arc at 11 that covers 10 to 12.
        const Arc middle{text.centre, text.radius + text.height / 2, text.start, text.end};
        return visit({middle, true, false, false, text.height / 2});
    }
    bool of(const AttributeDefinition &definition) const {
        Text tag = definition.attribute->text;
        tag.string = definition.attribute->tag;
        return ofText(tag);
    }

    bool of(const Hatch &hatch) const {
        const bool filled = hatch.fill->kind != Fill::None || hatch.fill->mask;
        const bool outlined = !filled || hatch.fill->outline;
        const auto visitEdge = [&](const Loop &loop) {
            return visit({Polyline{loop.vertices, true, loop.smooth}, outlined});
        };
        // The loops come first, each as a closed edge, and the area last. The area is the hatch
        // itself and not its loops, so that cut-outs are still known to whoever tests it.
        return std::ranges::any_of(hatch.loops, visitEdge) || visit({shape, false, filled});
    }

    bool of(const ImageReference &image) const {
        const Image *file = finder.document.images().find(image.image);
        if (!file) return false;
        std::vector<Point> corners = outlineOf(image, *file);
        std::ranges::transform(corners, corners.begin(), imageTransform(image, *file));
        return visit({curves::ring(corners), true, true});
    }

    bool of(const PointMark &mark) const {
        // The bare position comes first, so that a mark can be found even where its sign has no
        // size.
        if (visit({Line{mark.position, mark.position}})) return true;
        const Settings &settings = finder.document.settings();
        const double size = signSize(settings, mark, where.unitsPerMm);
        // Signs are drawn around the origin in units of their size: with size 2 at (5, 5), the
        // point (1, 0) lands on (7, 5).
        return size > 0 && std::ranges::any_of(pointSign(settings, mark), [&](std::vector<Point> line) {
                   for (Point &point : line)
                       point = mark.position + point * size;
                   return line.size() > 1 && visit({curves::path(line)});
               });
    }

    bool of(const Viewport &viewport) const { return visit({curves::ring(viewport.box().corners())}); }

    bool of(const Foreign &foreign) const {
        // Only the part within the region can be given as a figure; without a region there is
        // none, and a box made from the figures stays empty.
        if (isEndless(foreign)) return !where.region.empty() && visit({partOf(foreign, where.region)});
        return std::ranges::any_of(foreign.lines, [&](const auto &line) { return visit({curves::path(line)}); });
    }

    bool of(const Dimension &) const {
        // An arrow's block may hold a dimension with the same arrow, which would never end.
        if (where.inArrow) return false;
        Where inner = where;
        inner.inArrow = true;
        return std::ranges::any_of(dimensionParts(finder.document, entity),
                                   [&](const Entity &part) { return finder.figures(part, inner, visit); });
    }

    bool of(const Insert &insert) const {
        constexpr int mostLookedAt = 200'000; // blocks within blocks may hold any number of entities
        const Document &document = finder.document;
        const LayerId zero = document.layers().at(0).id;
        for (const Attribute &attribute : insert.attributes) {
            // With the insert's layer off, attributes on layer zero go with it, and others need a
            // shown layer of their own.
            if (where.layerOff && (attribute.layer == zero || !finder.shown({.layer = attribute.layer}))) continue;
            const Shape text = attribute.text;
            // Attributes lie in the space of the insert, not of its block, so they are moved by
            // where.by alone.
            if (!attribute.hidden && ofText(std::get<Text>(where.by ? curves::transformed(text, *where.by) : text)))
                return true;
        }
        const Block *block = document.blocks().find(insert.block);
        if (!block) return false;
        int looked = 0;
        Where inner = where;
        // The outermost insert owns the counter and nested ones share it, so the limit holds for
        // the whole tree and not for each level.
        if (!inner.looked) inner.looked = &looked;
        // The insert's own placing comes first, then that of the inserts around it. So by leads
        // all the way out, and region and unitsPerMm can be handed on unchanged.
        const Transform by = where.by.value_or(Transform{}) * insertTransform(insert, block->base);
        inner.by = by;
        const auto visitPart = [&](const Entity &part) {
            if (++*inner.looked > mostLookedAt || part.kind() == Kind::AttributeDefinition) return false;
            const bool likeInsert = part.layer == zero; // shown as the insert's layer is
            const bool hidden = document.hidden(part.id), isInsert = part.kind() == Kind::Insert;
            // A nested insert on layer zero takes over that the layer is off; one on another layer
            // goes by its own.
            inner.layerOff = likeInsert ? where.layerOff && isInsert && !hidden : finder.showsPartsAlone(part);
            const bool shown = likeInsert ? !where.layerOff && !hidden : finder.shown(part);
            return (shown || inner.layerOff) && finder.figures(part, inner, visit);
        };
        const std::vector<EntityPtr> &parts = document.entities(block->space);
        if (parts.size() < 32 || where.region.empty())
            return std::ranges::any_of(parts, [&](const EntityPtr &part) { return visitPart(*part); });
        // The index of the block works in the block's own units: at 10 units per mm and a scaling
        // of 2, it is asked with 5. The lower limit keeps a scaling of zero from dividing by zero.
        const Box region = by.inverse()(where.region);
        const double unitsPerMm = where.unitsPerMm / std::max(by.scaling(), 1e-300);
        return std::ranges::any_of(finder.near(block->space, region, unitsPerMm),
                                   [&](const Near &near) { return visitPart(*near.entity); });
    }

private:
    bool ofText(const auto &text) const {
        return visit({curves::ring(fonts::corners(finder.document, text, where.unitsPerMm)), true, false, true});
    }
};

bool Finder::figures(const Entity &entity, const Where &where, const Visit &visit) {
    const bool inParts = entity.kind() == Kind::Insert || entity.kind() == Kind::Dimension; // each moved by itself
    std::optional<Shape> moved;
    // Inserts and dimensions hand the transform on to their parts, which would otherwise be moved
    // twice. The moved shape lives until the visits are over.
    if (where.by && !inParts) moved = curves::transformed(entity.shape, *where.by);
    const Shape &shape = moved ? *moved : entity.shape;
    const Figures figures{*this, entity, shape, where, visit};
    return std::visit([&](const auto &whole) { return figures.of(whole); }, shape);
}

} // namespace engine
