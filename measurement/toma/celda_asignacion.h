// The cells of the assignments: what they mean in the drawing, and lists to choose it from.
#pragma once

#include "celda.h"
#include "document/document.h"

class QComboBox;

class CeldaAsignacion : public Celda {
    Q_OBJECT
public:
    CeldaAsignacion(engine::Document &d, QObject *padre) : Celda(padre), documento(d) {}

    QWidget *createEditor(QWidget *padre, const QStyleOptionViewItem &opcion, const QModelIndex &celda) const override;
    void setEditorData(QWidget *editor, const QModelIndex &celda) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *modelo, const QModelIndex &celda) const override;

protected:
    void initStyleOption(QStyleOptionViewItem *opcion, const QModelIndex &celda) const override;

private:
    void elige(QComboBox *lista, const QModelIndex &celda, int fila);

    engine::Document &documento;
};
