// A wall that was moved or turned leaves the others whole, and joins where it arrives, whatever tool it was.
#pragma once

#include "document/steps.h"

// What a step has changed; told before it ends, so that one undo takes all of it back.
void JuntaMurosMovidos(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
// Walls from elsewhere keep the corners that they make together, and join what else is there with their other ends.
void JuntaMurosLlegados(engine::Document &documento, std::span<const engine::Id> ids);
