// What can be seen and hit of entities, and where: figures, boxes, and a spatial index for each space.
// Built when first asked for, and kept up to date with what changed since.
#pragma once

#include "document/document.h"
#include "document/spatial_index.h"

#include <map>
#include <set>
#include <unordered_map>
#include <unordered_set>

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

class Finder {
public:
    Finder(const Document &d, const Content &c) : document(d), content(c) {}

    void changed(Id id, SpaceId space);
    void forget(); // a style, a base point or everything is new

    // unitsPerMm: as in Document
    Box box(const Entity &entity, double unitsPerMm);
    Box box(Id id, SpaceId space, double unitsPerMm); // the same for what is in the drawing
    Box extents(SpaceId space, double unitsPerMm);    // of what is shown
    std::vector<Id> near(SpaceId space, const Box &region, double unitsPerMm);

    struct Where {
        std::optional<Transform> by{}; // from the entity's space
        Box region{};                  // outside, parts may be left out
        double unitsPerMm = 0;
        bool inArrow = false; // dimensions in arrows are not looked into
        int depth = 0;        // of blocks within blocks
    };
    using Visit = std::function<bool(const Figure &)>; // true: enough
    bool figures(const Entity &entity, const Where &where, const Visit &visit);
    bool shown(const Entity &entity) const;

private:
    struct Bounds {
        Box box;          // what has a fixed size on paper counts as a point
        double reach = 0; // and sticks out by so many mm
        bool endless = false; // a construction line, which no box holds
    };
    Bounds bounds(const Entity &entity);
    Box box(const Entity &entity, const Where &where); // of its figures
    struct Outline : Bounds {
        std::vector<Point> hull; // for boxes of turned inserts
    };
    const Outline &outline(BlockId block);
    struct Index {
        SpatialIndex sized, fixed; // of the latter their anchor points
        double reach = 0;          // the farthest of the latter
        std::unordered_set<Id> endless{}; // these are near everything
        std::vector<Id> changed{};
    };
    Index &index(SpaceId space);
    static void place(Index &index, Id id, const Bounds &bounds);
    Box box(const Index &index, const Entity &entity, double unitsPerMm);
    void followBlocks();

    const Document &document;
    const Content &content;
    std::unordered_map<std::uint32_t, Index> indices; // by space
    std::map<BlockId, Outline> outlines;
    std::set<SpaceId> changedSpaces; // of blocks, perhaps
    int looked = 0;                  // at parts of one insert
};

} // namespace engine
