// What stands in walls that lie upon one another: of two openings in one gap, and of two pillars in one place, the one
// that was there stays, or the first copy.
#pragma once

#include "document/steps.h"

void QuitaDobles(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
