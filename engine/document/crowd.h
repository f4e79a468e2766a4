// Blocks within blocks: a few lines of a file may stand for more entities than any picture can show.
#pragma once

#include "document/document.h"

namespace engine {

inline constexpr int mostInBlocks = 20'000'000;             // that one picture draws
double entitiesIn(const Document &document, SpaceId space); // each insert counts for all that it shows

} // namespace engine
