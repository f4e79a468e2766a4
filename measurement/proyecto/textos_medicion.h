// Texts of measurement and budget.
#pragma once

#include "textos.h"

namespace textos {

// What the user is asked for
inline constexpr Texto IndicarSuperficiesAlCincuenta{
    u"Indicar a continuación superficies de terrazas, tendederos, etc. al 50%"};

// Questions
inline constexpr Texto IncluirReferenciasBaseGeneral{u"¿Incluir referencias de la Base de Datos General?"};
inline constexpr Texto La{u"La "};
inline constexpr Texto ClaseCalidad{u"calidad"};
inline constexpr Texto ClasePartida{u"partida"};
inline constexpr Texto YaEstaEnElProyecto{u"ya está en el proyecto, ¿Reemplazar?"};

// Messages and warnings
inline constexpr Texto AtencionDuplicidadCarpinterias{u"¡ATENCIÓN! el uso de esta opción puede causar la duplicidad de "
                                                      u"las carpinterías en la medición, utilicela con precaución"};
inline constexpr Texto DiscoLleno{u"El disco está lleno. No se ha cambiado nada."};
inline constexpr Texto BaseEnUso{u"Otro programa está usando la base de datos. No se ha cambiado nada."};
inline constexpr Texto BaseSustituida{
    u"Otro programa ha abierto otro proyecto u otra base de precios, que es lo que se "
    u"ve ahora también aquí. No se ha cambiado nada."};
inline constexpr Texto BaseSinPermiso{u"No se puede escribir en la base de datos: "};
inline constexpr Texto NoEsBaseDeDatos{u"El archivo no es una base de datos de mediciones, o está dañado"};
inline constexpr Texto ElementosSeleccionados{u" elemento(s) seleccionado(s)"};

// Labels and default names
inline constexpr Texto Superficie{u"Superficie:"};
inline constexpr Texto Edificio1{u"Ed.1"};
inline constexpr Texto Planta1{u"Pl.1"};
inline constexpr Texto SinCapitulo{u"Sin capítulo"};
inline constexpr Texto ParamentoVertical{u"Paramento vertical"};
inline constexpr Texto Suelo{u"Suelo"};
inline constexpr Texto Techo{u"Techo"};
inline constexpr Texto Tipo{u"Tipo"};

} // namespace textos
