#pragma once

#include "document/tables.h"

namespace engine::files {

// The nearest of ours to 0xRRGGBB.
Color nearestColor(std::uint32_t rgb);

} // namespace engine::files
