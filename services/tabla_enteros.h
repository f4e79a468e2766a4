// Palettes and tables of pens: files that hold nothing but small whole numbers, and so can be told from any other.
#pragma once

#include <QByteArray>
#include <QtEndian>
#include <cstdlib>

inline bool EsTablaEnteros(const QByteArray &datos) {
    for (qsizetype i = 0; i + 4 <= datos.size(); i += 4)
        if (std::abs(qint64(qFromLittleEndian<qint32>(datos.data() + i))) > 0xFFFF) return false;
    return datos.size() >= 12;
}
