// Kept from one picture of a document to the next: where everything lies, and geometry that takes long to work out.
#pragma once

#include "document/document.h"
#include "document/prefetch.h"
#include "geometry/curves.h"

#include <array>
#include <mutex>
#include <unordered_map>

namespace engine {

class Scene {
public:
    explicit Scene(const Document &d) : document(d) {}

    // Follows the document; call it before drawing, and draw nothing meanwhile. No space: blocks alone.
    void update(SpaceId shown);

    struct RoundedBox { // about the list's origin, rounded: what meets still does, as all is rounded alike
        float left, bottom, right, top;
        bool meets(const RoundedBox &b) const {
            return left <= b.right && b.left <= right && bottom <= b.top && b.bottom <= top;
        }
        float size() const { return std::max(right - left, top - bottom); }
        float farthest() const { return std::max({-left, -bottom, right, top}); }
    };
    // With its box, enough to draw a plain line, and any plain entity that is a mere dot in the picture. It is kept
    // apart since entities lie all over the memory: to fetch one takes longer than to draw it.
    struct Look {
        Id id;
        LayerId layer;
        Color color = colorByLayer;
        bool plain : 1 = false; // line type and weight are those of its layer, and it hides nothing
        bool line : 1 = false, fromRight : 1 = false, fromTop : 1 = false; // a line runs from corner to corner
        // The rest is the same for all of them.
        static constexpr LinetypeCode linetype = linetypeByLayer;
        static constexpr float linetypeScale = 1, weight = weightByLayer;
        static constexpr Kind kind() { return Kind::Line; } // or any other that is no viewport
    };
    // The entities of a space in draw order. Neighbours mostly lie together, so that groups of them can be passed over.
    struct List {
        static constexpr std::size_t groupSize = 64;
        std::vector<EntityPtr> entities;
        std::vector<std::int32_t> keys; // in the draw order
        std::vector<RoundedBox> bounds, groups;
        std::vector<Look> looks;
        std::uint64_t state = 0; // of the draw order that this list was made from
        Point origin;
        double fixed = 0; // mm: how far texts and marks of fixed size reach out of their boxes
        RoundedBox around(const Box &box) const;
        Box box() const;
        std::vector<std::size_t> follow(const DrawOrder &order);
        void group();
    };
    double linetypeTextReach = 0; // drawing units: how far the texts in line types reach from their lines
    const List &list(SpaceId space) const;
    const List &list(BlockId block) const;

    // Worked out when first wanted, by any thread; kept while the entity lives.
    using Parts = std::shared_ptr<const std::vector<Entity>>;
    Parts parts(const EntityPtr &dimension);
    Parts parts(const Entity &dimension) const;
    using Rings = std::shared_ptr<const curves::Rings>;
    Rings rings(const EntityPtr &entity, double error); // of a hatch; of a smooth polyline its points

private:
    double locate(List &list, std::size_t i) const; // gives how far it reaches out of its box, in mm
    static Look lookOf(const Entity &entity);
    bool follow(SpaceId space, bool stylesChanged);

    const Document &document;
    std::unordered_map<std::uint32_t, List> lists; // by space
    struct BlockOrigin {
        SpaceId space;
        Point base;
        friend bool operator==(const BlockOrigin &, const BlockOrigin &) = default;
    };
    std::unordered_map<std::uint32_t, BlockOrigin> blocks;
    std::vector<TextStyle> textStyles;
    std::vector<DimensionStyle> dimensionStyles;

    struct Kept {
        EntityPtr entity;
        double error = 0;
        Rings rings;
        Parts parts;
    };
    struct Shelf {
        std::mutex access; // also while something is worked out, so that no two threads do the same
        std::unordered_map<const Entity *, Kept> kept;
    };
    std::array<Shelf, 61> shelves; // so many that threads seldom wait for one another
    std::size_t cleaned = 0;
    Shelf &shelf(const EntityPtr &entity) {
        return shelves[std::hash<const Entity *>()(entity.get()) / 64 % shelves.size()];
    }
};

// How far from their line the texts in a line type reach, in drawing units.
double textReachOf(const Document &document, LinetypeCode code);

} // namespace engine
