// A list that the user sees: the rows of one statement, those of one parent. It is the model of its grid.
#pragma once

#include "base.h"

#include <QAbstractTableModel>
#include <functional>

namespace medicion {

// Eleccion: one of what the grid offers, as it shows it; Longitud: metres
enum class Formato {
    Texto,
    Codigo,
    Memo,
    Casilla,
    Eleccion,
    Entero,
    Numero,
    Longitud,
    Porcentaje,
    Precio,
    Presupuesto
};

struct Columna {
    const char *campo; // of the statement; it may have more, such as the operators behind the measures of a key line
    QString titulo;
    Formato formato = Formato::Texto;
    bool editable = true;
    QString ayuda{}; // what it means, for who doesn't know the short title
};

using Valores = QHash<QByteArray, QVariant>;

struct Lista {
    const char *nombre = ""; // "T_Plantas"
    Lado lado = Lado::Proyecto;
    const char *consulta = ""; // its first column is the key; ?1 is the key of the parent, ?2 Registros::tecleadas
    std::vector<Columna> columnas{};
    // What the user does, each as one transaction. Nothing is changed when they give false or 0.
    std::function<qint64(Base &, qint64 padre, const Valores &)> crea{}; // 0 also while more must be typed
    std::function<bool(Base &, qint64 id, const char *campo, const QVariant &)> cambia{};
    std::function<bool(Base &, qint64 id)> borra{};
    std::function<bool(Base &, qint64 id)> sePuedeBorrar{}; // without it: always
    // Why a value can't be there, for the user; empty: it can.
    std::function<QString(Base &, qint64 id, const char *campo, const QVariant &)> impide{};
};

class Registros : public QAbstractTableModel {
    Q_OBJECT
public:
    Registros(Base &base, Lista list);

    // Shows the rows of that list's current one; `deEllaMisma`: while it is empty, those of what it hangs on itself.
    void cuelgaDe(Registros &maestro, bool deEllaMisma = false);
    void cuelgaDe(qint64 padre) { muestra(padre); }
    qint64 padre() const { return idPadre; }
    // A hidden list is read when it is shown again.
    void aplazaLectura(bool hidden);

    qint64 actual() const { return idActual; } // key of the current row; 0: none, or one that is just being typed
    int filaActual() const { return fila; }    // −1: none
    void irA(qint64 id);
    void irAFila(int row);
    void refresca(); // the same row is current again

    qint64 id(int row) const { return filas[std::size_t(row)].id; }
    QVariant valor(int row, const char *campo) const; // also what has no column
    QVariant valor(const char *campo) const { return fila < 0 ? QVariant() : valor(fila, campo); }
    const Columna &columna(int column) const { return lista.columnas[std::size_t(column)]; }
    int columna(const char *campo) const; // −1: none
    const Lista &definicion() const { return lista; }
    bool puedeAnadir() const; // not below an empty list
    bool esperaPadre() const; // it hangs on a row that is just being typed
    bool puedeBorrar(int row) const;
    bool vacia(int row) const;                               // nothing was typed in it
    bool esNueva(int row) const { return id(row) == nueva; } // typed since it became current
    QString impide(const QModelIndex &index, const QVariant &value) const;

    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    // Does what the list does for the user. A failure is told by Base::error, and everything stays as it was.
    bool setData(const QModelIndex &index, const QVariant &value, int role = Qt::EditRole) override;
    bool ponValor(int row, const char *campo, const QVariant &value);
    // One at the end, which exists only here until enough of it is typed.
    bool insertRows(int row, int count, const QModelIndex &parent = {}) override;
    bool removeRows(int row, int count, const QModelIndex &parent = {}) override;
    // What a dragged row carries: the list's name and the key, for whoever takes it.
    static constexpr char Arrastrada[] = "application/x-varko-medicion";
    QMimeData *mimeData(const QModelIndexList &indexes) const override;

signals:
    void cambiaActual(qint64 id);
    void leida(); // once after the rows were read or another one became current

private:
    struct Fila {
        qint64 id = 0;
        std::vector<QVariant> valores; // without the key
    };
    template <class T>
    T intenta(const std::function<T()> &action) const; // its error is told, not thrown
    void muestra(qint64 padre);
    std::vector<Fila> lee();
    void iguala(std::vector<Fila> nuevas);
    bool ponActual(int row);
    int lugar(const char *campo) const; // in the values of a row

    Base &base;
    Lista lista;
    Registros *maestro = nullptr;
    qint64 idPadre = 0, idActual = 0, nueva = 0;
    QByteArray tecleadas; // keys of the rows that were typed in since these are shown: ",3,17,"
    int fila = -1;
    bool aplazada = false, pendiente = false; // hidden; to be read
    bool ocupada = false;                     // must not be read now
    std::vector<Fila> filas;
    std::vector<QByteArray> campos;
};

} // namespace medicion
