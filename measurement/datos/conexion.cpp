/*
 * Opens SQLite connections that are ready for our tables and views, and turns SQLite's result
 * codes into ErrorBase. AbreConexion takes ownership of the handle, checks it, sets its options
 * and registers the collation ES and three number functions. These belong to the connection, not
 * to the file, so a statement that needs them fails on a connection opened in another way.
 * Failures reach Comprueba, where causa sorts the code into something a caller can act on.
 */
#include "conexion.h"

#include "numeros.h"

#include <sqlite3.h>

namespace medicion {

namespace {

// Codes are the same in small and capital letters, Spanish ones too.
int comparaCodigos(void *, int sizeA, const void *a, int sizeB, const void *b) {
    // ASCII is compared byte by byte without building strings; from the first byte of 128 or more,
    // Qt compares the rest. "pa" and "PA1" agree for two bytes, then one has ended: 0-1 gives -1,
    // so the shorter comes first.
    const auto *p = static_cast<const uchar *>(a), *endP = p + sizeA;
    const auto *q = static_cast<const uchar *>(b), *endQ = q + sizeB;
    const auto lower = [](uchar c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; };
    for (; p < endP && q < endQ && *p < 128 && *q < 128; ++p, ++q)
        if (const int difference = lower(*p) - lower(*q)) return difference;
    if (p == endP || q == endQ) return int(endP - p) - int(endQ - q);
    const auto text = [](const uchar *from, const uchar *to) {
        return QString::fromUtf8(reinterpret_cast<const char *>(from), to - from);
    };
    return text(p, endP).compare(text(q, endQ), Qt::CaseInsensitive);
}

Medida numero(sqlite3_value *value) {
    return sqlite3_value_type(value) == SQLITE_NULL ? Medida() : sqlite3_value_double(value);
}

void responde(sqlite3_context *context, Medida number) {
    if (number)
        sqlite3_result_double(context, *number);
    else
        sqlite3_result_null(context);
}

template <double (*redondea)(double)>
void redondeo(sqlite3_context *context, int, sqlite3_value **values) {
    // Null stays Null and is not rounded to 0.
    const Medida x = numero(values[0]);
    responde(context, x ? redondea(*x) : x);
}

void parcial(sqlite3_context *context, int, sqlite3_value **v) {
    responde(context, Parcial(numero(v[0]), numero(v[1]), numero(v[2]), numero(v[3]), numero(v[4])));
}

ErrorBase::Causa causa(int code) {
    // Extended codes keep the basic one in their low byte: SQLITE_BUSY_SNAPSHOT, 517, becomes 5,
    // which is SQLITE_BUSY.
    switch (code & 0xFF) {
    case SQLITE_FULL:
        return ErrorBase::Causa::SinEspacio;
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
        return ErrorBase::Causa::EnUso;
    case SQLITE_READONLY:
    case SQLITE_PERM:
    case SQLITE_CANTOPEN:
        return ErrorBase::Causa::SinPermiso;
    case SQLITE_NOTADB:
    case SQLITE_CORRUPT:
        return ErrorBase::Causa::NoEsBase;
    default:
        return ErrorBase::Causa::Otra;
    }
}

} // namespace

void CierraConexion::operator()(sqlite3 *db) const {
    sqlite3_close_v2(db);
}

// Call it before the connection is used again, for the next call may replace the message.
void Comprueba(sqlite3 *db, int code) {
    if (code != SQLITE_OK && code != SQLITE_ROW && code != SQLITE_DONE)
        throw ErrorBase(causa(code), QString::fromUtf8(db ? sqlite3_errmsg(db) : sqlite3_errstr(code)));
}

void EjecutaGuion(sqlite3 *db, const char *sql) {
    Comprueba(db, sqlite3_exec(db, sql, nullptr, nullptr, nullptr));
}

QString LeeTexto(sqlite3 *db, const char *sql) {
    // Stays empty for Null and when there are no rows; of several rows the last one remains.
    QString text;
    const auto take = [](void *into, int, char **values, char **) {
        *static_cast<QString *>(into) = QString::fromUtf8(values[0]);
        return 0;
    };
    Comprueba(db, sqlite3_exec(db, sql, take, &text, nullptr));
    return text;
}

Conexion AbreConexion(const QString &fichero, Modo modo) {
    int flags = modo == Modo::SoloLee ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE;
    if (modo == Modo::Crea) flags |= SQLITE_OPEN_CREATE;
    sqlite3 *db = nullptr;
    const QByteArray name = fichero.isEmpty() ? QByteArray(":memory:") : fichero.toUtf8();
    const int opened = sqlite3_open_v2(name.constData(), &db, flags, nullptr);
    // SQLite usually gives a handle even when opening fails. Owned before the check, it is closed
    // when that throws.
    Conexion connection(db);
    Comprueba(db, opened);
    sqlite3_extended_result_codes(db, 1);
    sqlite3_busy_timeout(db, 2000); // another Varko may be writing
    sqlite3_db_config(db, SQLITE_DBCONFIG_DEFENSIVE, 1, nullptr);
    sqlite3_db_config(db, SQLITE_DBCONFIG_TRUSTED_SCHEMA, 0, nullptr);

    // With TRUSTED_SCHEMA off, views and triggers may call only functions that are marked
    // innocuous.
    constexpr int pure = SQLITE_UTF8 | SQLITE_DETERMINISTIC | SQLITE_INNOCUOUS;
    Comprueba(db, sqlite3_create_collation_v2(db, "ES", SQLITE_UTF8, nullptr, comparaCodigos, nullptr));
    const auto funcion = [db](const char *called, int values, auto *does) {
        Comprueba(db, sqlite3_create_function_v2(db, called, values, pure, nullptr, does, nullptr, nullptr, nullptr));
    };
    funcion("redondeo", 1, redondeo<Redondeo>);
    funcion("redondeados", 1, redondeo<Redondeados>);
    funcion("parcial", 5, parcial);
    return connection;
}

} // namespace medicion
