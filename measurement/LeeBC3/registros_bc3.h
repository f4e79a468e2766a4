// The format of BC3 files alone: "~", a letter and fields ended by "|", with sub-fields ended by "\".
#pragma once

#include "numeros.h"

#include <QStringList>
#include <vector>

namespace medicion::bc3 {

struct Registro {
    char16_t letra = 0;
    QStringList campos;
    QString campo(qsizetype n) const { return campos.value(n - 1); } // from 1; empty when the record has fewer
};

// Whatever the bytes are. Records run over lines; the line breaks stay only in the text of ~T.
std::vector<Registro> Lee(const QByteArray &bytes);

// Empty when nothing is there. The decimals follow the last separator.
Medida Numero(QString text);

// One line of a file. Sub-fields come joined, their texts without what would break the record.
QByteArray Escribe(const Registro &record);
QString Limpio(QString text);

} // namespace medicion::bc3
