// Chains of dimensions.
#pragma once

#include "document/steps.h"

inline bool CintaCorrida = false; // running totals, as the dimension style dialog says
// Totals that count from an end of a dimension go on doing so when only that end is moved. What a step has changed.
void SigueCintaCorrida(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
// A chain goes on from one point to the next when a window has been moved past another one.
void OrdenaCadenas(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
// One that still measures the same points goes along their walls only with its whole chain.
void VuelveASuCadena(engine::Document &documento, const engine::Document &antes, engine::Id cota);
