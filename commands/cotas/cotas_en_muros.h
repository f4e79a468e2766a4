// A dimension goes on measuring the walls and openings that it was drawn for, whatever tool moves them.
#pragma once

#include "document/steps.h"

// What a step has changed; told when the walls have followed.
void SiguenCotas(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
// At the free end of a wall that is lengthened or shortened. Where another one is they stay.
void SiguenCotas(engine::Document &documento, const std::vector<engine::Id> &suyas, engine::Point desde,
                 engine::Point hasta);
