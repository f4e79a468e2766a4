// Texts of the wall tools.
#pragma once

#include "textos.h"

namespace textos {

// What the user is asked for
inline constexpr Texto IndiqueLinea{u"Indique una línea"};
inline constexpr Texto IndiqueLineaPerimetro{u"Indique una línea del perimetro"};
inline constexpr Texto IndiquePrimeraLineaOArco{u"Indique primera línea o arco"};
inline constexpr Texto IndiqueSegundoArco{u"Indique segundo arco"};
inline constexpr Texto PrimeraParticion{u"Primera partición"};
inline constexpr Texto IndiqueLineaBase{u"Indique línea base: "};
inline constexpr Texto IndiqueLineaBaseOLado{u"Indique línea base o lado de paralela: "};

// What the user is told
inline constexpr Texto NadaSeCierra{u"Aquí no se cierra ningún recinto"};
inline constexpr Texto NoCabeEnArco{u"El muro no cabe dentro del arco"};
inline constexpr Texto NoSonPareja{u"Una partición sale de dos líneas o de dos arcos que no sean ya de un muro"};

// Labels and default names
inline constexpr Texto MurosNuevos{u"Muros nuevos: "};
inline constexpr Texto MuroParalelo{u"Muro Paralelo"};
inline constexpr Texto NumeroDivisiones{u"Nº Div."};
inline constexpr Texto Parametros{u"Parámetros"};

} // namespace textos
