// Properties go from one entity to another, from the current values to an entity, and back.
#pragma once

#include "document/document.h"

// Copies what both entities have: between texts style and size, between dimensions what differs from their style,
// between figures the fill.
void IgualaPropiedades(engine::Document &documento, engine::Id origen, engine::Id destino);
// Gives an entity the current values, as if it had just been drawn.
void AplicaPropiedades(engine::Document &documento, engine::Id destino);
// Makes the entity's looks the current values. A locked layer does not become the current one.
void CaptaPropiedades(engine::Document &documento, engine::Id origen);
