// The window in which ESTIRA looks for corners.
#pragma once

#include "document/document.h"

// A wall along the window's edge and a corner on it go or stay as a whole, as their middle does; a pillar takes its
// covering along. Faces alone get theirs thicker.
engine::Box SinPartirMuros(const engine::Document &documento, engine::Box ventana, const engine::Transform &derecha);
