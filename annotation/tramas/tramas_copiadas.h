// Copied walls bring their hatch. It fills them as they have joined others, and the rooms as they are there, and leaves
// what one like it fills already.
#pragma once

#include "document/document.h"
#include "lectura/partes.h"

#include <set>

void AjustaCopiadas(engine::Document &documento, std::set<engine::Id> copiadas, const MurosPorSitio &ahora);
