// Text sizes and outlines from one source, for screen, print, export and finding. Needs a QGuiApplication.
// A text's height is that of its capital letters; its box reaches from the deepest to the highest letter of the font.
// A text has its own width factor; multi-line texts and texts along an arc have the one of their style.
#pragma once

#include "document/document.h"

#include <array>

namespace engine::fonts {

inline constexpr double linePitch = 5. / 3; // of single-spaced lines, in text heights

// Bottom left, bottom right, top right, top left of the text's box, turned with it.
using Corners = std::array<Point, 4>;
// unitsPerMm: for texts of fixed height, which without it have their anchor point as box.
Corners corners(const Document &document, const Text &text, double unitsPerMm = 0);
Corners corners(const Document &document, const MultilineText &text, double unitsPerMm = 0);
double width(const Document &document, const QString &string, TextStyleId style, double height);
double height(const Document &document, const Text &text, double unitsPerMm = 0); // what it is drawn with
std::vector<QString> lines(const Document &document, const MultilineText &text);  // as wrapped
// A line between two letters, as high as they are.
struct Caret {
    Point bottom, top;
};
Caret caret(const Document &document, const Text &text, qsizetype position, double unitsPerMm = 0);
Caret caret(const Document &document, const MultilineText &text, qsizetype position, double unitsPerMm = 0);
// Its letters in texts of one line each and of one look, with their colours; 0: the entity's.
std::vector<std::pair<Text, Color>> pieces(const Document &document, const MultilineText &text);

void addShxFolder(const QString &folder); // where .shx fonts are looked for, without regard to case

} // namespace engine::fonts
