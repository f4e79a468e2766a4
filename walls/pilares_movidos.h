// Pillars that were moved, copied or erased, and those from which walls have gone, or to which they have come.
#pragma once

#include "document/steps.h"

// `todos`: what the step has changed until now, also walls that made way and pillars that came along with walls.
void AjustaPilares(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &todos,
                   const std::vector<engine::StepObserver::Touched> &cambios);
// One without a covering lies on its walls, also on the pieces and the hatches that have come since.
void SubePilares(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
