// Units of lengths. Settings::realUnits and displayUnits count them from 1.
#pragma once

#include "document/document.h"

namespace engine {

// Metre, centimetre, millimetre, foot, inch, feet and inches.
inline constexpr std::array metresPerUnit{1.0, 0.01, 0.001, 0.3048, 0.0254, 0.0254};

// In which its dimensions measure; a style may have a factor of its own beside that. `own`: that of the drawing.
int dimensionUnit(const Document &document, int own);
// The same as a factor: what one drawing unit is in their unit.
double dimensionFactor(const Document &document);

} // namespace engine
