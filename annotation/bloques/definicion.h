// The entities of a new block, the same for its preview and for the drawing.
#pragma once

#include "document/document.h"

#include <span>

struct Definicion {
    QString nombre{};
    engine::Point base{};
    bool porBloque = true;                                  // colour, line type and layer are those of each insert
    std::optional<std::pair<double, double>> carpinteria{}; // width of the opening and thickness of the frame
};
std::vector<engine::Entity> EntidadesBloque(const engine::Document &documento, std::span<const engine::Id> ids,
                                            const Definicion &definicion);

// A block's name becomes that of its file. Names in other programs' drawings may lead out of the folder.
bool ValeDeFichero(const QString &nombre);
bool NombreBloqueValido(const QString &nombre);               // and it doesn't look like a block of the program
QString NombreBloqueLibre(const engine::Document &documento); // "Nuevo1" …
