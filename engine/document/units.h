// Units of lengths. Settings::realUnits and displayUnits count them from 1.
#pragma once

#include "document/document.h"

namespace engine {

// Metre, centimetre, millimetre, foot, inch, feet and inches.
inline constexpr std::array metresPerUnit{1.0, 0.01, 0.001, 0.3048, 0.0254, 0.0254};

// What one drawing unit is in the unit of its dimensions; a style may have a factor of its own beside that. Nothing in
// drawings of others, which don't say in which unit they measure.
std::optional<double> dimensionFactor(const Settings &settings);
std::uint8_t usualFormat(const Settings &settings); // for the unit of the dimensions
// Dimensions of that style tell their lengths in the unit of `now`. `before`: the factor until then.
void changeUnit(DimensionStyle &style, std::optional<double> before, const Settings &now);

} // namespace engine
