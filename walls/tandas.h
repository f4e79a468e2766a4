// Copies of walls that were made at once.
#pragma once

#include "document/document.h"

// They also lie upon one another: each comes by itself. They are as large as the first one, and only lie elsewhere, or
// are turned. What is no row of copies comes together.
std::vector<std::vector<engine::Id>> Tandas(const engine::Document &documento, const std::vector<engine::Id> &nuevas);
