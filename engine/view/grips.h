// Grips: the points by which a selected entity is changed with the mouse.
#pragma once

#include "document/document.h"

namespace engine {

struct Grip {
    Point at;
    bool moves = false; // the whole entity
};
// In a fixed order: a line's start and end are 0 and 1.
std::vector<Grip> gripsOf(const Document &document, const Entity &entity);
// The shape with that grip at another place.
Shape withGripAt(const Document &document, const Shape &shape, int grip, Point to);

// A viewport in another frame on the paper; the model stays where it is.
void fit(Viewport &viewport, const Box &frame);

} // namespace engine
