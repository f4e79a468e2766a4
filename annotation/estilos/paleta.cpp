/*
 * Converts palettes between the grid of the dialog, the table by colour number and files.
 * Degrada() takes grid positions and finds its entries through IndiceCelda(), while the file
 * functions follow the order of the table. Reading and writing share one layout of twelve bytes
 * for each colour.
 */
#include "estilos/paleta.h"

#include "tabla_enteros.h"

#include <QtEndian>

using namespace engine;

int IndiceCelda(CeldaPaleta celda) {
    // Rows 0 to 4 count down through the even numbers and rows 5 to 9 up through the odd ones: in
    // column 2, row 0 is 38, row 4 is 30, row 5 is 31 and row 9 is 39.
    return 10 * celda.columna + (celda.fila < 5 ? 18 - 2 * celda.fila : 2 * celda.fila + 1);
}

void Degrada(Palette &paleta, CeldaPaleta primera, CeldaPaleta ultima, std::uint32_t color1, std::uint32_t color2) {
    const int columnas = std::abs(ultima.columna - primera.columna) + 1,
              filas = std::abs(ultima.fila - primera.fila) + 1;
    const int total = columnas * filas;
    const auto avanza = [](int desde, int hasta, int pasos) { return hasta < desde ? desde - pasos : desde + pasos; };
    for (int i = 0; i < total; ++i) {
        const bool porFilas = columnas >= filas;
        const int columna = porFilas ? i % columnas : i / filas, fila = porFilas ? i / columnas : i % filas;
        std::uint32_t color = 0;
        for (const int bits : {16, 8, 0}) {
            const double uno = color1 >> bits & 0xFF, otro = color2 >> bits & 0xFF;
            // From 0 to 255 over four cells gives 0, 85, 170 and 255; a single cell takes color1
            // and avoids dividing by zero.
            color |= static_cast<std::uint32_t>(std::lrint(uno + (total > 1 ? (otro - uno) * i / (total - 1) : 0)))
                     << bits;
        }
        paleta[IndiceCelda(
            {avanza(primera.columna, ultima.columna, columna), avanza(primera.fila, ultima.fila, fila)})] = color;
    }
}

QByteArray FicheroDePaleta(const Palette &paleta) {
    QByteArray datos;
    for (const std::uint32_t color : paleta)
        for (const int bits : {16, 8, 0}) {
            const quint32 valor = qToLittleEndian<quint32>(color >> bits & 0xFF);
            datos.append(reinterpret_cast<const char *>(&valor), sizeof valor);
        }
    return datos;
}

bool LeeFicheroPaleta(const QByteArray &datos, Palette &paleta) {
    if (!EsTablaEnteros(datos.first(std::min<qsizetype>(datos.size(), 12 * 256)))) return false;
    // Stops at the last whole colour: 30 bytes set two entries and the other 6 are ignored.
    for (std::size_t i = 0; i < paleta.size() && static_cast<qsizetype>((i + 1) * 12) <= datos.size(); ++i) {
        std::uint32_t color = 0;
        for (int parte = 0; parte < 3; ++parte)
            color =
                color << 8 | std::min<quint32>(qFromLittleEndian<quint32>(datos.constData() + i * 12 + parte * 4), 255);
        paleta[i] = color;
    }
    return true;
}

QByteArray ListaDePaleta(const Palette &paleta) {
    QString lista;
    for (std::size_t i = 0; i < paleta.size(); ++i)
        lista += QString("%1 - #%2\r\n").arg(i).arg(QString::number(paleta[i], 16).toUpper().rightJustified(6, '0'));
    return lista.toLatin1();
}
