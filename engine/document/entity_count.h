// How many entities a drawing shows. Blocks within blocks may make of a few lines more than any picture can hold.
#pragma once

#include "document/document.h"

namespace engine {

inline constexpr int mostInBlocks = 20'000'000;              // that one picture draws
double entityCount(const Document &document, SpaceId space); // each insert counts with all that it shows

} // namespace engine
