// What a drawing's openings need after it was read.
#pragma once

#include "document/document.h"

// Openings take the colour and line type of their insert, also those of older drawings that were drawn in fixed ones.
void ActualizaBloquesCarpinteria(engine::Document &documento);
// The blocks that older versions hung on the pointer, where a drawing still holds one.
void QuitaBloquesTemporales(engine::Document &documento);
