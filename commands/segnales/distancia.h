// The distances typed for SDISTANCIA and STRIANGULA.
#pragma once

#include "longitud.h"

inline Longitud DistanciaSegnal, SegundaDistancia; // SegundaDistancia: from the second point of STRIANGULA
