// The format of BC3 files alone: "~", a letter and fields ended by "|", with sub-fields ended by "\\".
#pragma once

#include "numeros.h"

#include <QStringList>
#include <vector>

namespace medicion::bc3 {

struct Registro {
    char letra = 0;
    QByteArrayView campos;
    QByteArrayView campo(int n) const; // from 1; empty when the record has fewer
};

// Price bases are large: records are views into the bytes, and only what is needed becomes text.
struct Registros {
    std::vector<Registro> lista;
    const char16_t *pagina = nullptr; // what the bytes from 80 on mean; none: UTF-8

    QString texto(QByteArrayView field) const; // records run over lines: without line breaks
    QString parrafos(QByteArrayView field) const;
};
Registros Lee(const QByteArray &bytes); // which must stay; whatever they are

// Takes what stands before the next separator off the field.
QByteArrayView Corta(QByteArrayView &field, char separator);

// Empty when nothing is there. The decimals follow the last separator.
Medida Numero(QByteArrayView field);

QString DeWindows(const QByteArray &bytes);

// One line of a file. Sub-fields come joined, their texts without what would break the record.
QByteArray Escribe(char letter, const QStringList &fields);
QString Limpio(QString text);

} // namespace medicion::bc3
