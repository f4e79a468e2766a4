#include "document/spatial_index.h"

#include <boost/geometry.hpp>
#include <boost/geometry/index/rtree.hpp>
#include <boost/unordered/unordered_flat_map.hpp>

namespace engine {
namespace {

namespace bg = boost::geometry;
using Corner = bg::model::point<double, 2, bg::cs::cartesian>;
using Rect = bg::model::box<Corner>;
using Item = std::pair<Rect, Id>;

Rect rect(const Box &box) {
    return {{box.min.x, box.min.y}, {box.max.x, box.max.y}};
}
bool usable(const Box &box) {
    return !box.empty() && std::isfinite(box.min.x + box.min.y) && std::isfinite(box.max.x + box.max.y);
}

struct SameItem {
    bool operator()(const Item &a, const Item &b) const { return a.second == b.second; }
};
using Tree = bg::index::rtree<Item, bg::index::quadratic<16>, bg::index::indexable<Item>, SameItem>;

} // namespace

struct SpatialIndex::Inside {
    boost::unordered_flat_map<Id, Rect, std::hash<Id>> boxes;
    mutable std::optional<Tree> tree;
};

SpatialIndex::SpatialIndex() : inside(std::make_unique<Inside>()) {}
SpatialIndex::SpatialIndex(SpatialIndex &&) noexcept = default;
SpatialIndex &SpatialIndex::operator=(SpatialIndex &&) noexcept = default;
SpatialIndex::~SpatialIndex() = default;

void SpatialIndex::set(Id id, const Box &box) {
    const auto old = inside->boxes.find(id);
    if (old != inside->boxes.end() && inside->tree) inside->tree->remove(Item(old->second, id));
    if (usable(box)) {
        inside->boxes.insert_or_assign(id, rect(box));
        if (inside->tree) inside->tree->insert(Item(rect(box), id));
    } else if (old != inside->boxes.end()) {
        inside->boxes.erase(old);
    }
}

Box SpatialIndex::box(Id id) const {
    const auto found = inside->boxes.find(id);
    if (found == inside->boxes.end()) return {};
    const Corner &min = found->second.min_corner(), &max = found->second.max_corner();
    return Box({min.get<0>(), min.get<1>()}, {max.get<0>(), max.get<1>()});
}

std::vector<Id> SpatialIndex::meeting(const Box &box) const {
    std::vector<Id> ids;
    if (box.empty()) return ids;
    if (!inside->tree) {
        std::vector<Item> items;
        items.reserve(inside->boxes.size());
        for (const auto &[id, around] : inside->boxes)
            items.emplace_back(around, id);
        inside->tree.emplace(items);
    }
    const auto meets = bg::index::intersects(rect(box));
    for (auto found = inside->tree->qbegin(meets); found != inside->tree->qend(); ++found)
        ids.push_back(found->second);
    return ids;
}

std::size_t SpatialIndex::size() const {
    return inside->boxes.size();
}

} // namespace engine
