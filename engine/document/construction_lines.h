// Lines of other programs that are endless to both sides, or to one. They have two points of their line.
#pragma once

#include "document/entity.h"

namespace engine {

bool isEndless(const Foreign &foreign);
Line partOf(const Foreign &endless, const Box &region); // all that crosses the region, and more

} // namespace engine
