// What is left of a wall that was broken.
#pragma once

#include "document/document.h"

// The pieces of both faces, or of both jambs. Those that stand opposite each other belong together, as the old ones
// did. One alone is a plain line.
void EnlazaRestos(engine::Document &documento, std::vector<engine::Id> unas, std::vector<engine::Id> otras);
