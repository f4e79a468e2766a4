// Drawings that came with heights are laid flat.
#pragma once

#include "document/document.h"

// All points of lines, curves, texts, points, hatches and inserts of the open layout; one undo step.
void ConvierteA2D(engine::Document &document);
