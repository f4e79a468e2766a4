// Walls that lie upon a part of another one that runs beside them, or on another layer: nobody builds that, and both
// are measured.
#pragma once

#include "cara.h"
#include "document/steps.h"

bool EstaSobre(const Muro &uno, const Muro &otro); // the same stretch of the same wall
bool TapaUnaParte(const engine::Document &documento, engine::Id una,
                  engine::Id otra); // a thicker one may cover it whole
// How many a step has drawn or moved so.
std::size_t MurosEncimados(const engine::Document &documento,
                           const std::vector<engine::StepObserver::Touched> &cambios);
