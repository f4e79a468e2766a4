// Writes the project as a BC3 file, which Importa reads back.
#pragma once

#include "base.h"

#include <QDate>

namespace medicion::bc3 {

struct Exportacion {
    QString proyecto{" "}, costes{"0"}; // name; indirect costs in per cent
    bool anade = false;                 // ~M: only for items without lines; else ~N
    QDate fecha = QDate::currentDate();
};

QByteArray Exporta(Base &base, const Exportacion &how);

} // namespace medicion::bc3
