// An open database file, with the order of codes and the rounding that our tables and views need.
#pragma once

#include <QString>
#include <memory>
#include <stdexcept>

struct sqlite3;

namespace medicion {

class ErrorBase : public std::runtime_error {
public:
    enum class Causa { Otra, SinEspacio, EnUso, Sustituida, SinPermiso, NoEsBase };
    ErrorBase(Causa why, const QString &detail) : std::runtime_error(detail.toStdString()), causa(why) {}
    bool dannada() const { return causa == Causa::NoEsBase || causa == Causa::Otra; } // the file, not its place
    const Causa causa;
};

struct CierraConexion {
    void operator()(sqlite3 *db) const;
};
using Conexion = std::unique_ptr<sqlite3, CierraConexion>;

enum class Modo { Escribe, SoloLee, Crea };
Conexion AbreConexion(const QString &fichero, Modo); // no name: a database in memory

void Comprueba(sqlite3 *db, int code);           // throws unless SQLite reports success
void EjecutaGuion(sqlite3 *db, const char *sql); // runs statements that give no rows
QString LeeTexto(sqlite3 *db, const char *sql);  // the first value of a statement

} // namespace medicion
