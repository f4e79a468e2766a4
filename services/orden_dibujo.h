// What lies on top of what. Linked entities move together: a text stays over its zone.
#pragma once

#include "view/drawing_view.h"

void TraeAlFrenteConEnlace(engine::Document &document, engine::Id id);
// A text loses its zone, which at the back would hide nothing.
void MandaAlFondoObjeto(engine::Document &document, engine::Id id);

enum class Orden { AlFrente, AlFondo };
void OrdenaSeleccion(engine::DrawingView &view, Orden where); // of what the user selects, in one undo step
