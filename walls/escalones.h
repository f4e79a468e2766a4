// What closed a step beside a thicker wall that came, where the others have met without it since; or the place that a
// pillar has taken out of the wall that was there.
#pragma once

#include "document/document.h"

void QuitaEscalones(engine::Document &documento);
