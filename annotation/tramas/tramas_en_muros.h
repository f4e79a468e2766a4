// The hatch of walls or of a room goes on filling them, whatever tool changes them. One that is drawn freely stays.
#pragma once

#include "document/steps.h"

class SitiosEnMuros;

// What a step has changed; told when the walls have followed. Gives how many stay as they were although their walls
// have changed: they are on a locked layer, or nothing clear is left to fill.
int SiguenTramas(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios,
                 const SitiosEnMuros &sitios);
