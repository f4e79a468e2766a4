// What the marks at typed distances share.
#pragma once

inline double DistanciaSegnal = 0; // of SDISTANCIA, and from the first point of STRIANGULA; drawing units
