// Where a line crosses walls.
#pragma once

#include "document/document.h"

// In order along the line, each point once: where it crosses the faces of straight walls, which go on across openings,
// and if wanted every line.
std::vector<engine::Point> CortesConMuros(const engine::Document &documento, const engine::Line &linea,
                                          bool tambienLineas);
