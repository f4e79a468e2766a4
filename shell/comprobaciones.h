// Colours and line weights that a drawing uses, for the lists that offer them again; arrows that its dimensions need.
#pragma once

#include "document/document.h"

#include <set>

struct UsoDibujo {
    std::set<engine::Color> colores; // of the palette; by layer and by block left out
    std::set<float> gruesos;         // line weights in mm
};
UsoDibujo CompruebaColores(const engine::Document &documento); // of all layouts

// Arrow blocks that a dimension style names and the drawing lacks come from the program's own files.
void CompruebaFlechas(engine::Document &documento);
