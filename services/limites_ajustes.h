// What the whole-number settings may be: typed in the preferences, and taken from the file.
#pragma once

#include "ajustes.h"

struct LimitesAjuste {
    int Ajustes::*valor;
    int minimo, maximo;
};

inline constexpr LimitesAjuste LimitesAjustes[] = {{&Ajustes::DimensionEjes, 0, 10000},
                                                   {&Ajustes::DimensionAproximacion, 1, 100},
                                                   {&Ajustes::DimensionPinzamiento, 1, 100},
                                                   {&Ajustes::DimensionMarcadores, 1, 100},
                                                   {&Ajustes::DimensionSenales, 0, 100},
                                                   {&Ajustes::ResolucionArcos, 1, 100000},
                                                   {&Ajustes::TamanoJPG, 1, 20000},
                                                   {&Ajustes::CalidadJPG, 1, 100},
                                                   {&Ajustes::IntervaloCopiaSeguridad, 0, 10000},
                                                   {&Ajustes::DiasBorradoCopiaSeguridad, 0, 10000}};
