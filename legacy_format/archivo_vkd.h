// An older drawing file as a value: header, layers, fonts, records and the section of its blocks.
#pragma once

#include "registros_vkd.h"

#include <array>
#include <optional>
#include <vector>

namespace vkd {

// The definition of a block. Its figures have the colour, the line type and the layer of the insert.
struct Bloque {
    QByteArray nombre;                // as the inserts write it
    std::array<float, 4> extension{}; // lowest x and y, highest x and y; only written
    Puntos borrado{};                 // the outline of what it hides; only read
    std::vector<Elemento> elementos{};
};

struct Archivo {
    char version = '4'; // '3' has no fonts
    std::int16_t capaActual = 1;
    std::vector<Capa> capas;
    std::vector<QByteArray> fuentes; // with the blanks that fill them up
    std::vector<Elemento> elementos;
    std::vector<Bloque> bloques;
    bool danado = false; // it holds what could be read
};

std::optional<Archivo> LeeArchivo(QByteArrayView datos); // none: no such file
QByteArray EscribeArchivo(const Archivo &archivo);

} // namespace vkd
