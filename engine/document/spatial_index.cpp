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

} // namespace

struct SpatialIndex::Inside {
    bg::index::rtree<Item, bg::index::quadratic<16>, bg::index::indexable<Item>, SameItem> tree;
    boost::unordered_flat_map<Id, Rect, std::hash<Id>> boxes;
};

SpatialIndex::SpatialIndex() : inside(std::make_unique<Inside>()) {}
SpatialIndex::SpatialIndex(SpatialIndex &&) noexcept = default;
SpatialIndex &SpatialIndex::operator=(SpatialIndex &&) noexcept = default;
SpatialIndex::~SpatialIndex() = default;

SpatialIndex::SpatialIndex(const std::vector<std::pair<Id, Box>> &all) : SpatialIndex() {
    std::vector<Item> items;
    items.reserve(all.size());
    for (const auto &[id, box] : all)
        if (usable(box)) items.emplace_back(rect(box), id);
    inside->boxes.reserve(items.size());
    for (const auto &[box, id] : items)
        inside->boxes.emplace(id, box);
    inside->tree = decltype(inside->tree)(items);
}

void SpatialIndex::set(Id id, const Box &box) {
    if (const auto old = inside->boxes.find(id); old != inside->boxes.end()) {
        inside->tree.remove(Item(old->second, id));
        inside->boxes.erase(old);
    }
    if (!usable(box)) return;
    inside->tree.insert(Item(rect(box), id));
    inside->boxes.emplace(id, rect(box));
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
    const auto meets = bg::index::intersects(rect(box));
    for (auto found = inside->tree.qbegin(meets); found != inside->tree.qend(); ++found)
        ids.push_back(found->second);
    return ids;
}

std::size_t SpatialIndex::size() const {
    return inside->boxes.size();
}

} // namespace engine
