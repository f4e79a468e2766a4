// Who draws a wall aside and then erases the old one has moved it: what tells about walls follows as if in one step.
#pragma once

#include "document/steps.h"

// What a step has changed, together with the one that drew the new wall. What followed then is back as it was before.
std::vector<engine::StepObserver::Touched> ConElDibujado(engine::Document &documento,
                                                         std::vector<engine::StepObserver::Touched> cambios);
