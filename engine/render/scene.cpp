#include "render/scene.h"
#include "document/dimension_parts.h"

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

double fixedReach(const Entity &entity) { // mm
    const auto text = [](const Text &t) {
        return std::abs(t.fixedHeight) / 100. * (t.fixedHeight ? 2 + double(t.string.size()) : 0);
    };
    if (const auto *t = entity.as<Text>()) return text(*t);
    if (const auto *t = entity.as<MultilineText>()) return text(t->text) * 2;
    if (const auto *p = entity.as<PointMark>()) return std::abs(p->fixedSize) / 100.;
    return 0;
}

} // namespace

Scene::Bounds Scene::List::around(const Box &b) const {
    const auto down = [](double value) { return std::nextafter(float(value), -INFINITY); };
    const auto up = [](double value) { return std::nextafter(float(value), INFINITY); };
    return {down(b.min.x - origin.x), down(b.min.y - origin.y), up(b.max.x - origin.x), up(b.max.y - origin.y)};
}

const Scene::List &Scene::list(SpaceId space) const {
    static const List nothing;
    const auto found = lists.find(space.value);
    return found == lists.end() ? nothing : found->second;
}

const Scene::List &Scene::list(BlockId block) const {
    const auto found = blockSpaces.find(block.value);
    return list(found == blockSpaces.end() ? SpaceId{} : found->second);
}

void Scene::update(SpaceId shown) {
    const bool styles =
        takeOver(textStyles, document.textStyles()) | takeOver(dimensionStyles, document.dimensionStyles());
    if (styles) kept.clear();
    bool blocksChanged = takeOver(blocks, document.blocks());
    if (blocksChanged) {
        blockSpaces.clear();
        for (const Block &block : blocks)
            blockSpaces[block.id.value] = block.space;
    }
    for (const Block &block : blocks)
        blocksChanged |= follow(block.space, styles);
    if (blocksChanged)
        for (auto &[space, list] : lists) {
            for (std::size_t i = 0; i < list.entities.size(); ++i)
                if (list.entities[i]->as<Insert>()) list.bounds[i] = bounds(list, document.box(*list.entities[i]));
            list.group(0);
        }
    for (const SpaceId space : {document.model(), shown}) // the model is seen in viewports
        if (shown) follow(space, styles);
}

Scene::Bounds Scene::bounds(const List &list, const Box &box) {
    constexpr float far = 1e30f; // construction lines have none
    return box.empty() ? Bounds{-far, -far, far, far} : list.around(box);
}

// Gives whether anything was new.
bool Scene::follow(SpaceId space, bool stylesChanged) {
    List &list = lists[space.value];
    const std::vector<EntityPtr> &now = document.entities(space);
    const std::size_t before = list.entities.size(), after = now.size(), common = std::min(before, after);
    std::size_t head = std::mismatch(now.begin(), now.begin() + common, list.entities.begin()).first - now.begin();
    std::size_t tail = 0;
    while (tail < common - head && now[after - 1 - tail] == list.entities[before - 1 - tail])
        ++tail;
    if (head == before && head == after && !stylesChanged) return false;

    if (before == 0 || stylesChanged) {
        head = tail = 0;
        list.origin = {};
        for (std::size_t i = 0; i < after && list.origin == Point{}; ++i)
            if (const Box box = document.box(*now[i]); !box.empty()) list.origin = box.min;
    }
    std::vector<Bounds> middle(after - head - tail);
    std::vector<EntityPtr> entities(middle.size());
    std::vector<double> fixed(middle.size() / lot + 1);
    const auto take = [&](std::size_t from) {
        for (std::size_t i = from; i < std::min(middle.size(), from + lot); ++i) {
            expectNext(now, head + i);
            entities[i] = now[head + i];
            middle[i] = bounds(list, document.box(*entities[i]));
            fixed[from / lot] = std::max(fixed[from / lot], fixedReach(*entities[i]));
        }
    };
    if (middle.size() <= lot) {
        take(0);
    } else {
        // What the document works out when it is first asked is to be there before several threads ask.
        for (const Block &block : document.blocks()) {
            document.entities(block.space);
            document.box(Entity{.shape = Insert{block.id}});
        }
        std::vector<std::size_t> lots;
        for (std::size_t from = 0; from < middle.size(); from += lot)
            lots.push_back(from);
        QtConcurrent::blockingMap(lots, take);
    }
    list.fixed = std::max(list.fixed, std::ranges::max(fixed));
    // Only what is new is copied: the rest may be a million.
    const auto splice = [&](auto &mine, auto &fresh) {
        if (head + tail == 0) return void(mine = std::move(fresh));
        const auto from = std::make_move_iterator(fresh.begin());
        const std::size_t same = std::min(before, after) - head - tail;
        std::copy_n(from, same, mine.begin() + head);
        mine.reserve(mine.capacity() < after ? after + after / 8 + 8 : 0); // adding one must not move them all
        if (after > before)
            mine.insert(mine.begin() + head + same, from + same, from + (after - head - tail));
        else
            mine.erase(mine.begin() + head + same, mine.end() - tail);
    };
    splice(list.bounds, middle);
    splice(list.entities, entities);
    list.group(head);
    // Geometry of what is gone is let go from time to time.
    if (kept.size() > 1000 && after != before)
        std::erase_if(kept, [](const auto &entry) { return entry.second.entity.use_count() == 1; });
    return true;
}

void Scene::List::group(std::size_t from) {
    groups.resize(from / groupSize);
    for (std::size_t i = groups.size() * groupSize; i < bounds.size(); i += groupSize) {
        Bounds all = bounds[i];
        for (std::size_t k = i + 1; k < std::min(bounds.size(), i + groupSize); ++k) {
            const Bounds &b = bounds[k];
            all = {std::min(all.left, b.left), std::min(all.bottom, b.bottom), std::max(all.right, b.right),
                   std::max(all.top, b.top)};
        }
        groups.push_back(all);
    }
    box = {};
    for (const Bounds &all : groups)
        if (all.left <= all.right)
            box.add(Box(origin + Point{all.left, all.bottom}, origin + Point{all.right, all.top}));
}

Scene::Rings Scene::rings(const EntityPtr &entity, double error) {
    const auto known = [&]() -> Rings {
        const std::shared_lock lock(access);
        const auto found = kept.find(entity.get());
        return found != kept.end() && found->second.error <= error ? found->second.rings : nullptr;
    };
    if (const Rings rings = known()) return rings;
    const std::lock_guard alone(making[std::hash<const Entity *>()(entity.get()) / 64 % making.size()]);
    if (const Rings rings = known()) return rings;
    const double fine = error / 4; // the next ones too, while the view comes nearer
    Rings made;
    bool straight = false; // then it is exact at any distance
    if (const auto *hatch = entity->as<Hatch>()) {
        straight = std::all_of(hatch->loops.begin(), hatch->loops.end(), [](const Loop &loop) {
            return !loop.smooth && std::all_of(loop.vertices.begin(), loop.vertices.end(),
                                               [](const Vertex &vertex) { return vertex.bulge == 0; });
        });
        made = std::make_shared<curves::Rings>(curves::visible(hatch->loops, fine));
    } else
        made = std::make_shared<curves::Rings>(curves::Rings{curves::sample(entity->shape, fine)});
    const std::lock_guard lock(access);
    Kept &place = kept[entity.get()];
    place.entity = entity;
    place.error = straight ? 0 : fine;
    place.rings = made;
    return made;
}

Scene::Parts Scene::parts(const Entity &dimension) const {
    return std::make_shared<std::vector<Entity>>(dimensionParts(document, dimension));
}

Scene::Parts Scene::parts(const EntityPtr &dimension) {
    {
        const std::shared_lock lock(access);
        if (const auto found = kept.find(dimension.get()); found != kept.end() && found->second.parts)
            return found->second.parts;
    }
    const Parts made = parts(*dimension);
    const std::lock_guard lock(access);
    Kept &place = kept[dimension.get()];
    place.entity = dimension;
    place.parts = made;
    return made;
}

} // namespace engine
