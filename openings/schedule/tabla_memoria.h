// The schedule as a table that the user edits. It holds no rows of its own.
#pragma once

#include "document/tables.h"
#include "filas.h"

#include <QAbstractTableModel>

class TablaMemoria : public QAbstractTableModel {
    Q_OBJECT
public:
    enum Columna { Tipo, Modelo, Color, Descripcion, Largo, Alto, Unidades, Bloque, Mano, Columnas };

    TablaMemoria(Filas &f, const engine::Palette &p, QObject *parent)
        : QAbstractTableModel(parent), filas(f), paleta(p) {}
    template <class Cambio>
    void cambia(Cambio cambio) { // of whole rows
        beginResetModel();
        cambio(filas);
        endResetModel();
    }

    int rowCount(const QModelIndex &parent = {}) const override {
        return parent.isValid() ? 0 : static_cast<int>(filas.size());
    }
    int columnCount(const QModelIndex &) const override { return Columnas; }
    QVariant data(const QModelIndex &celda, int papel) const override;
    bool setData(const QModelIndex &celda, const QVariant &valor, int papel) override;
    QVariant headerData(int seccion, Qt::Orientation orientacion, int papel) const override;
    Qt::ItemFlags flags(const QModelIndex &celda) const override;

private:
    Filas &filas;
    const engine::Palette paleta;
};
