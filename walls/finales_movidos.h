// Ends of walls that go elsewhere alone: pulled by a grip, or stretched.
#pragma once

#include "document/steps.h"

// `movidos` are faces of walls that went whole.
void JuntaFinalesMovidos(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios,
                         const std::vector<engine::Id> &movidos);
