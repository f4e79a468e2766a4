// How an object is turned that is placed on what lies there.
#pragma once

#include "view/drawing_view.h"

// Along a line, or at a tangent to a circle or an arc, in radians; 0 on other things. Nothing: there is only ground,
// such as a scanned plan or a hatch.
std::optional<double> DireccionBajo(const engine::DrawingView &view, engine::Point at);

// The direction of an object that stands with its back to a wall. Nothing: no line, circle or arc lies there.
struct Orientacion {
    double rumbo;
    std::optional<engine::Line> cara{}; // of a straight wall
};
std::optional<Orientacion> OrientacionEn(const engine::DrawingView &view, engine::Point at);
