// Texts of printing.
#pragma once

#include "textos.h"

namespace textos {

// Column titles
inline constexpr std::array<Texto, 3> TitulosPlumillas{{{u"Color Dibujo"}, {u"Color Impresora"}, {u"Grosor"}}};

} // namespace textos
