// Parts of doors and wardrobes in plan.
#pragma once

#include "document/entity.h"

// Leaves and plain posts hide the floor below them.
engine::Entity Opaca(engine::Shape figura);
// The post at an end of the gap, from its outer corner in the face; `sentido` 1 or −1: where the gap is. Behind the
// leaf it is wider by the stop against which that closes; a frame no deeper than the leaf has none.
struct Jamba {
    double ancho = 0, fondo = 0, hoja = 0, tope = 0;
    engine::Entity en(double x, int sentido) const;
};
