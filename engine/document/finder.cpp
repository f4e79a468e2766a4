/*
 * Works out boxes of entities and finds those near a region, keeping what it learned until a
 * change is reported. The bounds of an insert come from the outline of its block, and the index of
 * a space is built from the bounds of its entities; both are made when first needed. Reported
 * changes are only noted. followBlocks later turns changed blocks into dropped outlines and
 * changed entities, and index then applies these. This is why bounds and index call followBlocks
 * before they read anything kept.
 */
#include "document/finder.h"

#include "document/construction_lines.h"
#include "document/dimension_parts.h"
#include "document/inside.h"
#include "document/point_sign.h"
#include "geometry/curves.h"
#include "render/fonts.h"

#include <boost/geometry.hpp>
#include <boost/geometry/geometries/point_xy.hpp>

namespace engine {
namespace {

// Only x and y go in, so heights are lost. The ring is closed, so its first point comes again at
// the end, which boxes do not notice.
std::vector<Point> hullOf(const std::vector<Point> &points) {
    using XY = boost::geometry::model::d2::point_xy<double>;
    boost::geometry::model::multi_point<XY> all;
    for (const Point &p : points)
        all.emplace_back(p.x, p.y);
    boost::geometry::model::polygon<XY> hull;
    boost::geometry::convex_hull(all, hull);
    std::vector<Point> result;
    for (const XY &p : hull.outer())
        result.push_back({p.x(), p.y()});
    return result;
}

} // namespace

// An entity whose layer is not found counts as shown unless it is hidden itself.
bool Finder::shown(const Entity &entity) const {
    const Layer *layer = document.layers().find(entity.layer);
    return !(layer && (layer->frozen || layer->off)) && !document.hidden(entity.id);
}

// Off and frozen differ here: an insert on a frozen layer takes all its parts with it, while one
// on a layer that is merely off leaves those on other layers.
bool Finder::showsPartsAlone(const Entity &entity) const {
    const Layer *layer = entity.kind() == Kind::Insert ? document.layers().find(entity.layer) : nullptr;
    return layer && layer->off && !layer->frozen && !document.hidden(entity.id);
}

// ---- Boxes

Box Finder::box(const Entity &entity, const Where &where) {
    const auto boxOf = [](const Figure &figure) { return curves::box(figure.shape).grown(figure.halfWidth); };
    // A curve is measured where it lies, without regard to where; the callers here give no
    // transform.
    if (curves::isCurve(entity.shape)) return boxOf(figureOf(entity.shape));
    Box box;
    figures(entity, where, [&](const Figure &figure) {
        box.add(boxOf(figure));
        // Never enough, so that every figure is added.
        return false;
    });
    return box;
}

// The box is taken without a scale. What depends on the scale goes into reach, measured at one
// unit per mm; a reach of 0 tells that the box holds at any scale.
Bounds Finder::bounds(const Entity &entity) {
    followBlocks();
    if (curves::isCurve(entity.shape)) return {box(entity, Where{})};
    Bounds bounds;
    const auto reach = [&](const auto &whole, const Text &text) {
        if (text.fixedHeight != 0)
            for (const Point corner : fonts::corners(document, whole, 1))
                bounds.reach = std::max(bounds.reach, distance(text.position, corner));
    };
    if (const Text *text = entity.as<Text>()) reach(*text, *text);
    if (const MultilineText *text = entity.as<MultilineText>()) reach(*text, text->text);
    if (const PointMark *mark = entity.as<PointMark>()) {
        const Settings &settings = document.settings();
        if (mark->fixedSize != 0 || settings.pointSize <= 0) bounds.reach = 1.5 * signSize(settings, *mark, 1);
    }
    if (const Insert *insert = entity.as<Insert>()) {
        const Outline &block = outline(insert->block);
        const Block *record = document.blocks().find(insert->block);
        const Transform place = insertTransform(*insert, record ? record->base : Point{});
        // Under quarter turns and mirroring the block's box stays upright and can be moved as it
        // is. Otherwise the hull is moved point by point, since a turned box is too large: that of
        // a circle of radius 1, turned by 45 degrees, would reach 1.41 instead of 1. The tolerance
        // goes with the size, as sines and cosines of quarter turns are not exactly zero.
        const double size = std::abs(place.a) + std::abs(place.b), small = 1e-12 * size;
        const bool square =
            std::abs(place.b) + std::abs(place.c) < small || std::abs(place.a) + std::abs(place.d) < small;
        if (square)
            bounds.box = place(block.box);
        else
            for (const Point &p : block.hull)
                bounds.box.add(place(p));
        // An insert of an empty or unknown block still has a place where it can be found.
        if (bounds.box.empty()) bounds.box.add(insert->position);
        bounds.reach = block.reach;
        for (const Attribute &attribute : insert->attributes)
            if (!attribute.hidden) {
                reach(attribute.text, attribute.text);
                for (const Point corner : fonts::corners(document, attribute.text))
                    bounds.box.add(corner);
            }
        return bounds;
    }
    if (const Foreign *foreign = entity.as<Foreign>()) bounds.endless = isEndless(*foreign);
    bounds.box = box(entity, Where{});
    return bounds;
}

const Finder::Outline &Finder::outline(BlockId id) {
    if (const auto known = outlines.find(id); known != outlines.end()) return known->second;
    // The map keeps this reference good while the calls below add outlines of other blocks; a
    // container that moves its elements would not.
    Outline &outline = outlines[id]; // empty while it is made: an arrow may hold a dimension with the same arrow
    const Block *block = document.blocks().find(id);
    if (!block) return outline;
    Bounds all;
    std::vector<Point> points;
    for (const EntityPtr &entity : document.entities(block->space)) {
        if (entity->kind() == Kind::AttributeDefinition) continue;
        const Bounds own = bounds(*entity);
        all.box.add(own.box);
        all.reach = std::max(all.reach, own.reach);
        if (const Insert *insert = entity->as<Insert>()) {
            const Block *inner = document.blocks().find(insert->block);
            const Transform place = insertTransform(*insert, inner ? inner->base : Point{});
            // The hull of a nested block stands for all its entities, so deep nesting does not
            // multiply the points.
            for (const Point &p : this->outline(insert->block).hull)
                points.push_back(place(p));
        } else {
            // Relative to the entity's size: one 50 wide is sampled to within 0.005.
            const double error = 1e-4 * std::max(own.box.width(), own.box.height());
            figures(*entity, {}, [&](const Figure &figure) {
                const std::vector<Point> curve = curves::sample(figure.shape, error);
                points.insert(points.end(), curve.begin(), curve.end());
                return false;
            });
        }
    }
    // Sets the inherited bounds alone; the hull follows.
    static_cast<Bounds &>(outline) = all;
    outline.hull = hullOf(points);
    return outline;
}

Box Finder::box(const Entity &entity, double unitsPerMm) {
    const Bounds found = bounds(entity);
    // Only what has a reach must be measured again at the scale asked for.
    if (found.reach == 0 || unitsPerMm <= 0) return found.box;
    return box(entity, Where{.unitsPerMm = unitsPerMm});
}

Box Finder::extents(SpaceId space, double unitsPerMm, double rotation) {
    Box extents;
    const auto shownOf = [&](const Entity &entity) {
        if (showsPartsAlone(entity)) return box(entity, Where{.unitsPerMm = unitsPerMm, .layerOff = true});
        return shown(entity) ? box(entity, unitsPerMm) : Box();
    };
    if (rotation != 0) { // the index knows upright boxes alone
        const Transform turn = Transform::rotate({}, rotation);
        for (const EntityPtr &entity : document.entities(space)) {
            // A copy is turned, so the document stays as it is. It keeps its id and layer, by
            // which it is judged as shown or not.
            Entity turned = *entity;
            turned.shape = curves::transformed(entity->shape, turn);
            extents.add(shownOf(turned));
        }
        return extents;
    }
    index(space).beyond(extents, unitsPerMm, [&](Id id) {
        Box own = shownOf(document[id]);
        own.min.z = own.max.z = 0;
        extents.add(own);
    });
    return extents;
}

// Gives candidates by their bounds, regardless of layers and filters; callers test them further
// and sort by order if they need to.
std::vector<Finder::Near> Finder::near(SpaceId space, const Box &region, double unitsPerMm) {
    std::vector<Near> found;
    index(space).near(region, unitsPerMm, [&](Id id, bool inside) {
        const StoredEntity &stored = *content.entities.find(id);
        found.push_back({stored.entity.get(), stored.order, inside});
    });
    return found;
}

// ---- Indices

void Finder::changed(Id id, SpaceId space) {
    // A space without an index needs no note, as building it will read all its entities.
    if (const auto found = indices.find(space.value); found != indices.end()) found->second.changed.push_back(id);
}

void Finder::forget() {
    indices.clear();
    outlines.clear();
    changedBlocks.clear();
}

// The inserts of blocks that changed are no longer where they were, nor dimensions with such arrows.
void Finder::followBlocks() {
    if (changedBlocks.empty()) return;
    // Emptied at once, so that later calls return early until another block changes.
    std::set<BlockId> blocks = std::exchange(changedBlocks, {});
    const auto shows = [&](const Entity &entity) {
        if (const Insert *insert = entity.as<Insert>()) return blocks.contains(insert->block);
        const Dimension *dimension = entity.as<Dimension>();
        return dimension && blocks.contains(document.blocks().id(arrowOf(document, *dimension)));
    };
    // The counts of inserted blocks and dimensions spare a walk through the entities of most
    // spaces that show none of the blocks.
    const auto showsOne = [&](const Space &in) {
        return std::any_of(in.inserted.begin(), in.inserted.end(),
                           [&](const auto &inserted) { return blocks.contains(inserted.first); }) ||
               (in.dimensions > 0 && std::any_of(in.order.entities().begin(), in.order.entities().end(),
                                                 [&](const EntityPtr &entity) { return shows(*entity); }));
    };
    // Blocks that show a changed block have changed too. If A is in B and B in C, a change of A
    // adds B and then C; rounds go on until one adds nothing, so the order of the spaces does not
    // matter.
    for (std::size_t before = 0; before != blocks.size();) {
        before = blocks.size();
        for (const auto &[id, space] : content.spaces)
            if (space.definition && !blocks.contains(space.definition) && showsOne(space))
                blocks.insert(space.definition);
    }
    for (const BlockId block : blocks)
        outlines.erase(block);
    // Only spaces that already have an index are marked, with just the entities that show one of
    // the blocks.
    for (auto &[id, index] : indices)
        if (const auto space = content.spaces.find(id); space != content.spaces.end() && showsOne(space->second))
            for (const EntityPtr &entity : space->second.order.entities())
                if (shows(*entity)) index.changed.push_back(entity->id);
}

const Finder::Index &Finder::index(SpaceId space) {
    followBlocks();
    const auto [found, isNew] = indices.try_emplace(space.value);
    Index &index = found->second;
    // Counts since the last build, to tell when one is due: with 32000 entities, that is at more
    // than 2000 changes at once or more than 9000 in all.
    index.changes += index.changed.size();
    const auto own = content.spaces.find(space.value);
    const std::size_t all = own == content.spaces.end() ? 0 : own->second.order.aboutAsMany();
    // Many at once are sooner packed anew by all cores, many in all lie less well than when they are.
    if (isNew || index.changed.size() > 1000 + all / 32 || index.changes > 1000 + all / 4) {
        // Worked out now: several threads will look at them.
        for (const auto &[id, any] : content.spaces)
            any.order.entities();
        // Outlines are made here by one thread, since bounds would otherwise add them to the map
        // while others read it.
        if (own != content.spaces.end())
            for (const auto &[block, count] : own->second.inserted)
                outline(block);
        // Also drops the noted changes and their count, which a build from all entities covers.
        index = {};
        index.build(document.entities(space), [&](const Entity &entity) { return bounds(entity); });
    }
    // An entity that has left the space is set to empty bounds, and is not looked up, as it may be
    // gone from the document.
    for (const Id id : std::exchange(index.changed, {}))
        index.set(id, document.spaceOf(id) == space ? bounds(document[id]) : Bounds{});
    return index;
}

} // namespace engine
