// The pieces of a wall that was broken are walls again.
#pragma once

#include "document/document.h"

// Links the pieces of both faces, or of both jambs, where they stand opposite each other. One alone becomes a plain
// line.
void EnlazaRestos(engine::Document &documento, std::vector<engine::Id> unas, std::vector<engine::Id> otras);
