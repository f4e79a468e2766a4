// Texts of openings and the joinery schedule.
#pragma once

#include "textos.h"

namespace textos {

// Questions
inline constexpr Texto EliminarTodosLosDatos{u"¿Está seguro de eliminar todos los datos?"};

// Messages and warnings
inline constexpr Texto AnadirCarpinteriasAMemoria{u"Se van a añadir a los datos de la Memoria todos los elementos de "
                                                  u"carpintería del dibujo actual que no estén en capas desactivadas."};
// Asks about saving, unlike the questions on deleting around it, so a yes here must not be handled
// as consent to lose data.
inline constexpr Texto MemoriaCarpinteriaEnCurso{u"Hay una Memoria de Carpintería en curso ¿Desea guardarla?"};
// Ends in a colon, so that what names the row can follow.
inline constexpr Texto ConformeEliminarFila{u"Conforme con eliminar la fila:"};
// Both literals join into one text; the space that ends the first keeps the words apart.
inline constexpr Texto EliminarAsignacionBloques{
    u"Se van a eliminar permanentemente todos los datos de asignación de bloques al dibujo de la Memoria de "
    u"Carpintería actualmente en curso"};

// File filters and dialog titles
inline constexpr Texto ArchivosMemoriaCarpinteria{u"Archivos Memoria de Carpintería"};
inline constexpr Texto ArchivosPreferenciasCarpinteria{u"Archivos Preferencias M. Carpintería"};

// The hand, behind a description
inline constexpr Texto ManoIzquierda{u" / Mano izquierda"};
// Brings its own space and slash, so it goes straight behind a description.
inline constexpr Texto ManoDerecha{u" / Mano derecha"};

// Column titles
inline constexpr std::array<Texto, 9> TitulosMemoria{
    {{u"Tipo"}, {u"Modelo"}, {u"Color"}, {u"Descripción"}, {u"Long."}, {u"Alt."}, {u"Uds."}, {u"Bloque"}, {u"Mano"}}};
// The place of a title is its column. A fifth title wouldn't compile, while a missing one would go
// unnoticed and leave the last empty.
inline constexpr std::array<Texto, 4> TitulosListaCarpinteria{
    {{u"Descripción"}, {u"Dimensiones"}, {u"Nº de unidades"}, {u"Modelo"}}};

} // namespace textos
