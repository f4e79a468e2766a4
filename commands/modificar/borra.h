// Erasing for the tools that take something away.
#pragma once

#include "document/document.h"

// Walls that go leave those around them whole. With `conHueco` openings go with their jambs, and the gaps stay.
void Borra(engine::Document &documento, std::vector<engine::Id> ids, bool conHueco = false);
