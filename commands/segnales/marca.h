// Marks: points of reference that attract the pointer while a command asks.
#pragma once

#include "document/document.h"

// In one undo step.
void ColocaSegnales(engine::Document &documento, std::span<const engine::Point> puntos);
