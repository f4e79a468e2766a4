// Drawn at right angles, a wall seldom comes back exactly to the corner that the user shows.
#pragma once

#include "muros.h"

// The open end of a straight wall is lengthened, or cut, to where it meets the new one, which ends there too. Gives the
// place of the joint.
engine::Point Recoge(Muros &muros, Trazo &trazo);
