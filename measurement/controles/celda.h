// How the cells of a Rejilla look and are edited.
#pragma once

#include <QStyledItemDelegate>

class Celda : public QStyledItemDelegate {
    Q_OBJECT
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    bool helpEvent(QHelpEvent *evento, QAbstractItemView *rejilla, const QStyleOptionViewItem &opcion,
                   const QModelIndex &celda) override;
    void paint(QPainter *pintor, const QStyleOptionViewItem &opcion, const QModelIndex &celda) const override;
    QWidget *createEditor(QWidget *padre, const QStyleOptionViewItem &opcion, const QModelIndex &celda) const override;
    void setEditorData(QWidget *editor, const QModelIndex &celda) const override;
    static QString tecleado(const QWidget &editor);
    void setModelData(QWidget *editor, QAbstractItemModel *modelo, const QModelIndex &celda) const override;
    void updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &opcion,
                              const QModelIndex &celda) const override;

protected:
    void initStyleOption(QStyleOptionViewItem *opcion, const QModelIndex &celda) const override;
    bool eventFilter(QObject *editor, QEvent *evento) override;
};
