// The gaps that doors and windows leave in walls, where these meet others.
#pragma once

#include "cara.h"
#include "document/document.h"

#include <unordered_set>

struct HuecoMuro {
    engine::Id mocheta;
    Muro sitio; // what would fill it
};
Muro EntreMochetas(const engine::Line &una, const engine::Line &otra); // what would fill a straight one
std::optional<Muro> EntreMochetas(const engine::Document &documento, engine::Id mocheta); // by either of its jambs
std::vector<HuecoMuro> HuecosEn(const engine::Document &documento, const Muro &muro, int extremo);
// Whether there is no room for a gap: another wall ends or runs across one side of it, or has a gap over a part of it.
bool Estorba(const engine::Document &documento, const Muro &muro, const Muro &hueco);
// Closes a gap for the rest of the step: at its end, what stands there cuts the wall again, beside what is in its way.
void CierraPorAhora(engine::Document &documento, engine::Id mocheta, const std::unordered_set<engine::Id> &menos = {});
// For a wall that is about to be drawn: closes those for which it leaves no room in the same way, and one without
// joinery that it fills for good. At a jamb where the wall has gone it finds one to join.
void PreparaHuecos(engine::Document &documento, const Muro &nuevo);
// Whether a point lies between the jambs of a straight one, or no farther before it than `aparte`, either way.
bool EnHueco(const engine::Document &documento, engine::Point p, engine::Point aparte = {});
// What stands in gaps, each told by one of its jambs.
std::vector<engine::Id> AberturasEntre(const engine::Document &documento, const std::vector<engine::Id> &mochetas);
