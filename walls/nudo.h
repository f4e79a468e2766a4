// Walls that were drawn to one point. What they were without one of them can't be read from their faces alone: a step
// may have been here or there. So they are drawn again without it, where that gives what is there when it is with them.
#pragma once

#include "uniones.h"

// None where walls end at several points, or where one that passes was parted.
std::optional<Muros> NudoSin(const Muros &muros, Extremo quitado);
// How often faces run through one another.
int Cruces(const Muros &muros);
