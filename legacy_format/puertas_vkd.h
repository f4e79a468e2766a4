// Doors of older drawings.
#pragma once

#include "document/document.h"
#include "registros_vkd.h"

namespace vkd {

// Their block, drawn in plan: the wall lies below, the leaves open upwards. The one that has its name stays as it is.
engine::BlockId DefinePuerta(engine::Document &documento, const Puerta &puerta);

} // namespace vkd
