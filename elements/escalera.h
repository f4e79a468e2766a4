// Stairs as they are seen from the side. Drawing units.
#pragma once

#include "document/entity.h"
#include "longitud.h"

struct DatosEscalera {
    int peldanos = 0;             // risers
    Longitud tabica{}, huella{};  // riser and tread
    int tramos = 1, angulo = 0;   // flights; degrees between two of them: 0, 90 or 180
    int primero = 0, segundo = 0; // risers of the first flights; 0: shared out evenly
    Longitud ancho{}, meseta{};   // width of the stair, length of a landing between flights in line
};
// Up or down, to the left or to the right, as the direction says.
std::vector<engine::Line> Escalera(const DatosEscalera &datos, engine::Point desde, engine::Point hacia);

int PeldanosPara(double metros); // as many as keep the riser at 17 cm or more
