// An older drawing file as a value: header, layers, fonts, records and the section of its blocks.
#pragma once

#include "registros_vkd.h"

#include <optional>
#include <vector>

namespace vkd {

struct Archivo {
    char version = '4'; // '3' has no fonts
    std::int16_t capaActual = 1;
    std::vector<Capa> capas;
    std::vector<QByteArray> fuentes; // with the blanks that fill them up
    std::vector<Elemento> elementos;
    QByteArray bloques;  // the whole section
    bool danado = false; // it holds what could be read
};

std::optional<Archivo> LeeArchivo(QByteArrayView datos); // none: no such file
QByteArray EscribeArchivo(const Archivo &archivo);

} // namespace vkd
