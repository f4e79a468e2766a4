// What can be seen and hit of entities, and where: figures, and boxes, which are worked out when somebody first asks.
#pragma once

#include "document/document.h"
#include "document/spatial_index.h"

#include <map>
#include <set>

namespace engine {

struct Content;

// A piece of an entity as it can be hit.
struct Figure {
    const Shape &shape;   // a curve; a hatch stands for its area alone
    bool outline = true;  // drawn along its edge
    bool filled = false;  // hit inside, after what is hit on an edge
    bool box = false;     // of a text or mark: the whole of it counts as an edge
    double halfWidth = 0; // of a wide line
};

Figure figureOf(const Shape &curve);

class Finder {
public:
    Finder(const Document &d, const Content &c) : document(d), content(c) {}

    void changed(Id id, SpaceId space);
    void changed(BlockId block) { changedBlocks.insert(block); }
    void forget(); // a style, a base point or everything is new

    Bounds bounds(const Entity &entity);
    // unitsPerMm: as in Document
    Box box(const Entity &entity, double unitsPerMm);
    Box extents(SpaceId space, double unitsPerMm, double rotation); // of what is shown
    struct Near {
        const Entity *entity; // good until the next change
        std::int32_t order;
        bool inside; // surely the whole of it
    };
    std::vector<Near> near(SpaceId space, const Box &region, double unitsPerMm);

    struct Where {
        std::optional<Transform> by{}; // from the entity's space
        Box region{};                  // outside, parts may be left out
        double unitsPerMm = 0;
        bool inArrow = false;  // dimensions in arrows are not looked into
        bool layerOff = false; // an insert's own: its parts on other layers are shown still
        int *looked = nullptr; // at parts of one insert
    };
    using Visit = std::function<bool(const Figure &)>; // true: enough
    bool figures(const Entity &entity, const Where &where, const Visit &visit);
    bool shown(const Entity &entity) const;
    bool showsPartsAlone(const Entity &entity) const; // an insert on a layer that is off

private:
    struct Figures;
    Box box(const Entity &entity, const Where &where); // of its figures
    struct Outline : Bounds {
        std::vector<Point> hull; // for boxes of turned inserts
    };
    const Outline &outline(BlockId block);
    struct Index : SpatialIndex {
        std::vector<Id> changed{};
        std::size_t changes = 0; // since it was built
    };
    const Index &index(SpaceId space);
    void followBlocks();

    const Document &document;
    const Content &content;
    std::unordered_map<std::uint32_t, Index> indices; // by space
    std::map<BlockId, Outline> outlines;
    std::set<BlockId> changedBlocks;
};

} // namespace engine
