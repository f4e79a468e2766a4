// Front views of openings for the joinery schedule, around the middle of their place on the sheet.
#pragma once

#include "filas.h"

// Drawing units. `metro`: how many of them make one metre.
struct Alzado {
    engine::Point centro{};
    double ancho = 0, alto = 0, metro = 1;
};
// None for the user's own joinery, for a mere gap, and for a name that can't be read.
std::vector<engine::Entity> FigurasAlzado(const Alzado &alzado, const Fila &fila, const Alturas &alturas);
