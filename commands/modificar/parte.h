// What is left of a wall that was broken.
#pragma once

#include "document/document.h"

// The two new pieces belong together, as the old ones go on doing. One alone is a plain line.
void EnlazaRestos(engine::Document &documento, engine::Id cara, engine::Id resto, engine::Id otroResto);
