// What the sample of a style is drawn on: a sheet that looks like the user's drawing.
#pragma once

#include "document/document.h"

struct HojaMuestra {
    explicit HojaMuestra(const engine::Document &documento);
    engine::Document hoja;
    engine::Color color; // that new entities have in the drawing
};
