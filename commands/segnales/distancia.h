// What the marks at typed distances share.
#pragma once

#include "longitud.h"

inline Longitud DistanciaSegnal; // of SDISTANCIA, and from the first point of STRIANGULA
