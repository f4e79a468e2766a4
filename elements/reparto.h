// Things at equal distances along a line, or in rows and columns. Drawing units.
#pragma once

#include "document/entity.h"
#include "longitud.h"

#include <span>

struct Reparto {
    int elementos = 0;           // 0: as many as there is room for
    Longitud distancia{};        // 0: as the number of them and the length ask for
    Longitud longitud{};         // 0: up to the point that the user gives
    Longitud inicial{}, final{}; // margins; below 0: half a distance
};
inline constexpr int maximoElementos = 20000; // a typing error must not fill the drawing

bool FaltanDatos(const Reparto &reparto);
bool Rebasa(const Reparto &reparto); // they are longer than they may be

// From the first point towards the second; with columns, row after row towards the third. Empty: there is no room, the
// three lie in line, or there would be too many.
std::vector<engine::Point> Reparte(const Reparto &filas, const std::optional<Reparto> &columnas,
                                   std::span<const engine::Point> puntos);
