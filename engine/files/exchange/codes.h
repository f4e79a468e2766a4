// Colours, weights and the like have other numbers in DXF and DWG than here.
#pragma once

#include "document/tables.h"

namespace engine::files {

// There 0 is by block and 256 by layer; a layer that is off has a negative colour.
Color colorFrom(int theirs);
int colorTo(Color ours);

// There weights are hundredths of a mm out of a fixed row; −1 by layer, −2 by block, −3 the thinnest.
inline constexpr int lineWeights[] = {0,  5,  9,  13, 15, 18,  20,  25,  30,  35,  40,  50,
                                      53, 60, 70, 80, 90, 100, 106, 120, 140, 158, 200, 211};
float weightFrom(int hundredths);
int weightTo(float mm);

// Horizontal 0 left, 1 centre, 2 right, 4 in the middle of everything; vertical 0 base line, 1 bottom, 2 middle, 3 top.
struct Alignment {
    HAlign horizontal = HAlign::Left;
    VAlign vertical = VAlign::Baseline;
    friend bool operator==(Alignment, Alignment) = default;
};
Alignment alignmentFrom(int horizontal, int vertical);
std::pair<int, int> alignmentTo(Alignment ours);
// Texts of several lines: 1 to 9, from the top left row by row.
Alignment attachmentFrom(int attachment);
int attachmentTo(Alignment ours);

// The line types that every drawing has, by their names; nothing for those of the drawing's own.
std::optional<LinetypeCode> fixedLinetype(QStringView name);
QString fixedLinetypeName(LinetypeCode code); // empty for the drawing's own

// From the plane that a normal gives to ours, seen from above: DXF and DWG keep flat entities in such a plane.
bool inOurPlane(Point normal);
Transform fromPlane(Point normal, double elevation = 0);

// The family of a font file, and the file of a family; .shx files are both.
QString fontFrom(const QString &file);
QString fontTo(const QString &family);

} // namespace engine::files
