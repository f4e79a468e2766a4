// Air cavities and axes inside walls, along all that continue each other.
#pragma once

#include "corte_muro.h"

// Walls of one thickness, end to end, from the faces on one side of them; a curved one begins with its inner face. Once
// around when they close.
std::vector<CarasMuro> CadenaDe(const engine::Document &documento, const CarasMuro &muro);
// Two lines, that far from those faces and from each other, closed at the ends. Without thickness: the walls' axis.
std::vector<engine::Shape> Camara(std::span<const CarasMuro> cadena, double distancia, double espesor);
