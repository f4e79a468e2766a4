#include "render/scene.h"
#include "document/dimension_parts.h"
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
bool takeOver(std::vector<Record> &kept, const Table<Record> &table) {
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

Scene::Bounds Scene::List::around(const Box &b) const {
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
    const bool styles =
        takeOver(textStyles, document.textStyles()) | takeOver(dimensionStyles, document.dimensionStyles());
    if (styles)
        for (Shelf &shelf : shelves)
            shelf.kept.clear();
    bool otherInserts = false; // than before; a new block has none yet
    for (const Block &block : document.blocks()) {
        const auto [known, isNew] = blocks.try_emplace(block.id.value);
        const Placed now{block.space, block.base}, before = std::exchange(known->second, now);
        otherInserts |= (follow(block.space, styles) || before != now) && !isNew;
    }
    if (otherInserts)
        for (auto &[space, list] : lists) {
            for (std::size_t i = 0; i < list.entities.size(); ++i) {
                expectNext(list.entities, i);
                if (list.entities[i]->as<Insert>()) list.fixed = std::max(list.fixed, locate(list, i));
            }
            list.group(0, list.bounds.size());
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
    list.bounds[i] = found.box.empty() ? Bounds{-far, -far, far, far} : list.around(found.box);
    return found.reach;
}

double signReach(const Document &document, LinetypeCode code) {
    double reach = 0;
    if (const Linetype *type = document.linetypes().find(ownLinetype(code)))
        for (const Linetype::Element &element : type->elements)
            if (!element.text.isEmpty()) {
                const TextStyle *style = document.textStyles().find(element.style);
                const double height = element.scale * (style && style->height > 0 ? style->height : 1);
                reach = std::max(reach, height * (2 + double(element.text.size())) + length(element.offset));
            }
    return reach;
}

Scene::Look Scene::look(const Entity &entity) {
    const Rare<Fill> *fill = fillOf(entity.shape);
    const Text *text = entity.as<Text>();
    const Line *line = entity.as<Line>();
    const bool plain = entity.linetype == Look::linetype && entity.linetypeScale == Look::linetypeScale &&
                       entity.weight == Look::weight &&
                       (line || (fill && !(*fill)->mask) || (text && !text->fixedHeight));
    return {entity.id,
            entity.layer,
            entity.color,
            plain,
            plain && line,
            line && line->start.x > line->end.x,
            line && line->start.y > line->end.y};
}

namespace {

// Where a list has other entities than before: instead of so many from that place on came others.
struct Edit {
    std::size_t from, gone, came;
};

std::vector<Edit> compare(const std::vector<EntityPtr> &before, const std::vector<EntityPtr> &now) {
    constexpr std::size_t reach = 32; // farther on they are not looked for: the rest counts as new, but for its end
    std::vector<Edit> edits;
    for (std::size_t was = 0, is = 0;;) {
        const std::size_t common = std::min(before.size() - was, now.size() - is);
        const auto end = before.begin() + std::ptrdiff_t(was + common);
        const auto same =
            std::size_t(std::mismatch(before.begin() + was, end, now.begin() + is).first - before.begin()) - was;
        was += same, is += same;
        if (was == before.size() && is == now.size()) return edits;
        Edit edit{was, before.size() - was, now.size() - is};
        bool found = false;
        for (std::size_t sum = 1; sum <= reach && !found; ++sum)
            for (std::size_t gone = 0; gone <= sum && !found; ++gone)
                if (was + gone < before.size() && is + sum - gone < now.size() &&
                    before[was + gone] == now[is + sum - gone]) {
                    edit = {was, gone, sum - gone};
                    found = true;
                }
        while (!found && edit.gone > 0 && edit.came > 0 && before[was + edit.gone - 1] == now[is + edit.came - 1])
            --edit.gone, --edit.came;
        edits.push_back(edit);
        was += edit.gone, is += edit.came;
    }
}

// Moves what stays to its place. False: all are where they were, but for those at the end.
template <class Value>
bool rearrange(std::vector<Value> &list, const std::vector<Edit> &edits, std::size_t size) {
    if (std::ranges::all_of(
            edits, [&](const Edit &edit) { return edit.gone == edit.came || edit.from + edit.gone == list.size(); })) {
        if (!list.empty() && list.capacity() < size) list.reserve(size + size / 8); // adding one must not move them all
        list.resize(size);
        return false;
    }
    std::vector<Value> next;
    next.reserve(size + size / 8);
    std::size_t from = 0;
    const auto keep = [&](std::size_t to) {
        next.insert(next.end(), std::make_move_iterator(list.begin() + from),
                    std::make_move_iterator(list.begin() + to));
    };
    for (const Edit &edit : edits) {
        keep(edit.from);
        next.resize(next.size() + edit.came);
        from = edit.from + edit.gone;
    }
    keep(list.size());
    list = std::move(next);
    return true;
}

} // namespace

// Gives whether anything was new.
bool Scene::follow(SpaceId space, bool stylesChanged) {
    List &list = lists[space.value];
    const std::uint64_t state = document.state(space);
    if (!stylesChanged && list.state == state) return false;
    const std::vector<EntityPtr> &now = document.entities(space);
    if (list.entities.empty() || stylesChanged) {
        list = {};
        for (std::size_t i = 0; i < now.size() && list.origin == Point{}; ++i)
            if (const Box box = document.box(*now[i]); !box.empty()) list.origin = box.min;
    }
    list.state = state;
    const std::vector<Edit> edits = compare(list.entities, now);
    if (edits.empty()) return stylesChanged;
    const bool moved = rearrange(list.bounds, edits, now.size());
    rearrange(list.looks, edits, now.size());
    rearrange(list.entities, edits, now.size());

    struct Some {
        std::size_t from, to;
        double fixed = 0, signs = 0;
    };
    std::vector<Some> fresh;
    std::size_t place = 0, was = 0, count = 0;
    for (const Edit &edit : edits) {
        place += edit.from - was;
        for (const std::size_t end = place + edit.came; place < end; place = fresh.back().to)
            fresh.push_back({place, std::min(end, place + lot)});
        was = edit.from + edit.gone;
        count += edit.came;
    }
    const auto take = [&](Some &some) {
        for (std::size_t i = some.from; i < some.to; ++i) {
            expectNext(now, i);
            list.entities[i] = now[i];
            list.looks[i] = look(*now[i]);
            some.fixed = std::max(some.fixed, locate(list, i));
            if (ownLinetype(now[i]->linetype))
                some.signs = std::max(some.signs, now[i]->linetypeScale * signReach(document, now[i]->linetype));
        }
    };
    if (count <= lot) {
        std::ranges::for_each(fresh, take);
    } else {
        // What the document works out when it is first asked is to be there before several threads ask.
        for (const Block &block : document.blocks()) {
            document.entities(block.space);
            document.box(Entity{.shape = Insert{block.id}});
        }
        QtConcurrent::blockingMap(fresh, take);
    }
    for (const Some &some : fresh) {
        list.fixed = std::max(list.fixed, some.fixed);
        signs = std::max(signs, some.signs);
        if (!moved) list.group(some.from, some.to);
    }
    list.group(moved ? edits.front().from : now.size(), now.size());
    // Geometry of what is gone is let go, a part at a time.
    std::erase_if(shelves[cleaned++ % shelves.size()].kept,
                  [](const auto &entry) { return entry.second.entity.use_count() == 1; });
    return true;
}

// The groups from one place to another, and the last one.
void Scene::List::group(std::size_t from, std::size_t to) {
    groups.resize((bounds.size() + groupSize - 1) / groupSize);
    for (std::size_t g = std::min(from / groupSize, groups.size() - 1); g < groups.size() && g * groupSize < to; ++g) {
        Bounds all = bounds[g * groupSize];
        for (std::size_t k = g * groupSize + 1; k < std::min(bounds.size(), (g + 1) * groupSize); ++k) {
            const Bounds &b = bounds[k];
            all = {std::min(all.left, b.left), std::min(all.bottom, b.bottom), std::max(all.right, b.right),
                   std::max(all.top, b.top)};
        }
        groups[g] = all;
    }
}

Box Scene::List::box() const {
    Box box;
    for (const Bounds &all : groups)
        if (all.left <= all.right)
            box.add(Box(origin + Point{all.left, all.bottom}, origin + Point{all.right, all.top}));
    return box;
}

Scene::Rings Scene::rings(const EntityPtr &entity, double error) {
    Shelf &shelf = this->shelf(entity);
    const std::lock_guard alone(shelf.access);
    Kept &place = shelf.kept[entity.get()];
    if (place.rings && place.error <= error) return place.rings;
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
    if (!place.parts) place.parts = parts(*dimension);
    place.entity = dimension;
    return place.parts;
}

} // namespace engine
