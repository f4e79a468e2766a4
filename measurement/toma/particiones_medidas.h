// Partitions: pieces of wall put together by thickness and direction, as the measurement wants them.
#pragma once

#include "lectura/partes.h"
#include "referencias.h"

namespace medicion {

struct Agrupacion {
    bool agrupa = true;       // else each run of pieces that touch stands by itself
    bool orientacion = false; // grouped by direction too
    double referencia = 0;    // degrees; directions count from here
};
struct Particion {
    int milimetros = 0;
    QString referencia{};
    QString orientacion{};                  // "90.000", or "Curva"
    double largo = 0;                       // metres
    std::vector<engine::Id> carpinterias{}; // the insert of each, or a jamb
};
// The thickest first.
std::vector<Particion> AgrupaParticiones(const engine::Document &documento, PartesMuros muros, const Agrupacion &como,
                                         const Referencias &referencias);

} // namespace medicion
