// What is kept of a document between two pictures: where everything lies, and geometry that is dear to work out.
#pragma once

#include "document/document.h"
#include "geometry/curves.h"

#include <array>
#include <mutex>
#include <shared_mutex>
#include <unordered_map>

namespace engine {

// Entities lie all over the memory, which takes longer to answer than most of them to be drawn: those that come next
// are asked for ahead. Inline by force, as the compiler leaves out calls that change nothing.
#ifdef __GNUC__
[[gnu::always_inline]] inline void expectNext(const std::vector<EntityPtr> &entities, std::size_t now) {
    constexpr std::size_t ahead = 12, line = 64;
    if (now + ahead >= entities.size()) return;
    const auto *next = reinterpret_cast<const char *>(entities[now + ahead].get());
    __builtin_prefetch(next);
    __builtin_prefetch(next + line);
    __builtin_prefetch(next + sizeof(Entity) - 1);
}
#else
inline void expectNext(const std::vector<EntityPtr> &, std::size_t) {}
#endif

class Scene {
public:
    explicit Scene(const Document &d) : document(d) {}

    // Follows the document; call it before drawing, and draw nothing meanwhile. No space: blocks alone.
    void update(SpaceId shown);

    struct Bounds { // about the list's origin, never too small
        float left, bottom, right, top;
        bool meets(const Bounds &b) const {
            return left <= b.right && b.left <= right && bottom <= b.top && b.bottom <= top;
        }
        float size() const { return std::max(right - left, top - bottom); }
    };
    // The entities of a space in draw order. Neighbours mostly lie together, so that groups of them can be passed over.
    struct List {
        static constexpr std::size_t groupSize = 64;
        std::vector<EntityPtr> entities;
        std::vector<Bounds> bounds, groups;
        Point origin;
        Box box;
        double fixed = 0; // mm: how far texts and marks of fixed size may reach from their point
        Bounds around(const Box &box) const;
        void group(std::size_t from);
    };
    const List &list(SpaceId space) const;
    const List &list(BlockId block) const;

    // Worked out when first wanted, by any thread; kept while the entity lives.
    using Parts = std::shared_ptr<const std::vector<Entity>>;
    Parts parts(const EntityPtr &dimension);
    Parts parts(const Entity &dimension) const;
    using Rings = std::shared_ptr<const curves::Rings>;
    Rings rings(const EntityPtr &entity, double error); // of a hatch; of a smooth polyline its points

private:
    static Bounds bounds(const List &list, const Box &box);
    bool follow(SpaceId space, bool stylesChanged);

    const Document &document;
    std::unordered_map<std::uint32_t, List> lists; // by space
    std::unordered_map<std::uint32_t, SpaceId> blockSpaces;
    std::vector<TextStyle> textStyles;
    std::vector<DimensionStyle> dimensionStyles;
    std::vector<Block> blocks;

    struct Kept {
        EntityPtr entity;
        double error = 0;
        Rings rings;
        Parts parts;
    };
    std::shared_mutex access;
    std::array<std::mutex, 61> making; // so that no two threads work on one hatch
    std::unordered_map<const Entity *, Kept> kept;
};

} // namespace engine
