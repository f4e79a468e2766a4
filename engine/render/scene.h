// What is kept of a document between two pictures: where everything lies, and geometry that is dear to work out.
#pragma once

#include "document/document.h"
#include "document/expect.h"
#include "geometry/curves.h"

#include <array>
#include <mutex>
#include <shared_mutex>
#include <unordered_map>

namespace engine {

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
    // All that a picture needs of a plain entity that is a dot in it. Entities lie all over the memory: to fetch one
    // takes longer than to draw it.
    struct Look {
        Id id;
        LayerId layer;
        Color color = colorByLayer;
        bool plain = false; // the rest is as its layer has it, and it hides nothing
        static constexpr LinetypeCode linetype = linetypeByLayer;
        static constexpr float linetypeScale = 1, weight = weightByLayer;
        static constexpr Kind kind() { return Kind::Line; } // or any other that is no viewport
    };
    // The entities of a space in draw order. Neighbours mostly lie together, so that groups of them can be passed over.
    struct List {
        static constexpr std::size_t groupSize = 64;
        std::vector<EntityPtr> entities;
        std::vector<Bounds> bounds, groups;
        std::vector<Look> looks;
        Point origin;
        double fixed = 0; // mm: how far texts and marks of fixed size may reach from their point
        Bounds around(const Box &box) const;
        Box box() const;
        void group(std::size_t from, std::size_t to);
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
    static Look look(const Entity &entity);
    bool follow(SpaceId space, bool stylesChanged);

    const Document &document;
    std::unordered_map<std::uint32_t, List> lists; // by space
    struct Placed {
        SpaceId space;
        Point base;
        friend bool operator==(const Placed &, const Placed &) = default;
    };
    std::unordered_map<std::uint32_t, Placed> blocks;
    std::vector<TextStyle> textStyles;
    std::vector<DimensionStyle> dimensionStyles;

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
