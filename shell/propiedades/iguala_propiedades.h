// Properties go from one entity to another, from the current values to an entity, and back.
#pragma once

#include "document/document.h"

// What both kinds have: texts their style and size, dimensions what differs from their style, figures their fill.
void IgualaPropiedades(engine::Document &documento, engine::Id origen, engine::Id destino);
// As if it had just been drawn.
void AplicaPropiedades(engine::Document &documento, engine::Id destino);
// What is drawn next looks like that entity. A locked layer does not become the current one.
void CaptaPropiedades(engine::Document &documento, engine::Id origen);
