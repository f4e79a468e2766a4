// Texts of printing.
#pragma once

#include "textos.h"

namespace textos {

// Progress and status
inline constexpr Texto CargandoPlumillas{u"Cargandoplumillas..."};

// File filters and dialog titles
inline constexpr Texto FiltroDatosImpresion{u"Datos de impresión VARKO|*.PIM"};

// Labels and default names
inline constexpr Texto Papel{u"Papel"};

// Column titles
inline constexpr std::array<Texto, 3> TitulosImpresion{{{u"Color Dibujo"}, {u"Color Impresora"}, {u"Grosor"}}};

} // namespace textos
