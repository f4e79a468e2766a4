// The blocks that the program ships, from the readable files in `bloques/` (its README tells the notation).
#pragma once

#include "document/entity.h"

struct BloqueDeBiblioteca {
    QString titulo;
    std::vector<engine::Entity> entidades;
};
// Ends the program with the file and line when there is a mistake in it.
BloqueDeBiblioteca LeeBloque(const QString &ruta);
