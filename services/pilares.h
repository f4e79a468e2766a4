// Blocks of pillars: the outline first, then the axes that the settings ask for.
#pragma once

#include "document/document.h"

// Two lines that cross in the middle of a pillar of that size and reach beyond it; none when the settings want none.
std::vector<engine::Entity> EjesPilar(const engine::Document &document, double width, double depth);
void RehacePilares(engine::Document &document); // after the settings have changed
