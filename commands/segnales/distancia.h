// What the marks at typed distances share.
#pragma once

#include "longitud.h"

inline Longitud DistanciaSegnal, SegundaDistancia; // from the first point, and from the second one of STRIANGULA
