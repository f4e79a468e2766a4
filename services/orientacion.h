// How an object is turned that is placed on what lies there.
#pragma once

#include "view/drawing_view.h"

// Along a line or the side of a figure, or at a tangent to a curve; radians. Nothing: it is none of them.
std::optional<double> DireccionEn(const engine::Entity &entity, engine::Point at);

// The same of what lies there, 0 when it has none. Nothing: there is only ground, such as a scanned plan or a hatch.
std::optional<double> DireccionBajo(const engine::DrawingView &view, engine::Point at);

// The direction of what lies there, with its back to a wall, and that side of the wall, also before a window or a door.
struct Orientacion {
    double rumbo;
    std::optional<engine::Line> cara{};
    bool hueco = false; // there the side is only thought
};
std::optional<Orientacion> OrientacionEn(const engine::DrawingView &view, engine::Point at);
