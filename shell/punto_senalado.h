// What the pointer shows while right angles lead just past it. `raton` is where it is, before snaps and right angles.
#pragma once

#include "view/drawing_view.h"

// A definite point, such as a corner, beside the one that was given.
std::optional<engine::Point> PuntoSenalado(const engine::DrawingView &vista, engine::Point raton, engine::Point dado);
// Whether the last point was given by eye: neither typed, nor on the grid, nor a definite one of what is there. On a
// line it was only when it may go along that.
bool DadoAOjo(const engine::DrawingView &vista, engine::Point raton, bool sobreLineas = false);
