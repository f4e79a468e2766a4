// The palette as its dialog shows it, 24 columns of ten colours; gradients over a part of it; and palette files.
#pragma once

#include "document/tables.h"

struct CeldaPaleta {
    int columna = 0, fila = 0;
    friend bool operator==(const CeldaPaleta &, const CeldaPaleta &) = default;
};
int IndiceCelda(CeldaPaleta celda); // 10 to 249
// From one corner of a rectangle to the opposite one, along its longer side.
void Degrada(engine::Palette &paleta, CeldaPaleta primera, CeldaPaleta ultima, std::uint32_t color1,
             std::uint32_t color2); // 0xRRGGBB

// Palette files: 256 times red, green and blue as 32-bit numbers, the lowest byte first.
QByteArray FicheroDePaleta(const engine::Palette &paleta);
bool LeeFicheroPaleta(const QByteArray &datos,
                      engine::Palette &paleta);          // what is missing there stays as it is; false: no palette
QByteArray ListaDePaleta(const engine::Palette &paleta); // to be read by people
