// Drawn at right angles, a wall seldom comes back exactly to the end of the first one.
#pragma once

#include "cara.h"

// A new line or axis passes beside the corner that the user shows. When that is the open end of a straight wall, the end
// is lengthened or cut to where both meet. Gives the place of the joint.
engine::Point Recoge(Muros &muros, engine::Point esquina, Cara &linea, bool eje);
