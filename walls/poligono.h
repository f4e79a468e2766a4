// Closed outlines that the user gives point by point.
#pragma once

#include "document/entity.h"

#include <optional>

class TForm1;

// Escape, Enter and the right button close it, and so does the point that fills `limite`; a point on an arc takes the
// whole arc in. None: fewer than two points, or another command was chosen.
std::optional<engine::Polyline> PidePoligonoSegnales(TForm1 &dibujo, std::size_t limite = 0);
// To select with. Here Escape gives it up, and its first point closes it.
struct PoligonoSeleccion {
    engine::Polyline contorno;
    bool conControl; // Ctrl was held at its first point
};
std::optional<PoligonoSeleccion> PidePoligonoSeleccion(TForm1 &dibujo);
