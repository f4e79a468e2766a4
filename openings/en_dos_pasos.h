// Who erases a wall and draws another in its place, or a little aside, has moved it, whichever he does first: what
// tells about walls follows as if in one step.
#pragma once

#include "document/steps.h"

// What a step has changed, together with an earlier one that belongs to it. What followed then is back as it was
// before.
std::vector<engine::StepObserver::Touched> ConSuOtraMitad(engine::Document &documento,
                                                          std::vector<engine::StepObserver::Touched> cambios);
