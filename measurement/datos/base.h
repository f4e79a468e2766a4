// The two databases of the measurement over one connection: the project and, attached to it, the general price base.
// Whatever fails throws ErrorBase.
#pragma once

#include "conexion.h"
#include "numeros.h"

#include <QHash>
#include <QObject>
#include <QStringList>
#include <QTimer>
#include <QVariant>
#include <array>
#include <deque>

struct sqlite3_stmt;

namespace medicion {

enum class Lado { Proyecto, General };
using Enlace = std::optional<qint64>; // the key of another row

class Base : public QObject {
    Q_OBJECT
public:
    // Missing files are made, and those of another layout taken over into ours. Without a name: empty, in memory.
    explicit Base(const QString &proyecto = {}, const QString &general = {});
    ~Base() override;

    // Damaged files. They lie under these names now, with what could be read of them in their place.
    const QStringList &dannados() const { return apartados; }
    // A file comes from another version of the program, whose measurement lines may be others.
    bool convertida() const { return deAntes; }
    QString fichero(Lado lado) const { return ficheros[int(lado)]; }
    bool trabajaCon(const QString &fichero) const; // one of its two, under whatever name
    // Puts a finished file (CopiaBase, CreaBase) in the place of the working one, or goes back to that one.
    void sustituye(Lado lado, const QString &nuevo);
    // Writes what is open here into a file, whatever another program has put in the place of the working one.
    void guarda(Lado lado, const QString &destino);
    // Before a change. Throws when another program has put another file in the place of one of ours, which is then the
    // one that is open here, too; and while one of ours is out of reach.
    void comprueba();
    void sinDiario(); // for a file that is thrown away when something fails
    sqlite3 *conexion() {
        if (!db) abre(); // an exchange failed, and what was there could not be opened either
        return db.get();
    }

signals:
    void sustituida(Lado lado);       // another file is in its place
    void cambiada();                  // after each change: whoever shows data reads it again
    void error(const QString &texto); // for the user; everything is as it was before

private:
    friend class Consulta;
    void abre();
    void cierra();
    void asienta(); // on the disk, while the user rests
    void suma();
    struct Preparada {
        sqlite3_stmt *sentencia;
        bool ocupada = true;
    };
    Preparada &prepara(Lado lado, const char *sql);

    std::array<QString, 2> ficheros;
    QStringList apartados;
    bool deAntes = false;
    Conexion db;
    QTimer reposo;
    int sumadas = -1; // changes up to the last sums
    std::array<QHash<QByteArray, std::deque<Preparada>>, 2> preparadas;
};

// A running statement. "@" before the name of a table or view stands for the side, "$" for the project's totals as of
// when the statement is made: faster where several are read in a row.
//     for (Consulta q(base, lado, sql::Hijos, id); q.siguienteFila();) total += q.valor<double>("Presup");
class Consulta {
public:
    template <class... Valor>
    Consulta(Base &from, Lado side, const char *text, const Valor &...values)
        : base(from), preparada(from.prepara(side, text)), sentencia(preparada.sentencia) {
        con(values...);
    }
    ~Consulta();
    Q_DISABLE_COPY(Consulta)

    template <class... Valor>
    Consulta &con(const Valor &...values) { // again, with these
        empieza();
        int n = 0;
        (liga(++n, values), ...);
        return *this;
    }
    bool siguienteFila();
    void ejecuta() {
        while (siguienteFila())
            ;
    }

    template <class T>
    T valor(int column) const {
        T value{};
        lee(column, value);
        return value;
    }
    template <class T>
    T valor(const char *name) const {
        return valor<T>(columna(name));
    }
    int columnas() const;
    const char *nombre(int column) const;
    int columna(const char *name) const;

    void liga(int n, qint64 value); // the parameter ?n
    void liga(int n, int value) { liga(n, qint64(value)); }
    void liga(int n, double value);
    void liga(int n, const QString &value); // a null one is Null
    void liga(int n, const char *value) { liga(n, QString::fromUtf8(value)); }
    template <class T>
    void liga(int n, const std::optional<T> &value) {
        if (value) liga(n, *value); // else it stays Null
    }

private:
    void empieza();
    bool nulo(int column) const;
    void lee(int column, qint64 &value) const;
    template <std::integral T>
    void lee(int column, T &value) const {
        value = T(valor<qint64>(column));
    }
    void lee(int column, double &value) const;
    void lee(int column, QString &value) const;
    void lee(int column, QVariant &value) const;
    template <class T>
    void lee(int column, std::optional<T> &value) const {
        if (!nulo(column)) value = valor<T>(column);
    }

    Base &base;
    Base::Preparada &preparada;
    sqlite3_stmt *sentencia;
};

template <class... Valor>
void Ejecuta(Base &base, Lado lado, const char *sql, const Valor &...values) {
    Consulta(base, lado, sql, values...).ejecuta();
}
// The first value, or T() when there is none.
template <class T, class... Valor>
T Dato(Base &base, Lado lado, const char *sql, const Valor &...values) {
    Consulta query(base, lado, sql, values...);
    return query.siguienteFila() ? query.valor<T>(0) : T();
}
qint64 UltimoId(Base &base); // of the row that was made last

// All or nothing: without confirma() everything is rolled back. One inside another is a part of it.
class Cambio {
public:
    explicit Cambio(Base &changed);
    ~Cambio();
    Q_DISABLE_COPY(Cambio)
    void confirma();

private:
    Base &base;
    bool abierto;
};

} // namespace medicion
