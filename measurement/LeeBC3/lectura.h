// Takes what a BC3 file holds into a price base.
#pragma once

#include "base.h"
#include "progreso.h"

#include <QMap>
#include <QSet>

namespace medicion::bc3 {

enum class ModoLectura { Todo = 1, NuevosYPrecios, SoloPrecios, SoloNuevos };

struct Tarifa { // what the files hold
    QByteArray bc3{};
    QByteArray bc4{}; // keys, which name the items of the first
    ModoLectura modo = ModoLectura::Todo;
};

struct Leido {
    QString autor, version, programa;
    bool detenido = false;
    int registros = 0;                    // 0: there was nothing to read, and nothing is changed
    int nuevos = 0;                       // chapters and items
    int yaMedidas = 0;                    // measurements that were left out because the item has them already
    QStringList noEstan;                  // codes in chapters and measurements that no record describes
    QMap<QString, QSet<qint64>> enVarios; // items of several chapters, with these: one of them has it now
};

// All in one transaction. After a stop nothing of it stays. The steps: 0 chapters and items, 1 texts and contents,
// 2 measurements, 3 keys. The last one begins anew when all that is written.
Leido Importa(Base &base, Lado lado, const Tarifa &from, const Progreso &progreso = {});

// Adds to what "origen" holds, or begins anew when it has no name, and writes all that to "destino", which may be the
// same file. Where nothing was read, or it was stopped, or an error came, "destino" is as it was.
Leido ImportaEnFichero(const QString &origen, const QString &destino, Tarifa from, const Progreso &progreso = {});

} // namespace medicion::bc3
