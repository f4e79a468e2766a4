// A row of each table that is written, with the columns that the program uses; others stay as they are.
// What is not given is Null: an empty Medida or Enlace, a null QString. New rows begin with what stands here.
// These functions know no rules. Changes of the user go through proyecto/.
#pragma once

#include "base.h"

namespace medicion {

struct Edificio {
    qint64 IdEdificio = 0;
    int Unidades = 1;
    QString TextoCorto{}, Texto{};

    static constexpr char Tabla[] = "Edificios";
    static void campos(auto &&row, auto &&field) {
        field("IdEdificio", row.IdEdificio);
        field("Unidades", row.Unidades);
        field("TextoCorto", row.TextoCorto);
        field("Texto", row.Texto);
    }
};

struct Planta {
    qint64 IdPlanta = 0;
    Enlace IdEdificio{};
    int Unidades = 1;
    Medida Al = 0; // 0: the usual height
    QString TextoCorto{}, Texto{};

    static constexpr char Tabla[] = "Plantas";
    static void campos(auto &&row, auto &&field) {
        field("IdPlanta", row.IdPlanta);
        field("IdEdificio", row.IdEdificio);
        field("Unidades", row.Unidades);
        field("Al", row.Al);
        field("TextoCorto", row.TextoCorto);
        field("Texto", row.Texto);
    }
};

struct Recinto { // a room; in the price base a type of rooms, with IdPlanta 0
    qint64 IdRecinto = 0;
    Enlace IdPlanta{};
    int Unidades = 1;
    Medida Superficie = 0, Al = 0; // 0: the floor's height
    QString TextoCorto{}, Texto{}, CalidadV{}, CalidadS{}, CalidadT{};

    static constexpr char Tabla[] = "Recintos";
    static void campos(auto &&row, auto &&field) {
        field("IdRecinto", row.IdRecinto);
        field("IdPlanta", row.IdPlanta);
        field("Unidades", row.Unidades);
        field("Superficie", row.Superficie);
        field("Al", row.Al);
        field("TextoCorto", row.TextoCorto);
        field("Texto", row.Texto);
        field("CalidadV", row.CalidadV);
        field("CalidadS", row.CalidadS);
        field("CalidadT", row.CalidadT);
    }
};

struct Paramento {
    qint64 IdParamento = 0;
    Enlace IdRecinto{};
    double Unidades = 1;
    Medida Lo{}, La{}, Al = 0, Ax = 0; // 0: the height and area that the room gives
    QString TextoCorto{}, Texto{}, VST{}, Calidad{};
    Enlace IdCalidad{}; // follows the code

    static constexpr char Tabla[] = "Paramentos";
    static void campos(auto &&row, auto &&field) {
        field("IdParamento", row.IdParamento);
        field("IdRecinto", row.IdRecinto);
        field("Unidades", row.Unidades);
        field("Lo", row.Lo);
        field("La", row.La);
        field("Al", row.Al);
        field("Ax", row.Ax);
        field("TextoCorto", row.TextoCorto);
        field("Texto", row.Texto);
        field("VST", row.VST);
        field("Calidad", row.Calidad);
        field("IdCalidad", row.IdCalidad);
    }
};

struct Objeto {
    qint64 IdObjeto = 0;
    Enlace IdEdificio{}, IdPlanta{}, IdRecinto{}, IdParamento{}; // what it hangs on: one of them
    double Unidades = 1;                                         // negative: an opening, which its face deducts
    QString Texto{}, NombreBloque{}, Calidad{};
    Enlace IdCalidad{}; // follows the code
    Medida Lo{}, Al{};  // of an opening as it was drawn: so much it takes off its wall

    static constexpr char Tabla[] = "Objetos";
    static void campos(auto &&row, auto &&field) {
        field("IdObjeto", row.IdObjeto);
        field("IdEdificio", row.IdEdificio);
        field("IdPlanta", row.IdPlanta);
        field("IdRecinto", row.IdRecinto);
        field("IdParamento", row.IdParamento);
        field("Unidades", row.Unidades);
        field("Texto", row.Texto);
        field("NombreBloque", row.NombreBloque);
        field("Calidad", row.Calidad);
        field("IdCalidad", row.IdCalidad);
        field("Lo", row.Lo);
        field("Al", row.Al);
    }
};

struct Calidad { // without a code: that of one face or object alone
    qint64 IdCalidad = 0;
    QString Codigo{}, Clave{}, Texto{}; // Codigo: the column "Calidad"
    Medida Inferior{}, Lo{}, La{}, Al{}, Ax{};
    Enlace IdClave{}; // follows the code

    static constexpr char Tabla[] = "Calidades";
    static void campos(auto &&row, auto &&field) {
        field("IdCalidad", row.IdCalidad);
        field("Calidad", row.Codigo);
        field("Clave", row.Clave);
        field("Texto", row.Texto);
        field("Inferior", row.Inferior);
        field("Lo", row.Lo);
        field("La", row.La);
        field("Al", row.Al);
        field("Ax", row.Ax);
        field("IdClave", row.IdClave);
    }
};

struct Clave {
    qint64 IdClave = 0;
    QString Codigo{}, Texto{}; // Codigo: the column "Clave"

    static constexpr char Tabla[] = "Claves";
    static void campos(auto &&row, auto &&field) {
        field("IdClave", row.IdClave);
        field("Clave", row.Codigo);
        field("Texto", row.Texto);
    }
};

struct ClaveDesc { // the database finds IdPartida by the code
    qint64 IdClaveDesc = 0;
    Enlace IdClave{};
    QString Referencia{};
    Medida HuecosTotal{};
    Enlace HuecosPtje{};
    Medida Inferior{};
    QString OperadorUd = "*", OperadorLo = "*", OperadorLa = "*", OperadorAl = "*", OperadorAx = "*"; // or "+", "K"
    Medida Ud = 1, Lo = 1, La = 1, Al = 1, Ax = 1;

    static constexpr char Tabla[] = "ClavesDesc";
    static void campos(auto &&row, auto &&field) {
        field("IdClaveDesc", row.IdClaveDesc);
        field("IdClave", row.IdClave);
        field("Referencia", row.Referencia);
        field("HuecosTotal", row.HuecosTotal);
        field("HuecosPtje", row.HuecosPtje);
        field("Inferior", row.Inferior);
        field("OperadorUd", row.OperadorUd);
        field("OperadorLo", row.OperadorLo);
        field("OperadorLa", row.OperadorLa);
        field("OperadorAl", row.OperadorAl);
        field("OperadorAx", row.OperadorAx);
        field("Ud", row.Ud);
        field("Lo", row.Lo);
        field("La", row.La);
        field("Al", row.Al);
        field("Ax", row.Ax);
    }
};

struct Capitulo {
    qint64 IdCapitulo = 0;
    qint64 IdPadre = 0; // 0: at the top
    QString Referencia{}, Texto{};
    bool CapituloProyecto = false; // what a project takes from the price base comes under this one

    static constexpr char Tabla[] = "Capitulos";
    static void campos(auto &&row, auto &&field) {
        field("IdCapitulo", row.IdCapitulo);
        field("IdPadre", row.IdPadre);
        field("Referencia", row.Referencia);
        field("Texto", row.Texto);
        field("CapituloProyecto", row.CapituloProyecto);
    }
};

struct Partida {
    qint64 IdPartida = 0;
    Enlace IdCapitulo{};
    QString Referencia{}, Unidad{}, TextoResumido{}, Texto{}, Tipo{};
    Medida Precio1{}, Precio2{}; // the second is the first one until it is given

    static constexpr char Tabla[] = "Partidas";
    static void campos(auto &&row, auto &&field) {
        field("IdPartida", row.IdPartida);
        field("IdCapitulo", row.IdCapitulo);
        field("Referencia", row.Referencia);
        field("Unidad", row.Unidad);
        field("TextoResumido", row.TextoResumido);
        field("Texto", row.Texto);
        field("Tipo", row.Tipo);
        field("Precio1", row.Precio1);
        field("Precio2", row.Precio2);
    }
};

struct PartidaDesc { // what an item is composed of
    qint64 IdLinea = 0;
    Enlace IdPartida{}, IdDesc{};
    Medida Coeficiente{};

    static constexpr char Tabla[] = "PartidasDesc";
    static void campos(auto &&row, auto &&field) {
        field("IdLinea", row.IdLinea);
        field("IdPartida", row.IdPartida);
        field("IdDesc", row.IdDesc);
        field("Coeficiente", row.Coeficiente);
    }
};

struct PartidaMedi { // a measurement line that was typed or imported; the others are made by Recalcula
    qint64 IdLinea = 0;
    Enlace IdPartida{}, Indice{};
    QString Texto{};
    Medida UdCal{}, Lo{}, La{}, Al{}, Ax{};

    static constexpr char Tabla[] = "PartidasMedi";
    static void campos(auto &&row, auto &&field) {
        field("IdLinea", row.IdLinea);
        field("IdPartida", row.IdPartida);
        field("Indice", row.Indice);
        field("Texto", row.Texto);
        field("UdCal", row.UdCal);
        field("Lo", row.Lo);
        field("La", row.La);
        field("Al", row.Al);
        field("Ax", row.Ax);
    }
};

struct DatosGenerales { // one record, with the key 1
    qint64 Id = 0;
    QString Proyecto{}, Situacion{}, Propiedad{}, Autor{}, TipoAutor{}, Fecha{}; // Fecha: "2026-12-31"
    Medida Ccd1{}, Ccd2{}, Ccn1{}, Ccn2{}, Ppt2A{},
        Ppt2E{}; // heights: floors, doors, windows, sills, wardrobes, below these

    static constexpr char Tabla[] = "DatosGenerales";
    static void campos(auto &&row, auto &&field) {
        field("rowid", row.Id);
        field("Proyecto", row.Proyecto);
        field("Situacion", row.Situacion);
        field("Propiedad", row.Propiedad);
        field("Autor", row.Autor);
        field("TipoAutor", row.TipoAutor);
        field("Fecha", row.Fecha);
        field("Ccd1", row.Ccd1);
        field("Ccd2", row.Ccd2);
        field("Ccn1", row.Ccn1);
        field("Ccn2", row.Ccn2);
        field("Ppt2A", row.Ppt2A);
        field("Ppt2E", row.Ppt2E);
    }
};

struct Asignacion { // the reference of what fits; Null: anything
    qint64 IdAsignacion = 0;
    QString Nombre1{}, Nombre2{}, Elemento{};
    Enlace Imagen{};
    QString Capa{};
    Enlace Color{}, TipoLin{};
    Medida Grueso{};
    QString Calidad{};

    static constexpr char Tabla[] = "Asignaciones";
    static void campos(auto &&row, auto &&field) {
        field("IdAsignacion", row.IdAsignacion);
        field("Nombre1", row.Nombre1);
        field("Nombre2", row.Nombre2);
        field("Elemento", row.Elemento);
        field("Imagen", row.Imagen);
        field("Capa", row.Capa);
        field("Color", row.Color);
        field("TipoLin", row.TipoLin);
        field("Grueso", row.Grueso);
        field("Calidad", row.Calidad);
    }
};

namespace tablas { // the statements for a row, put together once for each table

template <class T>
QByteArray lista(auto &&text) { // of what text(name, number) gives for each column
    QByteArray all;
    int n = 0;
    T::campos(T(), [&](const char *name, const auto &) {
        ++n;
        all += (n > 1 ? "," : "") + QByteArray(text(name, n));
    });
    return all;
}
template <class T>
QByteArray columnas() {
    return lista<T>([](const char *name, int) { return name; });
}
template <class T>
QByteArray columnaId() {
    return columnas<T>().split(',').first();
}
template <class T>
qint64 id(const T &row) {
    qint64 key = -1;
    T::campos(row, [&](const char *, const auto &field) {
        if constexpr (std::is_same_v<decltype(field), const qint64 &>)
            if (key < 0) key = field;
    });
    return key;
}

template <class T>
T leida(const Consulta &query) {
    T row;
    int column = 0;
    T::campos(row,
              [&](const char *, auto &field) { field = query.valor<std::remove_cvref_t<decltype(field)>>(column++); });
    return row;
}

// A value that a user typed, or that comes from a list. Empty is Null, or what new rows begin with where there is none.
void pon(const QVariant &value, QString &field);
void pon(const QVariant &value, Medida &field);
void pon(const QVariant &value, Enlace &field);
void pon(const QVariant &value, double &field);
void pon(const QVariant &value, int &field);
void pon(const QVariant &value, bool &field);
void pon(const QVariant &value, qint64 &field);

} // namespace tablas

template <class T>
std::optional<T> Lee(Base &base, Lado lado, qint64 id) {
    static const QByteArray sql =
        "SELECT " + tablas::columnas<T>() + " FROM @" + T::Tabla + " WHERE " + tablas::columnaId<T>() + "=?1";
    Consulta query(base, lado, sql.constData(), id);
    if (!query.siguienteFila()) return {};
    return tablas::leida<T>(query);
}

template <class T>
std::vector<T> LeeTodo(Base &base, Lado lado) { // in the order in which they were made
    static const QByteArray sql =
        "SELECT " + tablas::columnas<T>() + " FROM @" + T::Tabla + " ORDER BY " + tablas::columnaId<T>();
    std::vector<T> rows;
    for (Consulta query(base, lado, sql.constData()); query.siguienteFila();)
        rows.push_back(tablas::leida<T>(query));
    return rows;
}

// Makes many rows. Those with the key 0 get one.
template <class T>
class Nuevas {
public:
    Nuevas(Base &base, Lado lado) : query(base, lado, sql().constData()) {}
    void operator()(const T &row) {
        query.con();
        int n = 0;
        T::campos(row, [&](const char *, const auto &field) {
            if (++n > 1 || tablas::id(row)) query.liga(n, field);
        });
        query.ejecuta();
    }

private:
    static const QByteArray &sql() {
        static const QByteArray insert =
            "INSERT INTO @" + QByteArray(T::Tabla) + "(" + tablas::columnas<T>() + ") VALUES(" +
            tablas::lista<T>([](const char *, int n) { return '?' + QByteArray::number(n); }) + ")";
        return insert;
    }
    Consulta query;
};

// A row with the key 0 is a new one. Gives its key.
template <class T>
qint64 Escribe(Base &base, Lado lado, const T &row) {
    static const QByteArray update =
        "UPDATE @" + QByteArray(T::Tabla) + " SET " +
        tablas::lista<T>([](const char *name, int n) { return QByteArray(name) + "=?" + QByteArray::number(n); }) +
        " WHERE " + tablas::columnaId<T>() + "=?1";
    const qint64 id = tablas::id(row);
    if (!id) {
        Nuevas<T> make(base, lado);
        make(row);
        return UltimoId(base);
    }
    Consulta query(base, lado, update.constData());
    int n = 0;
    T::campos(row, [&](const char *, const auto &field) { query.liga(++n, field); });
    query.ejecuta();
    return id;
}

// What the row does not give stays as it is.
template <class T>
void Completa(Base &base, Lado lado, const T &row) {
    static const QByteArray update =
        "UPDATE @" + QByteArray(T::Tabla) + " SET " + tablas::lista<T>([](const char *name, int n) {
            return QByteArray(name) + "=coalesce(?" + QByteArray::number(n) + ',' + name + ')';
        }) +
        " WHERE " + tablas::columnaId<T>() + "=?1";
    Consulta query(base, lado, update.constData());
    int n = 0;
    T::campos(row, [&](const char *, const auto &field) { query.liga(++n, field); });
    query.ejecuta();
}

// With all that hangs on it.
template <class T>
void Borra(Base &base, Lado lado, qint64 id) {
    static const QByteArray sql = "DELETE FROM @" + QByteArray(T::Tabla) + " WHERE " + tablas::columnaId<T>() + "=?1";
    Ejecuta(base, lado, sql.constData(), id);
}

// By its name in the database; false when there is none.
template <class T>
bool PonCampo(T &row, QByteArrayView name, const QVariant &value) {
    bool found = false;
    T::campos(row, [&](const char *field, auto &into) {
        if (name == field) tablas::pon(value, into), found = true;
    });
    return found;
}

} // namespace medicion
