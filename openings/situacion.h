// Where an opening comes to lie on a wall. All places are lengths along the face, so that one code serves for lines and
// arcs.
#pragma once

#include "carpinteria.h"
#include "corte_muro.h"
#include "medidas.h"

struct Hueco {
    std::array<engine::Point, 2> cara, opuesta; // its ends on both faces, where the jambs stand
    engine::Placement bloque;                   // mirrored by its x scale
};

// None: it doesn't fit there. In the mode "Libre" it begins at the pointer and runs as the hand says, or the other way
// when only that fits; in all others it begins from the nearer end.
std::optional<Hueco> Situa(const CarasMuro &muro, const Carpinteria &pieza, const Modo &modo, engine::Point puntero,
                           bool espejo);

// How deep in a wall of that thickness the insertion point lies: doors and the user's own joinery are set to their
// side of the wall, windows and wardrobes have that in their drawing.
double Hundido(const Carpinteria &pieza, double grueso);
