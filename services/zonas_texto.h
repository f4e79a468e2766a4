// Texts that hide what lies below them: each such text names an insert of one shared block, a masked square that is
// stretched over its box. Multi-line texts have none.
#pragma once

#include "document/document.h"

// Gives a text its zone, or fits the one that it has to its new size, place and layer; or takes the zone away.
void ActualizaZonaBorradoTexto(engine::Document &document, engine::Id text, bool wanted);
// Edits a text; its zone follows in the same step.
void CambiaTexto(engine::Document &document, engine::Id text, const std::function<void(engine::Text &)> &edit);
void AjustaZonasTextos(engine::Document &document); // of all texts that have one, as after a style has changed
// After a drawing was read: when the first zone has got lost, all of them are made anew.
void ActualizaZonasTextos(engine::Document &document);
