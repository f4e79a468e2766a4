// Previews in dialogs: a view with a document of its own, in which nothing is edited.
#pragma once

#include "view/drawing_view.h"

// Each shows the whole of it, with a little air around. They look as in that drawing.
void MuestraBloqueEnVistaPrevia(engine::DrawingView &vista, const engine::Document &documento,
                                engine::BlockId bloque); // none: empty
void MuestraEntidades(engine::DrawingView &vista, const engine::Document &documento,
                      std::vector<engine::Entity> entidades);
