// A hatch, or the text of an area, whose room is open waits until that is over.
#pragma once

#include "document/document.h"

// `aparte`: the user has taken it out of all rooms, and it stays as it is until he takes it into one.
void PonEspera(engine::Document &documento, engine::Id id, bool esperando, bool aparte = false);
bool Espera(const engine::Entity &entidad);
bool EsperaAparte(const engine::Entity &entidad);
