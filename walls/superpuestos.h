// Walls that come to lie upon others become one with them: what both show is there once, and where one opens into the
// other no face is left.
#pragma once

#include "cara.h"

// Walls that belong together, and what would fill the gaps of their openings.
struct Planta {
    Muros muros{}, huecos{};
};
// What `unos` look like where `otros` are too; new pieces are the last ones. Faces that both have stay with those that
// don't `ceden`. Walls that cross leave each other whole, as when they are drawn so.
Muros Recorta(const Planta &unos, const Planta &otros, bool ceden);
