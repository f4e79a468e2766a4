// Sizes on a sheet, where a drawing unit is about a millimetre of paper: those meant for the model can't be read there.
#pragma once

#include "document/document.h"

namespace engine {

// Of a text in the open space: as given, but on a sheet 2.5 mm when it would be tiny or huge.
double readableHeight(const Document &document, double height);

// On a sheet the dimension gets sizes of its own where the style's can't be read, in the style's proportions. They go
// with the next style; what the user gave it stays.
void setStyle(const Document &document, Dimension &dimension, DimensionStyleId style);

} // namespace engine
