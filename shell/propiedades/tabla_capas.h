// The layers of a drawing as a table that can be edited apart from it.
#pragma once

#include "document/document.h"

#include <QAbstractTableModel>

class TablaCapas : public QAbstractTableModel {
    Q_OBJECT
public:
    enum Columna { Nombre, Visible, Bloqueada, Color, TipoLinea, Grosor, Columnas };

    TablaCapas(const engine::Document &documento, QObject *parent);
    const engine::Layer &capa(int fila) const { return capas[fila]; }
    int filaActual() const { return actual; }

    int anade(); // a new one; its row
    bool puedeBorrar(int fila) const;
    void borra(int fila);
    void ponActual(int fila); // it is thawed and unlocked
    void conmuta(int fila, Columna marca);
    template <class Cambio>
    void cambia(int fila, Cambio cambio) {
        cambio(capas[fila]);
        emit dataChanged(index(fila, 0), index(fila, Columnas - 1));
    }
    void aplica(engine::Document &documento) const; // one undo step

    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &) const override { return Columnas; }
    QVariant data(const QModelIndex &celda, int papel) const override;
    bool setData(const QModelIndex &celda, const QVariant &valor, int papel) override;
    QVariant headerData(int seccion, Qt::Orientation orientacion, int papel) const override;
    Qt::ItemFlags flags(const QModelIndex &celda) const override;

signals:
    void rechazada(const QString &motivo); // what can't be; empty: all is well again

private:
    const engine::Document &documento;
    std::vector<engine::Layer> capas; // without an id: new
    int actual = 0;
};
