// Finding and using controls.
#include "controls.h"

#include "script.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAction>
#include <QApplication>
#include <QComboBox>
#include <QDateTimeEdit>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QMessageBox>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QSlider>
#include <QSpinBox>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>
#include <QTextEdit>

namespace {

QString plain(QString text) {
    return text.remove('&').remove("[*]").trimmed();
}

// Some controls answer to more than one name.
bool named(const QObject *object, const QString &name) {
    return object->objectName().compare(name, Qt::CaseInsensitive) == 0 ||
           object->property("nombres").toStringList().contains(name, Qt::CaseInsensitive);
}

bool blocked(const QWidget *widget) {
    const QWidget *modal = QApplication::activeModalWidget();
    while (modal && widget && widget != modal)
        widget = widget->parentWidget(); // a menu, too, belongs to its dialog
    return modal && !widget;
}

// The front window first, then the main window and the rest.
QList<QWidget *> windows() {
    QList<QWidget *> all;
    const auto add = [&](QWidget *window) {
        if (window && window->isVisible() && !all.contains(window)) all += window;
    };
    add(QApplication::activePopupWidget());
    add(QApplication::activeModalWidget());
    add(QApplication::activeWindow());
    const QWidgetList top = QApplication::topLevelWidgets();
    for (QWidget *window : top)
        if (window->isWindow() && window->inherits("QDialog")) add(window);
    for (QWidget *window : top)
        if (window->windowType() != Qt::ToolTip) add(window);
    return all;
}

// Where controls are looked for: in the drawing in front before the others that are open.
QList<QWidget *> places() {
    QList<QWidget *> all = windows();
    if (const qsizetype main = all.indexOf(FIni); main >= 0 && FIni->dibujoActivo())
        all.insert(main, FIni->dibujoActivo());
    return all;
}

template <class Type>
Type *as(QWidget *widget) {
    return qobject_cast<Type *>(widget);
}

// "#7" is the seventh, counted round: scripts of chance know no names.
template <class Type>
Type *counted(const QList<Type *> &all, const QString &name) {
    return all.isEmpty() ? nullptr : all[name.mid(1).toInt() % all.size()];
}

QList<QWidget *> fields(const QWidget *window) {
    QList<QWidget *> all;
    for (auto *child : window->findChildren<QWidget *>()) {
        const QWidget *owner = child->parentWidget(); // a list's own line belongs to the list
        const auto *button = as<QAbstractButton>(child);
        if (usable(child) && !as<QComboBox>(const_cast<QWidget *>(owner)) &&
            !as<QAbstractSpinBox>(const_cast<QWidget *>(owner)) &&
            ((button && button->isCheckable()) || as<QLineEdit>(child) || as<QComboBox>(child) ||
             as<QAbstractSpinBox>(child) || as<QPlainTextEdit>(child) || as<QTextEdit>(child) ||
             as<QAbstractItemView>(child) || as<QTabBar>(child)))
            all += child;
    }
    return all;
}

QAction *searchActions(const QString &name) {
    QAction *byWords = nullptr;
    for (QWidget *window : places())
        for (QAction *action : window->findChildren<QAction *>()) {
            if (named(action, name)) return action;
            if (!byWords && !action->menu() && plain(action->text()) == name) byWords = action;
        }
    return byWords;
}

QAction *findAction(const QString &name) {
    const auto *popup = as<QMenu>(QApplication::activePopupWidget());
    if (name.startsWith('#')) return popup ? counted(popup->actions(), name) : nullptr;
    if (popup)
        for (QAction *action : popup->actions())
            if (named(action, name) || plain(action->text()) == name) return action;
    if (QAction *action = searchActions(name)) return action;
    // Some menus are filled when the user opens them.
    for (QWidget *window : windows())
        for (QMenu *menu : window->findChildren<QMenu *>())
            emit menu->aboutToShow();
    return searchActions(name);
}

QAbstractButton *findButton(const QString &name) {
    if (name.startsWith('#')) {
        if (QApplication::activePopupWidget()) return nullptr;
        QList<QAbstractButton *> all = frontWindow()->findChildren<QAbstractButton *>();
        all.removeIf([](const QAbstractButton *button) { return !usable(button); });
        return counted(all, name);
    }
    for (QWidget *window : windows()) {
        QAbstractButton *byWords = nullptr;
        for (auto *button : window->findChildren<QAbstractButton *>()) {
            if (named(button, name)) return button;
            if (!byWords && button->isVisible() && plain(button->text()) == name) byWords = button;
        }
        if (byWords) return byWords;
    }
    return nullptr;
}

bool canTrigger(const QAction *action) {
    if (!action->isEnabled() || !action->isVisible()) return false;
    for (const QObject *object : action->associatedObjects())
        if (const auto *widget = qobject_cast<const QWidget *>(object); widget && !blocked(widget)) return true;
    return false;
}

int rowOf(const QAbstractItemModel &model, const QModelIndex &parent, int column, const QString &text, bool fromOne) {
    if (text.startsWith('#')) {
        if (!model.rowCount(parent)) throw Impossible("no rows"); // nor does chance add any
        return text.mid(1).toInt() % model.rowCount(parent);
    }
    bool isNumber = false;
    const int number = text.toInt(&isNumber);
    for (int row = 0; row < model.rowCount(parent); ++row)
        if (model.index(row, column, parent).data().toString().trimmed() == text) return row;
    if (!isNumber) throw Impossible("no such row: " + text);
    return number - fromOne;
}

int columnOf(const QAbstractItemModel &model, const QString &text) {
    if (text.startsWith('#')) return text.mid(1).toInt() % std::max(1, model.columnCount());
    for (int column = 0; column < model.columnCount(); ++column)
        if (model.headerData(column, Qt::Horizontal).toString().trimmed() == text) return column;
    bool isNumber = false;
    const int number = text.toInt(&isNumber);
    if (!isNumber) throw Impossible("no such column: " + text);
    return number - 1;
}

void type(QWidget *editor, const QString &text) {
    if (auto *line = as<QLineEdit>(editor)) {
        line->selectAll();
        line->insert(text);
    } else {
        for (const QChar letter : text) // also those that no key of its own has
            QTest::sendKeyEvent(QTest::Click, editor, Qt::Key_unknown, QString(letter), Qt::NoModifier);
    }
}

void leave(QWidget *widget) {
    QTest::keyClick(widget, Qt::Key_Tab);
}

void setText(QWidget *widget, const QString &text) {
    widget->setFocus();
    type(widget, text);
    leave(widget);
}

void setCombo(QComboBox &combo, const QString &text) {
    int row = text.startsWith('#') && combo.count() ? text.mid(1).toInt() % combo.count() : combo.findText(text);
    if (row < 0)
        for (int i = 0; i < combo.count() && row < 0; ++i)
            if (combo.itemText(i).trimmed() == text) row = i;
    if (row < 0 && combo.isEditable()) return setText(combo.lineEdit(), text);
    if (row < 0) throw Impossible("no such item in " + combo.objectName() + ": " + text);
    combo.setFocus();
    combo.setCurrentIndex(row);
    emit combo.activated(row);
    emit combo.textActivated(combo.itemText(row));
    leave(&combo);
}

void setTab(QTabBar &tabs, const QString &text) {
    for (int i = 0; i < tabs.count(); ++i)
        if (plain(tabs.tabText(i)) == text || text == '#' + QString::number(i)) {
            QTest::mouseClick(&tabs, Qt::LeftButton, {}, tabs.tabRect(i).center());
            return;
        }
    throw Impossible("no such tab: " + text);
}

void setCell(const Control &control, const QString &text) {
    QAbstractItemView &view = *itemView(control);
    QModelIndex index = cellIndex(control);
    if (index.flags() & Qt::ItemIsUserCheckable && (text == "0" || text == "1")) {
        if ((index.data(Qt::CheckStateRole).toInt() != Qt::Unchecked) != (text == "1"))
            view.model()->setData(index, text == "1" ? Qt::Checked : Qt::Unchecked, Qt::CheckStateRole);
        return;
    }
    const bool ofCombo = view.parent()->inherits("QComboBoxPrivateContainer"); // nobody types into its list
    if (!(index.flags() & Qt::ItemIsEditable) || ofCombo) throw Impossible("the cell cannot be edited");
    view.setFocus();
    view.setCurrentIndex(index);
    view.edit(index);
    QWidget *editor = view.indexWidget(index);
    if (!editor) editor = QApplication::focusWidget();
    if (!editor || editor == &view) throw Impossible("the cell does not open for editing");
    if (auto *combo = as<QComboBox>(editor))
        setCombo(*combo, text);
    else
        type(editor, text);
    QTest::keyClick(editor, Qt::Key_Return);
}

QStringList rowsOf(const QAbstractItemModel &model, const QModelIndex &parent = {}, int depth = 0) {
    QStringList lines;
    for (int row = 0; row < model.rowCount(parent); ++row) {
        QStringList cells;
        for (int column = 0; column < model.columnCount(parent); ++column)
            cells += model.index(row, column, parent).data().toString();
        lines += QString(depth * 2, ' ') + cells.join(" | ");
        lines += rowsOf(model, model.index(row, 0, parent), depth + 1);
    }
    return lines;
}

} // namespace

QWidget *frontWindow() {
    return windows().value(0);
}

bool usable(const QWidget *widget) {
    return widget->isVisible() && widget->isEnabled() && !blocked(widget);
}

QStringList openWindows() {
    QStringList captions;
    for (const QWidget *window : windows()) {
        QString caption = plain(window->windowTitle());
        if (const auto *box = qobject_cast<const QMessageBox *>(window))
            caption += ": " + box->text().replace('\n', "\\n");
        captions += caption;
    }
    return captions;
}

Control findControl(const QString &name, bool mustBeUsable) {
    Control control;
    const qsizetype bracket = name.indexOf('[');
    const QString plainName = name.left(bracket);
    if (bracket >= 0) control.cell = name.mid(bracket + 1).chopped(1).split(',');
    if (name.startsWith('#')) control.widget = counted(fields(frontWindow()), plainName);
    for (QWidget *window : places()) {
        if (control.widget) break;
        if (named(window, plainName)) control.widget = window;
        for (QWidget *child : window->findChildren<QWidget *>())
            if (named(child, plainName) && (!control.widget || (!control.widget->isVisible() && child->isVisible())))
                control.widget = child;
    }
    if (!control.widget) throw Impossible("no such control: " + plainName);
    if (mustBeUsable && !usable(control.widget))
        throw Impossible(plainName + (control.widget->isVisible()
                                          ? control.widget->isEnabled() ? " is behind another window" : " is disabled"
                                          : " is hidden"));
    return control;
}

QAbstractItemView *itemView(const Control &control) {
    if (auto *combo = as<QComboBox>(control.widget)) return combo->view();
    auto *view = as<QAbstractItemView>(control.widget);
    if (!view) throw Impossible(control.widget->objectName() + " has no rows");
    return view;
}

QModelIndex cellIndex(const Control &control) {
    const QAbstractItemView &view = *itemView(control);
    QAbstractItemModel &model = *view.model();
    const bool tree = control.widget->inherits("QTreeView");
    const int column = control.cell.size() > 1 && model.columnCount() > 1 ? columnOf(model, control.cell[1]) : 0;
    if (tree) {
        QModelIndex at;
        for (const QString &node : control.cell[0].split('/'))
            at = model.index(rowOf(model, at, 0, node, true), 0, at);
        return at.siblingAtColumn(column);
    }
    const int row = rowOf(model, view.rootIndex(), 0, control.cell[0], true);
    if (row == model.rowCount() && view.inherits("QTableView"))
        model.insertRow(row); // what typing below the last row does
    const QModelIndex index = model.index(row, column, view.rootIndex());
    if (!index.isValid()) throw Impossible("no such cell: " + control.cell.join(','));
    return index;
}

QHeaderView *columnHeader(const QAbstractItemView &view) {
    for (auto *header : view.findChildren<QHeaderView *>())
        if (header->orientation() == Qt::Horizontal) return header;
    return nullptr;
}

QPoint place(const Control &control) {
    if (control.cell.isEmpty()) return control.widget->rect().center();
    if (const auto *tabs = as<QTabBar>(control.widget))
        for (int i = 0; i < tabs->count(); ++i)
            if (plain(tabs->tabText(i)) == control.cell[0]) return tabs->tabRect(i).center();
    if (const auto *drawing = as<engine::DrawingView>(control.widget); drawing && control.cell.size() == 2)
        return drawing->toPixel({control.cell[0].toDouble(), control.cell[1].toDouble()}).toPoint();
    if (auto *combo = as<QComboBox>(control.widget)) combo->showPopup();
    QAbstractItemView &view = *itemView(control);
    if (const QHeaderView *header = columnHeader(view); header && control.cell[0] == "0") {
        const int column = columnOf(*view.model(), control.cell.value(1, "1"));
        return {header->sectionViewportPosition(column) + header->sectionSize(column) / 2, -header->height() / 2};
    }
    const QModelIndex index = cellIndex(control);
    view.scrollTo(index);
    const QRect rect = view.visualRect(index);
    // Marks at the left of an item stand 20 pixels apart.
    if (control.cell.size() > 1 && view.model()->columnCount() == 1)
        return {rect.left() + 20 * control.cell[1].toInt() - 10, rect.center().y()};
    return rect.center();
}

bool canPress(const QString &name) {
    if (const QAbstractButton *button = findButton(name); button && usable(button)) return true;
    const QAction *action = findAction(name);
    return action && canTrigger(action);
}

bool canUse(const QString &name) {
    if (canPress(name)) return true;
    try {
        findControl(name);
        return true;
    } catch (const Impossible &) {
        return false;
    }
}

void press(const QString &name) {
    if (QAbstractButton *button = findButton(name); button && usable(button)) return button->click();
    QAction *action = findAction(name);
    if (!action) throw Impossible("no such button or tool: " + name);
    if (!canTrigger(action)) throw Impossible(name + " cannot be used now");
    if (auto *popup = as<QMenu>(QApplication::activePopupWidget())) popup->close();
    action->trigger();
}

void set(const QString &name, const QString &text) {
    if (const QAction *action = findAction(name); action && action->isCheckable()) {
        if (action->isChecked() != (text == "1")) press(name);
        return;
    }
    const Control control = findControl(name);
    QWidget *widget = control.widget;
    if (!control.cell.isEmpty()) return setCell(control, text);
    if (auto *combo = as<QComboBox>(widget)) return setCombo(*combo, text);
    if (auto *button = as<QAbstractButton>(widget); button && button->isCheckable()) {
        if (button->isChecked() != (text == "1")) button->click();
        return;
    }
    if (auto *tabs = as<QTabWidget>(widget)) return setTab(*tabs->findChild<QTabBar *>(), text);
    if (auto *tabs = as<QTabBar>(widget)) return setTab(*tabs, text);
    if (auto *slider = as<QAbstractSlider>(widget)) return slider->setValue(text.toInt());
    if (auto *edit = as<QPlainTextEdit>(widget)) return edit->setPlainText(QString(text).replace("\\n", "\n"));
    if (auto *edit = as<QTextEdit>(widget)) return edit->setPlainText(QString(text).replace("\\n", "\n"));
    if (auto *view = as<QAbstractItemView>(widget)) {
        const QModelIndex index = cellIndex({view, {text}});
        QTest::mouseClick(view->viewport(), Qt::LeftButton, {}, place({view, {text}}));
        return view->setCurrentIndex(index);
    }
    if (auto *spin = as<QAbstractSpinBox>(widget)) return setText(spin->findChild<QLineEdit *>(), text);
    if (as<QLineEdit>(widget)) return setText(widget, text);
    throw Impossible(name + " has no value");
}

QStringList value(const QString &name) {
    if (const QAction *action = findAction(name); action && action->isCheckable())
        return {QString::number(action->isChecked())};
    const Control control = findControl(name, false);
    QWidget *widget = control.widget;
    if (!control.cell.isEmpty()) {
        const QModelIndex index = cellIndex(control);
        const QVariant check = index.data(Qt::CheckStateRole);
        const QString text = index.data().toString();
        return {text.isEmpty() && check.isValid() ? QString::number(check.toInt() != Qt::Unchecked) : text};
    }
    if (const auto *combo = as<QComboBox>(widget)) return {combo->currentText().trimmed()};
    if (const auto *edit = as<QLineEdit>(widget)) return {edit->text()};
    if (const auto *button = as<QAbstractButton>(widget))
        return {button->isCheckable() ? QString::number(button->isChecked()) : plain(button->text())};
    if (const auto *label = as<QLabel>(widget)) return {label->text()};
    if (const auto *tabs = as<QTabWidget>(widget)) return {plain(tabs->tabText(tabs->currentIndex()))};
    if (const auto *tabs = as<QTabBar>(widget)) return {plain(tabs->tabText(tabs->currentIndex()))};
    if (const auto *spin = as<QAbstractSpinBox>(widget)) return {spin->text()};
    if (const auto *slider = as<QAbstractSlider>(widget)) return {QString::number(slider->value())};
    if (const auto *bar = as<QProgressBar>(widget)) return {QString::number(bar->value())};
    if (const auto *edit = as<QPlainTextEdit>(widget)) return edit->toPlainText().split('\n');
    if (const auto *edit = as<QTextEdit>(widget)) return edit->toPlainText().split('\n');
    if (const auto *view = as<QAbstractItemView>(widget)) return rowsOf(*view->model(), view->rootIndex());
    return {plain(widget->windowTitle())};
}
