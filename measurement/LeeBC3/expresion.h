// Measurement lines may say how their figures are taken: "a*b+2*(c-0,10)".
#pragma once

#include "numeros.h"

#include <array>

namespace medicion::bc3 {

// "a" to "d" are the given values, "p" is pi. Empty when the text is no expression.
Medida Calcula(const QString &texto, const std::array<double, 4> &valores);

} // namespace medicion::bc3
