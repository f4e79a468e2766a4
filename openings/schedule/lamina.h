// The drawn schedule: a framed cell for each row, with its data below and its elevation above.
#pragma once

#include "document/document.h"
#include "filas.h"

struct Alturas;

struct Celda {
    const Fila *fila = nullptr;
    engine::Point esquina{};                           // lower left
    double ancho = 0, alto = 0, largo = 0, alzado = 0; // of the cell, and of the opening; drawing units
};
// A line of cells for each group, doors uppermost.
std::vector<Celda> RepartidaEnLamina(const Filas &filas, double metro);

// Into an empty drawing. Drawings that the rows have chosen as elevations come from that folder.
void DibujaLamina(engine::Document &documento, const Filas &filas, const Alturas &alturas, const QString &carpeta);
