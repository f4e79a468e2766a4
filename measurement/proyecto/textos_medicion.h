// Texts of measurement and budget.
#pragma once

#include "textos.h"

namespace textos {

// What the user is asked for
inline constexpr Texto IndicarSuperficiesAlCincuenta{
    u"Indicar a continuación superficies de terrazas, tendederos, etc. al 50%"};

// Messages and warnings
inline constexpr Texto AtencionDuplicidadCarpinterias{u"¡ATENCIÓN! el uso de esta opción puede causar la duplicidad de "
                                                      u"las carpinterías en la medición, utilicela con precaución"};
inline constexpr Texto ElementosSeleccionados{u" elemento(s) seleccionado(s)"};

// Labels and default names
inline constexpr Texto Superficie{u"Superficie:"};
inline constexpr Texto ParamentoVertical{u"Paramento vertical"};
inline constexpr Texto Suelo{u"Suelo"};
inline constexpr Texto Techo{u"Techo"};
inline constexpr Texto Tipo{u"Tipo"};

} // namespace textos
