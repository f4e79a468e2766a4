// What walls do at the end of a step, and what stands in them: at that of a step which is only tried, too.
#pragma once

#include "en_muro.h"

Ajuste SiguenMuros(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
