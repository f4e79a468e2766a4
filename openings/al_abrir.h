// What a drawing's openings need after it was read.
#pragma once

#include "document/document.h"

// Openings take the colour and line type of their insert, also those of older drawings that were drawn in fixed ones.
void ActualizaBloquesCarpinteria(engine::Document &documento);
