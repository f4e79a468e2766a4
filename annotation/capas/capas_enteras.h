// Whole layers, deleted and copied with all that is on them.
#pragma once

#include "document/document.h"

#include <span>

// In every layout. What stands on them inside blocks goes to layer "0". One undo step.
void BorraCapas(engine::Document &documento, std::span<const engine::LayerId> capas);
// What can be edited in the open layout goes to another layer, which may be a new one. Walls come whole. One undo step.
void CopiaCapas(engine::Document &documento, std::span<const engine::LayerId> capas, const QString &destino);
