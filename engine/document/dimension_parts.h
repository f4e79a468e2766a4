// What a dimension consists of: for drawing, finding, exploding and export alike.
#pragma once

#include "document/document.h"

namespace engine {

// Sizes and colours that a dimension may have of its own: their numbers in DXF, and where style and dimension hold
// them.
template <class Value>
struct OwnVariable {
    int number;
    Value DimensionStyle::*inStyle;
    std::optional<Value> DimensionDetails::*inDimension;
};
inline constexpr OwnVariable<double> ownSizes[] = {
    {41, &DimensionStyle::arrowSize, &DimensionDetails::arrowSize},
    {42, &DimensionStyle::extensionOffset, &DimensionDetails::extensionOffset},
    {44, &DimensionStyle::extensionBeyond, &DimensionDetails::extensionBeyond},
    {140, &DimensionStyle::textHeight, &DimensionDetails::textHeight},
    {147, &DimensionStyle::textGap, &DimensionDetails::textGap}};
inline constexpr OwnVariable<Color> ownColors[] = {
    {176, &DimensionStyle::lineColor, &DimensionDetails::lineColor},
    {177, &DimensionStyle::extensionColor, &DimensionDetails::extensionColor},
    {178, &DimensionStyle::textColor, &DimensionDetails::textColor}};

// Extension lines, dimension line or arc, arrows, text. An arrow block is drawn for size 1, with its tip at the base
// point and its tail to the left; a style that names a block which the drawing lacks gets a solid arrow.
std::vector<Entity> dimensionParts(const Document &document, const Entity &dimension, bool extensionLines = true);

// For linear and aligned dimensions: the direction they measure in, and the place on their line beside a point.
Point measuredWay(const Dimension &dimension);
Point onItsLine(const Dimension &dimension, Point p);
double measurement(const Dimension &dimension); // a length in drawing units, or an angle in radians
QString measuredText(const Document &document, const Dimension &dimension);   // in the style's units
DimensionStyle styleOf(const Document &document, const Dimension &dimension); // with the dimension's own values
const QString &arrowOf(const Document &document, const Dimension &dimension); // the name of its arrow's block

} // namespace engine
