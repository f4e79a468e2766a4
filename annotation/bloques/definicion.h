// What a new block holds: the same for its preview and for the drawing.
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

// It becomes a file's name too, and may not look like the program's own blocks.
bool ValeDeFichero(const QString &nombre); // those of other programs may lead out of the folder
bool NombreBloqueValido(const QString &nombre);
QString NombreBloqueLibre(const engine::Document &documento); // "Nuevo1" …
