// A hatch, or the text of an area, whose room is open waits until that is over.
#pragma once

#include "document/document.h"

// `aparte`: the user has taken it out of all rooms, and it stays as it is until he takes it into one.
void PonEspera(engine::Document &documento, engine::Id id, bool esperando, bool aparte = false);
bool Espera(const engine::Entity &entidad);
bool EsperaAparte(const engine::Entity &entidad);
// Before a step, and how many of them are right again after it: the user was told that they were not.
std::vector<engine::Id> QueEsperan(const engine::Document &documento, std::vector<engine::Kind> clases);
int YaNoEsperan(const engine::Document &documento, const std::vector<engine::Id> &esperaban);
