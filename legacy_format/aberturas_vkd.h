// Doors, windows and wardrobes of older drawings.
#pragma once

#include "document/document.h"
#include "registros_vkd.h"

namespace vkd {

// Its block, drawn in plan: the wall lies below, leaves open upwards. The one that has its name stays as it is.
engine::BlockId DefinePuerta(engine::Document &documento, const Puerta &puerta);
engine::BlockId DefineVentana(engine::Document &documento, const Ventana &ventana);
engine::BlockId DefineArmario(engine::Document &documento, const Armario &armario);

} // namespace vkd
