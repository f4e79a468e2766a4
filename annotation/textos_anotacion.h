// Texts of texts, blocks, styles and hatches.
#pragma once

#include "textos.h"

namespace textos {

// What the user is asked for
inline constexpr Texto IncrementoRotacion{u"Incremento de rotación"};
inline constexpr Texto NuevoNombreGrupo{u"Nuevo nombre de grupo"};
inline constexpr Texto IndicarBloqueAModificar{u"Indicar el Bloque a modificar"};
inline constexpr Texto IndicarBloque{u"indicar Bloque"};
inline constexpr Texto IndicarArco{u"Indicar el arco"};

// Messages and warnings
inline constexpr Texto SeVaAEliminarGrupo{u"Se va a eliminar el grupo: "};
inline constexpr Texto ProblemasEstilosTexto{u"El dibujo tiene graves problemas con los Estilos de Texto"};
inline constexpr Texto BloquesDeformados{u"No se pueden modificar Bloques deformados"};
inline constexpr Texto AccionNoValidaEnBloque{u"Acción no válida modificando un bloque"};
inline constexpr Texto NombreBloqueNoValido{u"Nombre de Bloque reservado o no válido"};

// Progress and status
inline constexpr Texto ObjetosConvertidos{u" Objetos convertidos en bloques"};

// File filters and dialog titles
inline constexpr Texto FiltroPaleta{u"Datos de paleta VARKO|*.PAL"};
inline constexpr Texto ModificarBloque{u"Modificar Bloque"};
inline constexpr Texto FinalizarModificacionBloque{u"Finalizar modificación de Bloque"};

// Labels and default names
inline constexpr Texto Crear{u"Crear"};
inline constexpr Texto Redefinir{u"Redefinir"};
inline constexpr Texto Grabar{u"Grabar"};
inline constexpr Texto NuevoEstilo{u"Nuevo Estilo"};
inline constexpr Texto Patron{u"Patrón"};
inline constexpr Texto Espaciado{u"Espaciado"};

} // namespace textos
