// A wall that is shortened into the one at which its other end stands is no more: that one is whole, or makes a corner.
#pragma once

#include "document/steps.h"

// Gives what the step has changed then.
std::vector<engine::StepObserver::Touched> QuitaAcortados(engine::Document &documento,
                                                          const std::vector<engine::StepObserver::Touched> &cambios);
