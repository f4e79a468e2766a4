// How an object is turned that is placed on what lies there.
#pragma once

#include "view/drawing_view.h"

// Along a line, at a tangent to a circle or arc, with its back to a wall; radians. Nothing: there is none of them.
std::optional<double> OrientacionEn(const engine::DrawingView &view, engine::Point at);
