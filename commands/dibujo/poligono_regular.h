// Regular polygons about the origin, and rectangles given by their sides.
#pragma once

#include "document/entity.h"
#include "longitud.h"

struct PoligonoRegular {
    int lados = 3;
    bool porRadio = false; // `medida` is that of the circle through the corners, else a side
    Longitud medida = 1.0_m;
    Longitud segunda{}; // other side of a rectangle; 0: a square
};
// Begins at the top; a rectangle at its upper left corner.
engine::Polyline Contorno(const PoligonoRegular &poligono);
