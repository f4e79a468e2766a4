// Sizes and measures on a sheet, where a drawing unit is about a millimetre of paper: texts and dimensions made for the
// model can't be read there, and dimensions measure the model that the sheet's viewports show.
#pragma once

#include "document/document.h"

namespace engine {

// The height for a new text: as given, but on a sheet 2.5 mm where that would be tiny or huge.
double readableHeight(const Document &document, double height);

// For a dimension that is placed, or gets another style. On a sheet it gets sizes of its own where the style's can't be
// read, and a factor: between points in a viewport it measures the model, else millimetres of paper.
void setStyle(const Document &document, Dimension &dimension, DimensionStyleId style);

// A viewport gets another scale: dimensions over it go on measuring the model.
void setScale(Document &document, Id viewport, double scale);
// Before the styles of dimensions get another factor, for another unit: so do the dimensions that have one of their
// own, also those that an undo brings back. What measures millimetres of paper goes on doing so. `before` and `now`:
// what one drawing unit was and is in the unit of the dimensions.
void prepareUnit(Document &document, std::optional<double> before, double now);

// The uppermost viewport of a sheet that shows the model at both points.
const Viewport *viewportUnder(const Document &document, SpaceId space, Point first, Point second);
Polyline frameOf(const Document &document, const Viewport &viewport); // on the sheet; an outline may clip it
// The uppermost viewport of a sheet that shows the model at a point; none beside them, and in the model.
const Viewport *viewportAt(const Document &document, SpaceId space, Point at);

} // namespace engine
