// What a drawing uses, for the lists that offer it again, and the arrows that its dimensions need.
#pragma once

#include "document/document.h"

#include <set>

struct UsoDibujo {
    std::set<engine::Color> colores; // of the palette; by layer and by block left out
    std::set<float> gruesos;         // line weights in mm
};
UsoDibujo CompruebaColores(const engine::Document &documento); // of all layouts

// Thicknesses of the walls with that mark (etiqueta::Muro or etiqueta::MuroCurvo), each once.
std::vector<double> GruesosMuros(const engine::Document &documento, const QString &marca);

// Older drawings hold the shade of locked layers in the entities themselves, with their own colour beside it.
void RecuperaColores(engine::Document &documento);

// Arrow blocks that a dimension style names and the drawing lacks come from the program's own files.
void CompruebaFlechas(engine::Document &documento);
