// Walls that lie upon a part of another one that runs beside them: nobody builds that, and both are measured.
#pragma once

#include "document/steps.h"

bool TapaUnaParte(const engine::Document &documento, engine::Id una,
                  engine::Id otra); // a thicker one may cover it whole
// How many a step has drawn or moved so.
std::size_t MurosEncimados(const engine::Document &documento,
                           const std::vector<engine::StepObserver::Touched> &cambios);
