// What the user types for a wall tool holds for the plain tool beside it too.
#pragma once

#include <QString>

inline QString formaArco = "P";      // ARCO, MCURVO: through three points, or R: by the centre
inline double distanciaParalela = 0; // PARALELA, MPARALELO
inline int numeroDivisiones = 2;     // SPIGUALES, DIVIDE
