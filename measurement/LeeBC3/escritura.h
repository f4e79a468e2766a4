// Writes the project as a BC3 file, which Importa reads back.
#pragma once

#include "base.h"
#include "progreso.h"

#include <QDate>

namespace medicion::bc3 {

struct Exportacion {
    QString proyecto{" "}, costes{"0"}; // name; indirect costs in per cent
    bool anade = false;                 // ~M: only for items without lines; else ~N
    QDate fecha = QDate::currentDate();
};

// Can't be stopped. The steps: 0 chapters, 1 items, 2 chapters in chapters, 3 items in them, 4 in items, 5 texts,
// 6 measurements.
QByteArray Exporta(Base &base, const Exportacion &how, const Progreso &progreso = {});

} // namespace medicion::bc3
