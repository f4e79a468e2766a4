/*
 * Turns lines of fixed columns into keys and their lines in a price base. LeeClaves carries a key
 * from line to line: a code in the first columns changes it, and a line without one belongs to the
 * key in hand. Whether a key may be written is decided at its code and holds until a blank line.
 */
#include "claves_bc4.h"

#include "consultas.h"
#include "registros_bc3.h"
#include "tablas.h"

namespace medicion::bc3 {
namespace {

// Columns count from 1. A line that was cut short has blanks at its end.
QString columnas(const QString &line, int first, int width) {
    return line.mid(first - 1, width);
}
// A size of 0 becomes no size at all, so the two can't be told apart afterwards.
Medida medida(const QString &line, int first) {
    const double value = TextToFloat(columnas(line, first, 5));
    return value != 0 ? Medida(value) : Medida();
}
// Padded, so that a line cut short gives a blank and not an empty string.
QString operador(const QString &line, int column) {
    return columnas(line, column, 1).leftJustified(1);
}

ClaveDesc lineaDeClave(const QString &line, qint64 key) {
    return {.IdClave = key,
            .Referencia = columnas(line, 89, 10).trimmed(),
            .HuecosPtje = columnas(line, 179, 1) == "1" ? Enlace(100) : Enlace(),
            .Inferior = medida(line, 180),
            .OperadorUd = operador(line, 174),
            .OperadorLo = operador(line, 175),
            .OperadorLa = operador(line, 176),
            .OperadorAl = operador(line, 177),
            .OperadorAx = operador(line, 178),
            .Ud = medida(line, 149),
            .Lo = medida(line, 154),
            .La = medida(line, 159),
            .Al = medida(line, 164),
            .Ax = medida(line, 169)};
}

} // namespace

void LeeClaves(Base &base, Lado lado, const QByteArray &bytes, ModoLectura modo) {
    // The old end-of-file sign isn't white space: left in, it would pass for a code.
    const QString text = DeWindows(bytes).remove(u'\x1A').replace("\r\n", "\n");
    qint64 key = 0; // the one in hand
    bool accepted = true;
    for (const QString &line : text.split(u'\n')) {
        if (line.trimmed().isEmpty()) {
            accepted = true;
            continue;
        }
        if (const QString code = columnas(line, 1, 8).trimmed(); !code.isEmpty()) {
            const qint64 found = Dato<qint64>(base, lado, sql::ClavePorCodigo, code);
            if (found) {
                key = found;
                // In the other modes a known key shuts out the rest of its block, new codes
                // included.
                accepted &= modo == ModoLectura::Todo;
            }
            if (accepted) {
                if (found) Ejecuta(base, lado, sql::QuitaLineasClave, key);
                key = Escribe(base, lado,
                              Clave{.IdClave = found, .Codigo = code, .Texto = columnas(line, 9, 50).trimmed()});
            }
        }
        // The line with the code is itself the first line of its key. Lines before any code have
        // key 0 and are dropped.
        if (accepted && key) Escribe(base, lado, lineaDeClave(line, key));
    }
}

} // namespace medicion::bc3
