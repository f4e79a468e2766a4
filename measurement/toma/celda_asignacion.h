// The cells of the assignments: what they mean in the drawing, and lists to choose it from.
#pragma once

#include "celda.h"
#include "document/document.h"

#include <QAbstractItemView>

class QComboBox;

class CeldaAsignacion : public Celda {
    Q_OBJECT
public:
    CeldaAsignacion(engine::Document &d, QAbstractItemView *r) : Celda(r), documento(d), rejilla(r) {}

    QWidget *createEditor(QWidget *padre, const QStyleOptionViewItem &opcion, const QModelIndex &celda) const override;
    void setEditorData(QWidget *editor, const QModelIndex &celda) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *modelo, const QModelIndex &celda) const override;

protected:
    void initStyleOption(QStyleOptionViewItem *opcion, const QModelIndex &celda) const override;

private:
    void elige(QComboBox *lista, const QPersistentModelIndex &celda, int fila);
    void eligeOtro(const QPersistentModelIndex &celda); // in a dialog

    engine::Document &documento;
    QAbstractItemView *rejilla;
};
