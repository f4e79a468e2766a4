// A thin wall that a new, thicker one covers whole becomes a part of it. The thick one remembers it, and gives it back
// when it is erased where it was drawn.
#pragma once

#include "muros.h"

#include <span>

// Straight ones without an opening, each by its first face.
std::vector<engine::Id> MurosTapados(const engine::Document &documento, const Muro &nuevo);
// What the thick wall's first face keeps of them.
std::vector<engine::Property> RecuerdoDe(const engine::Document &documento, std::span<const engine::Id> tapados);
// What that face remembers, as far as it lies within `sitio`.
void DevuelveTapados(engine::Document &documento, const engine::Entity &cara, const Muro &sitio);
