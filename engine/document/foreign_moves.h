// The data of a foreign entity stays as its file had it. Where the entity went since then stands behind it, in a
// comment of that format (code 999), for whoever writes it again.
#pragma once

#include "document/entity.h"

namespace engine {

void noteMove(Foreign &foreign, const Transform &by);
std::optional<Transform> movedBy(const Foreign &foreign); // none: it stands where its file had it

} // namespace engine
