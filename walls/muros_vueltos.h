// Walls that were cut out and are pasted where they stood: all joints are again what they were.
#pragma once

#include "document/document.h"

// `caras` have just come. False: one of the last steps did not take just these away, or others have changed there since.
bool VuelvenMuros(engine::Document &documento, const std::vector<engine::Id> &caras);
