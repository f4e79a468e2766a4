// The program's controls as a user reaches them: by the name or the words that they show.
#pragma once

#include <QModelIndex>
#include <QPoint>
#include <QStringList>

class QAbstractItemView;
class QAction;
class QHeaderView;
class QWidget;

QWidget *frontWindow();             // what would get the next click: a dialog, or the main window
bool usable(const QWidget *widget); // a user could use it now
QStringList openWindows();          // captions, front one first

// NAME, or NAME[ROW,COLUMN], NAME[ROW], NAME[Path/To/Node], NAME[X,Y] of a small drawing. Throws Impossible when there
// is none, or none that is usable.
struct Control {
    QWidget *widget = nullptr;
    QStringList cell; // what stands between the brackets
};
Control findControl(const QString &name, bool mustBeUsable = true);
QPoint place(const Control &control); // where a click on it goes; opens a closed list, scrolls to the cell
QAbstractItemView *itemView(const Control &control);
QModelIndex cellIndex(const Control &control);
QHeaderView *columnHeader(const QAbstractItemView &view); // null: none

void press(const QString &name); // a button, tool or menu item
bool canPress(const QString &name);
bool canUse(const QString &name); // any control
void set(const QString &name, const QString &value);
QStringList value(const QString &name);
