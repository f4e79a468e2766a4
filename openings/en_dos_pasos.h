// Who erases a wall and draws another in its place, or a little aside, has moved it, whichever he does first: what
// tells about walls follows as if in one step.
#pragma once

#include "document/steps.h"

// Those that were erased before the drawing was saved, as long as dimensions still end at them: as if by a first step.
std::vector<engine::StepObserver::Touched> MurosQueFaltan(engine::Document &documento);
// What a step has changed, together with an earlier one that belongs to it. When the user has done nothing meanwhile to
// what had followed then, that is as it was before, and `cambios` are all, too.
std::vector<engine::StepObserver::Touched> ConSuOtraMitad(engine::Document &documento,
                                                          std::vector<engine::StepObserver::Touched> &cambios,
                                                          const std::vector<engine::StepObserver::Touched> &faltaban);
