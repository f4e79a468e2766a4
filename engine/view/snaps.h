// Object snaps: the point of an entity that the user means when the pointer comes near it.
#pragma once

#include "document/document.h"

namespace engine {

// Where a snap was found.
struct Snapped {
    Point point;
    Snap kind = SnapNone;
    Id id{};
};

struct SnapQuery {
    Point near;
    double reach = 0; // drawing units
    std::uint32_t kinds = SnapNone;
    std::optional<Point> from{}; // for perpendicular and tangent
    double unitsPerMm = 0;
    std::vector<LayerId> hidden{}; // by the viewport
    SpaceId in{};                  // none: where one draws
};

class Snapper {
public:
    explicit Snapper(const Document &drawing) : document(drawing) {}
    std::optional<Snapped> find(const SnapQuery &query);
    void forget() { kept.clear(); } // when a block has changed

private:
    // One curve of what an entity is drawn with.
    struct Piece {
        Shape shape;
        Box box;
        Id id;
    };
    void collect(const Entity &entity, Id id, std::vector<Piece> &pieces) const;

    const Document &document;
    // Inserts that the pointer was on lately, taken apart.
    struct Kept {
        EntityPtr insert;
        std::vector<Piece> pieces;
    };
    std::vector<Kept> kept;
};

// The point's foot on the nearer one of the two directions `angle` and across it, seen from `from`.
Point alongAxes(Point from, Point point, double angle);

} // namespace engine
