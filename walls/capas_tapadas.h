// Of the walls that a thicker one covers, some may be on another layer, as they are new or to be torn down.
#pragma once

#include "muros.h"

// EjecutaAccionEnMuro. Where most of what it covers is on the current layer, it is that wall with another thickness:
// the pieces between, such as a door that was walled up, keep their own layer. Else it is all on the current one.
engine::Id DibujaEnSusCapas(engine::Document &documento, const Trazo &trazo);
