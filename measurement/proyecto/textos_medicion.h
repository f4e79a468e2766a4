// Texts of measurement and budget.
#pragma once

#include "textos.h"

namespace textos {

// What the user is asked for
inline constexpr Texto IndicarSuperficiesAlCincuenta{
    u"Indicar a continuación superficies de terrazas, tendederos, etc. al 50%"};

// Questions
inline constexpr Texto GuardarBaseEnCurso{u"¿Guardar Base de Datos en curso?"};
inline constexpr Texto GuardarProyectoEnCurso{u"¿Guardar Proyecto en curso?"};
inline constexpr Texto IncluirReferenciasBaseGeneral{u"¿Incluir referencias de la Base de Datos General?"};
inline constexpr Texto La{u"La "};
inline constexpr Texto ClaseCalidad{u"calidad"};
inline constexpr Texto ClasePartida{u"partida"};
inline constexpr Texto YaEstaEnElProyecto{u"ya está en el proyecto, ¿Reemplazar?"};

// Messages and warnings
inline constexpr Texto ProyectoNoGuardado{u"No se pudo guardar el Proyecto"};
inline constexpr Texto ProyectoNoAbierto{u"No se pudo abrir el Proyecto"};
inline constexpr Texto ProyectoNoCreado{u"No se pudo crear un Nuevo Proyecto"};
inline constexpr Texto AtencionDuplicidadCarpinterias{u"¡ATENCIÓN! el uso de esta opción puede causar la duplicidad de "
                                                      u"las carpinterías en la medición, utilicela con precaución"};
inline constexpr Texto NoExisteBaseEnProyecto{u"No existe Base de datos en el actual Proyecto"};
inline constexpr Texto BaseNoCreada{u"No se pudo crear la nueva base"};
inline constexpr Texto DiscoLleno{u"El disco está lleno. No se ha cambiado nada."};
inline constexpr Texto BaseEnUso{u"Otro programa está usando la base de datos. No se ha cambiado nada."};
inline constexpr Texto BaseSinPermiso{u"No se puede escribir en la base de datos: "};
inline constexpr Texto NoEsBaseDeDatos{u"El archivo no es una base de datos de mediciones, o está dañado"};

// Progress and status
inline constexpr Texto CalculandoPresupuesto{u"Calculando Presupuesto..."};
inline constexpr Texto ActualizandoTablasProyecto{u"Actualizando Tablas de Proyecto..."};
inline constexpr Texto ActualizandoTablasBase{u"Actualizando Tablas Base de Datos..."};
inline constexpr Texto LeyendoArchivosMediciones{u"Leyendo archivos de mediciones ..."};

// File filters and dialog titles
inline constexpr Texto FiltroBaseDeDatos{u"Archivos de Base de Datos (*.MDB)|*.mdb"};
inline constexpr Texto FiltroBC3{u"Archivos BC3 (*.BC3)|*.bc3"};
inline constexpr Texto GuardarBaseDeDatos{u"Guardar Base de Datos"};
inline constexpr Texto GuardarProyecto{u"Guardar Proyecto"};
inline constexpr Texto AbrirBaseDeDatos{u"Abrir Base de Datos"};
inline constexpr Texto AbrirProyecto{u"Abrir Proyecto"};
inline constexpr Texto BaseDeDatosDestino{u"Base de Datos de destino"};
inline constexpr Texto AbrirArchivoBC3{u"Abrir Archivo BC3"};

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
