/*
 * Follows a document from picture to picture so that drawing need not work everything out again.
 * update() compares the draw order of a space with the state last seen; where it differs,
 * List::follow() lines the kept entries up with the new order, and only entities that are new or
 * changed are looked at again, unless styles changed. Entities, keys, bounds and looks are
 * parallel vectors with one index. rings() and parts() fill a cache under locks and may be called
 * by several threads, whereas update() must run before them and alone.
 */
#include "render/scene.h"
#include "document/dimension_parts.h"
#include "document/draw_order.h"
#include "document/references.h"
#include "document/spatial_index.h"
#include "render/text_run.h"

#include <QtConcurrent>
#include <algorithm>

namespace engine {

namespace {

constexpr std::size_t lot = 1 << 14; // entities that one thread looks at in one go

// Gives whether they differed.
template <class Record>
bool copyChanged(std::vector<Record> &kept, const Table<Record> &table) {
    bool same = int(kept.size()) == table.count();
    for (int i = 0; same && i < table.count(); ++i)
        same = kept[i] == table.at(i);
    if (same) return false;
    kept.clear();
    for (const Record &record : table)
        kept.push_back(record);
    return true;
}

} // namespace

Scene::RoundedBox Scene::List::around(const Box &b) const {
    // The origin comes off before rounding: near 5,000,000 a float has steps of 0.5, while close
    // to the origin the same box keeps its detail.
    return {float(b.min.x - origin.x), float(b.min.y - origin.y), float(b.max.x - origin.x), float(b.max.y - origin.y)};
}

const Scene::List &Scene::list(SpaceId space) const {
    static const List nothing;
    const auto found = lists.find(space.value);
    return found == lists.end() ? nothing : found->second;
}

const Scene::List &Scene::list(BlockId block) const {
    const auto found = blocks.find(block.value);
    return list(found == blocks.end() ? SpaceId{} : found->second.space);
}

void Scene::update(SpaceId shown) {
    // A single | makes both copies happen; || would leave the second stale when the first had
    // changed.
    const bool styles =
        copyChanged(textStyles, document.textStyles()) | copyChanged(dimensionStyles, document.dimensionStyles());
    if (styles)
        for (Shelf &shelf : shelves)
            shelf.kept.clear();
    bool otherInserts = false; // than before; a new block has none yet
    for (const Block &block : document.blocks()) {
        const auto [known, isNew] = blocks.try_emplace(block.id.value);
        const BlockOrigin now{block.space, block.base}, before = std::exchange(known->second, now);
        // follow() stands first so that it runs for new blocks too. Where a known block's
        // contents, space or base point changed, the boxes of its inserts no longer hold.
        otherInserts |= (follow(block.space, styles) || before != now) && !isNew;
    }
    if (otherInserts)
        for (auto &[space, list] : lists) {
            // An insert's entity stays the same when its block changes, so List::follow() would
            // not report it. Hence the inserts in all lists are located anew, and the groups made
            // from their boxes as well.
            for (std::size_t i = 0; i < list.entities.size(); ++i) {
                prefetchNext(list.entities, i);
                if (list.entities[i]->as<Insert>()) list.fixed = std::max(list.fixed, locate(list, i));
            }
            list.group();
        }
    if (shown) follow(document.model(), styles); // it is seen in viewports
    if (shown && shown != document.model()) follow(shown, styles);
}

double Scene::locate(List &list, std::size_t i) const {
    engine::Bounds found = document.bounds(*list.entities[i]);
    if (const auto *text = list.entities[i]->as<ArcText>()) // its letters are not held to the arc
        for (const fonts::Run &run : fonts::runs(document, *text))
            for (const Point corner : {Point{0, -0.5}, {run.width, -0.5}, {run.width, 1.5}, {0, 1.5}})
                found.box.add(run.toDrawing(corner));
    constexpr float far = 1e30f; // construction lines have none
    // An entity without a box gets one so large that it meets any ordinary view and is not passed
    // over.
    list.bounds[i] = found.box.empty() ? RoundedBox{-far, -far, far, far} : list.around(found.box);
    return found.reach;
}

double textReachOf(const Document &document, LinetypeCode code) {
    double reach = 0;
    if (const Linetype *type = document.linetypes().find(ownLinetype(code)))
        for (const Linetype::Element &element : type->elements)
            if (!element.text.isEmpty()) {
                const TextStyle *style = document.textStyles().find(element.style);
                const double height = element.scale * (style && style->height > 0 ? style->height : 1);
                // A generous estimate: one height per character and two more, plus the offset.
                // Scale 0.5 with a style height of 2 makes a height of 1, so three characters at
                // an offset of 1 reach 1 * (2 + 3) + 1 = 6.
                reach = std::max(reach, height * (2 + double(element.text.size())) + length(element.offset));
            }
    return reach;
}

Scene::Look Scene::lookOf(const Entity &entity) {
    const Rare<Fill> *fill = fillOf(entity.shape);
    const Text *text = entity.as<Text>();
    const Line *line = entity.as<Line>();
    const bool plain = entity.linetype == Look::linetype && entity.linetypeScale == Look::linetypeScale &&
                       entity.weight == Look::weight &&
                       (line || (fill && !(*fill)->mask) || (text && !text->fixedHeight));
    // The box alone does not tell a line's direction, so the flags keep it: from (5, 0) to (0, 3)
    // sets fromRight but not fromTop, that is from the lower right corner to the upper left.
    return {entity.id,
            entity.layer,
            entity.color,
            plain,
            plain && line,
            line && line->start.x > line->end.x,
            line && line->start.y > line->end.y};
}

namespace {

// Moves values to the places that they have now: `before` holds where each value from `first` on was, or `isNew`.
constexpr std::size_t isNew = -1;
template <class Value>
void rearrange(std::vector<Value> &values, std::size_t first, const std::vector<std::size_t> &before) {
    // Goes through a second vector because old and new places overlap. Values before `first` stay
    // where they are; later ones whose place is not in `before` are dropped.
    std::vector<Value> moved;
    moved.reserve(before.size());
    for (const std::size_t place : before)
        moved.push_back(place == isNew ? Value() : std::move(values[place]));
    values.resize(first);
    values.insert(values.end(), std::make_move_iterator(moved.begin()), std::make_move_iterator(moved.end()));
}

} // namespace

// Gives the places of entities that are new or were changed. All others keep what is known of them.
std::vector<std::size_t> Scene::List::follow(const DrawOrder &order) {
    const std::vector<EntityPtr> &now = order.entities();
    // Both key lists must ascend, as they are merged in one pass from the first difference on.
    // Kept keys 1, 2, 3, 4 and new ones 1, 3, 4, 5 give `first` = 1 and `before` = {2, 3, isNew}:
    // the entry of key 2 falls out and that of key 5 starts empty.
    const auto differ = std::ranges::mismatch(keys, order.keys());
    if (differ.in2 != order.keys().end() || differ.in1 != keys.end()) {
        std::vector<std::size_t> before;
        auto was = differ.in1;
        for (auto key = differ.in2; key != order.keys().end(); ++key) {
            while (was != keys.end() && *was < *key)
                ++was;
            before.push_back(was != keys.end() && *was == *key ? std::size_t(was - keys.begin()) : isNew);
        }
        const auto first = std::size_t(differ.in1 - keys.begin());
        rearrange(entities, first, before);
        rearrange(bounds, first, before);
        rearrange(looks, first, before);
        keys.resize(first);
        keys.insert(keys.end(), differ.in2, order.keys().end());
    }
    std::vector<std::size_t> changed;
    // An entity counts as changed when its pointer is another one. The list still holds the old
    // pointer, so that address cannot have been used again meanwhile; a new place holds null and
    // differs as well.
    for (std::size_t i = 0; i < now.size(); ++i)
        if (entities[i] != now[i]) changed.push_back(i);
    return changed;
}

// Gives whether anything changed in that space.
bool Scene::follow(SpaceId space, bool stylesChanged) {
    List &list = lists[space.value];
    const DrawOrder &order = document.order(space);
    if (!stylesChanged && list.state == order.state()) return false;
    const std::vector<EntityPtr> &now = order.entities();
    // An empty list, or any list after a change of styles, starts afresh. The origin chosen here
    // then stays put while entities come and go, since the kept bounds are relative to it.
    if (list.entities.empty() || stylesChanged) {
        list = {};
        for (std::size_t i = 0; i < now.size() && list.origin == Point{}; ++i)
            if (const Box box = document.box(*now[i]); !box.empty()) list.origin = box.min;
    }
    list.state = order.state();

    std::vector<std::size_t> changed = list.follow(order);
    std::mutex access; // to what all entities have in common
    // Threads write to different places of vectors that List::follow() has already brought to full
    // size, so they need no lock there. Each lot collects its own maxima and merges them once at
    // its end.
    const auto look = [&](std::span<const std::size_t> places) {
        double fixed = 0, reach = 0;
        for (const std::size_t i : places) {
            prefetchNext(now, i);
            list.entities[i] = now[i];
            list.looks[i] = lookOf(*now[i]);
            fixed = std::max(fixed, locate(list, i));
            if (ownLinetype(now[i]->linetype))
                reach = std::max(reach, now[i]->linetypeScale * textReachOf(document, now[i]->linetype));
        }
        const std::lock_guard alone(access);
        list.fixed = std::max(list.fixed, fixed);
        linetypeTextReach = std::max(linetypeTextReach, reach);
    };
    if (changed.size() <= lot) {
        look(changed);
    } else {
        // The document works these out when it is first asked, which several threads must not do at once.
        for (const Block &block : document.blocks()) {
            document.entities(block.space);
            document.box(Entity{.shape = Insert{block.id}});
        }
        // For example, 40,000 changed entities make lots of 16,384, 16,384 and 7,232.
        std::vector<std::span<const std::size_t>> lots;
        for (std::size_t from = 0; from < changed.size(); from += lot)
            lots.push_back(std::span(changed).subspan(from, std::min(lot, changed.size() - from)));
        QtConcurrent::blockingMap(lots, look);
    }
    list.group();
    // Geometry of removed entities is let go, one shelf at a time.
    std::erase_if(shelves[cleaned++ % shelves.size()].kept,
                  [](const auto &entry) { return entry.second.entity.use_count() == 1; });
    return true;
}

void Scene::List::group() {
    groups.clear();
    // For example, 150 entities make groups of 64, 64 and 22. Has to run again after any change to
    // bounds, or whole groups would be judged by old boxes.
    for (std::size_t first = 0; first < bounds.size(); first += groupSize) {
        RoundedBox all = bounds[first];
        for (const RoundedBox &b : std::span(bounds).subspan(first, std::min(groupSize, bounds.size() - first)))
            all = {std::min(all.left, b.left), std::min(all.bottom, b.bottom), std::max(all.right, b.right),
                   std::max(all.top, b.top)};
        groups.push_back(all);
    }
}

Box Scene::List::box() const {
    Box box;
    // Relies on group() having run; adding the origin leads back to drawing coordinates.
    for (const RoundedBox &all : groups)
        if (all.left <= all.right)
            box.add(Box(origin + Point{all.left, all.bottom}, origin + Point{all.right, all.top}));
    return box;
}

Scene::Rings Scene::rings(const EntityPtr &entity, double error) {
    Shelf &shelf = this->shelf(entity);
    const std::lock_guard alone(shelf.access);
    // The raw address is the key. `place.entity` below keeps the entity alive, so that no other
    // can take this address while the entry exists.
    Kept &place = shelf.kept[entity.get()];
    if (place.rings && place.error <= error) return place.rings;
    // A wanted error of 0.4 is worked out at 0.1, which then serves requests down to 0.1. A hatch
    // without curves is kept with error 0 and so serves any request.
    const double fine = error / 4; // the next ones too, while the view comes nearer
    bool straight = false;         // then it is exact at any distance
    if (const auto *hatch = entity->as<Hatch>()) {
        straight = std::all_of(hatch->loops.begin(), hatch->loops.end(), [](const Loop &loop) {
            return !loop.smooth && std::all_of(loop.vertices.begin(), loop.vertices.end(),
                                               [](const Vertex &vertex) { return vertex.bulge == 0; });
        });
        place.rings = std::make_shared<curves::Rings>(curves::visible(hatch->loops, fine));
    } else
        place.rings = std::make_shared<curves::Rings>(curves::Rings{curves::sample(entity->shape, fine)});
    place.entity = entity;
    place.error = straight ? 0 : fine;
    return place.rings;
}

Scene::Parts Scene::parts(const Entity &dimension) const {
    return std::make_shared<std::vector<Entity>>(dimensionParts(document, dimension));
}

Scene::Parts Scene::parts(const EntityPtr &dimension) {
    Shelf &shelf = this->shelf(dimension);
    const std::lock_guard alone(shelf.access);
    Kept &place = shelf.kept[dimension.get()];
    // The overload above works them out without keeping them. They depend on the dimension styles
    // too, which is why update() empties the shelves when a style changes.
    if (!place.parts) place.parts = parts(*dimension);
    place.entity = dimension;
    return place.parts;
}

} // namespace engine
