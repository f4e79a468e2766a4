// A hatch, or the text of an area, whose room is open waits until that is over.
#pragma once

#include "document/document.h"

void PonEspera(engine::Document &documento, engine::Id id, bool esperando);
bool Espera(const engine::Entity &entidad);
