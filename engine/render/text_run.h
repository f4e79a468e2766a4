// Texts laid out letter by letter: what boxes are measured on, and what the renderer draws.
#pragma once

#include "document/document.h"
#include "render/face.h"

namespace engine::fonts {

// A piece of text on one straight base line. Its own measure: capital letters 1 high, x along the line from 0.
struct Run {
    struct Letter {
        const Glyph *glyph;
        double x;
    };
    struct Bar { // underlined, struck out
        double from, to, y;
    };
    static constexpr double barHeight = 0.07;
    std::vector<Letter> letters;
    std::vector<Bar> bars;
    double width = 0;
    bool strokes = false;
    Transform toDrawing{};
    Color color = 0; // 0: the entity's

    QPainterPath path(bool small = false) const; // in drawing units
};
std::vector<Run> runs(const Document &document, const Text &text, double unitsPerMm);
std::vector<Run> runs(const Document &document, const MultilineText &text, double unitsPerMm);
std::vector<Run> runs(const Document &document, const ArcText &text);

} // namespace engine::fonts
