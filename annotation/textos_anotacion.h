// Texts of texts, blocks, styles and hatches.
#pragma once

#include "textos.h"

namespace textos {

// What the user is asked for
inline constexpr Texto NuevoNombreGrupo{u"Nuevo nombre de grupo"};
inline constexpr Texto IndicarArco{u"Indicar el arco"};

// Messages and warnings
inline constexpr Texto SeVaAEliminarGrupo{u"Se va a eliminar el grupo: "};
inline constexpr Texto NombreBloqueNoValido{u"Nombre de Bloque reservado o no válido"};
inline constexpr Texto LineaConProblemas{u"La línea señalada tiene problemas"};
inline constexpr Texto Grueso0{u"Grueso 0"};
inline constexpr Texto CreandoZonasOcultacion{u"Creando zonas de ocultación de textos. Espere..."};
inline constexpr Texto RegenerandoTextosYBloques{u"Regenerando Textos y Bloques. Espere..."};

// Labels and default names
inline constexpr Texto Crear{u"Crear"};
inline constexpr Texto Redefinir{u"Redefinir"};
inline constexpr Texto NuevoEstilo{u"Nuevo Estilo"};
inline constexpr Texto Patron{u"Patrón"};
inline constexpr Texto Espaciado{u"Espaciado"};

} // namespace textos
