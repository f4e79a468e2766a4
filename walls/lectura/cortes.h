// Where a line crosses walls.
#pragma once

#include "document/document.h"

// In order along the line, each point once: with the faces of walls and the jambs of openings, or with every line.
std::vector<engine::Point> CortesConMuros(const engine::Document &documento, const engine::Line &linea,
                                          bool tambienLineas);
