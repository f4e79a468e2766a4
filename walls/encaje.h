// A copy whose place was given in rounded figures, as happens in a slanted row of houses, misses the walls that it
// shares with others by a hair. It goes onto them.
#pragma once

#include "document/document.h"

#include <functional>

// `copia` makes the copies; all of it is one step.
std::vector<engine::Id> Encajadas(engine::Document &documento, const std::function<std::vector<engine::Id>()> &copia);
