// A thick wall remembers the thinner ones that it has taken in, and gives them back when it goes.
#pragma once

#include "muros.h"

#include <span>

// What the thick wall's first face keeps of those.
std::vector<engine::Property> RecuerdoDe(const engine::Document &documento, std::span<const engine::Id> tapados);
void Recuerda(engine::Document &documento, engine::Id cara, const std::vector<engine::Property> &recuerdo);
// So do thick ones over which a thinner one was drawn: who wants that in their place erases them then.
void RecuerdanNuevo(engine::Document &documento, const Muros &gruesos, const Muro &nuevo);
// The face that does so: of a copied wall it may be the second one.
engine::EntityPtr CaraQueRecuerda(const engine::Document &documento, const Muro &muro);
// Thick walls that have gone, each by that face. What those remember comes back as far as they reached.
using Gruesos = std::vector<std::pair<engine::EntityPtr, Muro>>;
// `quedan`: where they met walls that stay. Who erases a room wants nothing back between walls that have gone with it.
void DevuelveTapados(engine::Document &documento, const Gruesos &idos, std::span<const engine::Point> quedan = {});
void OlvidaTapados(engine::Document &documento, engine::Id cara);
