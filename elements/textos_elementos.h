// Texts of pillars, stairs and distributions.
#pragma once

#include "textos.h"

namespace textos {

// What the user is asked for
inline constexpr Texto IndicarPuntoArranque{u"Indicar punto de arranque"};
inline constexpr Texto IndicarDireccionTramo{u"Indicar dirección de tramo"};
// Separate from IndicarPuntoArranque despite the similar words: a change to one does not reach the
// other.
inline constexpr Texto IndiquePuntoArranque{u"Indique el punto de arranque"};
inline constexpr Texto IndiquePuntoFinalODireccion{u"Indique el punto final o la dirección"};
inline constexpr Texto IndiqueSegundoPuntoFinalODireccion{u"Indique el segundo punto final o la dirección"};

// Messages and warnings
inline constexpr Texto RebasaLongitudFila{u"Con los datos actuales se rebasa la longitud de fila indicada"};
// Rebasa() tests one direction at a time, so rows and columns have a text each.
inline constexpr Texto RebasaLongitudColumna{u"Con los datos actuales se rebasa la longitud de columna indicada"};
// The 20000 repeats maximoElementos and must be changed together with it.
inline constexpr Texto NadaDistribuido{
    u"No se ha colocado ningún elemento: no caben entre los puntos indicados, o son más de 20000."};
// Describes the case that FaltanDatos() detects, where both values are exactly 0.
inline constexpr Texto DatosInsuficientesDistribucion{
    u"Datos insuficientes, el nº de elementos y la distancia entre ellos no pueden ser simultaneamente igual a cero"};

} // namespace textos
