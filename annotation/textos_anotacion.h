// Texts of texts, blocks, styles and hatches.
#pragma once

#include "textos.h"

namespace textos {

// Messages and warnings
inline constexpr Texto LineaConProblemas{u"La línea señalada tiene problemas"};
inline constexpr Texto Grueso0{u"Grueso 0"};

// Labels and default names
inline constexpr Texto NuevoEstilo{u"Nuevo Estilo"};
inline constexpr Texto Patron{u"Patrón"};
inline constexpr Texto Espaciado{u"Espaciado"};

} // namespace textos
