// Chains of dimensions.
#pragma once

inline bool CintaCorrida = false; // running totals, as the dimension style dialog says
