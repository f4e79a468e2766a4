// The sheet for the sample of a style: it has the background and colours of the user's drawing.
#pragma once

#include "document/document.h"

struct HojaMuestra {
    explicit HojaMuestra(const engine::Document &documento);
    engine::Document hoja;
    engine::Color color; // that new entities have in the drawing
};
