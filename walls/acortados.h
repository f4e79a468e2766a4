// A wall that is shortened into the one at which its other end stands is no more: that one is whole, or makes a corner.
#pragma once

#include "cara.h"
#include "document/steps.h"

// Whether the free end of a straight face goes into a wall that lies across its other end, or through it. Beside an
// opening it closes the corner.
bool AcabaEnSuUnion(const engine::Document &documento, const engine::Line &antes, const engine::Line &ahora,
                    const Muro &muro);

// Whether a piece of a wall has gone past its other end, over the wall or the opening that follows there, if `lineas`
// takes its faces or jambs. `caras` are the straight faces that were stretched, as they were before.
bool TapaLoQueSigue(const engine::Document &documento, const std::vector<engine::EntityPtr> &caras,
                    const engine::Filter &lineas);

// Gives what the step has changed then.
std::vector<engine::StepObserver::Touched> QuitaAcortados(engine::Document &documento,
                                                          const std::vector<engine::StepObserver::Touched> &cambios);
