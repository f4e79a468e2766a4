// Texts of printing.
#pragma once

#include "textos.h"

namespace textos {

// File filters and dialog titles
inline constexpr Texto FiltroDatosImpresion{u"Datos de impresión VARKO|*.PIM"};

// Column titles
inline constexpr std::array<Texto, 3> TitulosPlumillas{{{u"Color Dibujo"}, {u"Color Impresora"}, {u"Grosor"}}};

} // namespace textos
