// Takes what a BC3 file holds into a price base.
#pragma once

#include "base.h"

namespace medicion::bc3 {

enum class ModoLectura { Todo = 1, NuevosYPrecios, SoloPrecios, SoloNuevos };

struct Leido {
    QString autor, version, programa;
    int registros = 0;               // 0: there was nothing to read
    int capitulos = 0, partidas = 0; // new ones
    int lineas = 0, yaMedidas = 0;   // measurement lines, and records left out because the item has them already
};

// All in one transaction.
Leido Importa(Base &base, Lado lado, const QByteArray &bytes, ModoLectura modo);

// Into a database file, which is made when it is missing. It is replaced at the end; after an error it is as it was.
Leido ImportaEnFichero(const QString &destino, const QByteArray &bytes, ModoLectura modo);

} // namespace medicion::bc3
