// Sizes and measures on a sheet, where a drawing unit is about a millimetre of paper: texts and dimensions made for the
// model can't be read there, and what is dimensioned is what the sheet's viewports show.
#pragma once

#include "document/document.h"

namespace engine {

// Of a text in the open space: as given, but on a sheet 2.5 mm when it would be tiny or huge.
double readableHeight(const Document &document, double height);

// On a sheet the dimension gets sizes of its own where the style's can't be read, in the style's proportions. They go
// with the next style; what the user gave it stays. Between points in a viewport it measures the model, else millimetres
// of paper.
void setStyle(const Document &document, Dimension &dimension, DimensionStyleId style);

// A dimension that measures what its viewport shows goes on doing so in another one.
void followViewport(const Document &document, SpaceId space, Dimension &dimension, const Dimension &before);
// The same when viewports get another scale, or styles another factor.
void keepMeasures(Document &document, const std::function<void()> &change);

// The uppermost viewport of a sheet that shows the model at both points.
const Viewport *viewportUnder(const Document &document, SpaceId space, Point first, Point second);
Polyline frameOf(const Document &document, const Viewport &viewport); // on the sheet; an outline may clip it
// The uppermost viewport of a sheet that shows the model at a point; none beside them, and in the model.
const Viewport *viewportAt(const Document &document, SpaceId space, Point at);

} // namespace engine
