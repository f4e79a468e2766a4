// The cells of a table are typed as in any spreadsheet: the arrows end one and go on, those to the sides only in one
// that was opened by typing. Who looks something up in another program finds what he was typing as he left it.
#pragma once

#include <QStyledItemDelegate>

class QAbstractItemView;

class CeldaTecleada : public QStyledItemDelegate {
public:
    explicit CeldaTecleada(QAbstractItemView *tabla);

    // A property of an editor that an arrow ends. The table receives that key next.
    static constexpr auto ConFlecha = "conFlecha";

protected:
    bool eventFilter(QObject *editor, QEvent *evento) override;
};
