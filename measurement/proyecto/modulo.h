// The user's measurement: the working project and the working price base, with the lists that show them.
#pragma once

#include "listas.h"

namespace medicion {

struct Modulo {
    Modulo();
    Base base;
    Listas listas{base};
};

// Opened by whoever first asks for it, closed when the program ends.
Modulo &ModuloDatosMedicion();

} // namespace medicion
