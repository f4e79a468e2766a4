/*
 * Translates the interface by replacing the Spanish texts of controls in place. CargaIdioma fills
 * the dictionary that all lookups share, and until it has found a file, texts come back unchanged.
 * TraduceFormulario walks through a window and hands its children to TraduceControl, which chooses
 * by the type of control what to replace. The language must be loaded before a window is
 * translated, since the Spanish wording on the controls is the key.
 */
#include "traduccion.h"

#include "carpetas.h"
#include "ini.h"
#include "textos.h"

#include <QAbstractButton>
#include <QAction>
#include <QComboBox>
#include <QFileInfo>
#include <QGroupBox>
#include <QHash>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QMenu>
#include <QPushButton>
#include <QTabWidget>
#include <QTableWidget>
#include <QToolBar>
#include <QTreeWidget>

namespace {

QHash<QString, QString> diccionario; // by the Spanish text as clave() makes it, and as it is spelt
bool traducido = false;

// Without blanks at the ends and marks of access keys.
QString escrita(QString spanish) {
    return spanish.remove(u'&').trimmed();
}
QString clave(const QString &spanish) {
    return escrita(spanish).toLower();
}

// Lists of what the user has named.
bool deUsuario(const QObject *control) {
    return control->property("sinTraducir").toBool() || control->objectName() == u"ListaGrupos" ||
           control->objectName() == u"LBMenus";
}

// One word may say several things: "Extensión" is a view, and a part of a line. The control's name tells which.
QString traduceEn(const QObject *control, const QString &spanish) {
    // The key is the control's name, a point and the wording as spelt: a control "Vista" with
    // "&Extensión" asks for "Vista.Extensión". Only if that is missing does the general entry
    // count.
    const auto suya = diccionario.constFind(control->objectName() + u'.' + escrita(spanish));
    return suya != diccionario.cend() ? *suya : Traduce(spanish);
}

// Goes down through all levels but changes only the first column. The item it is called with keeps
// its own text, which suits the invisible root.
void traduceNodos(QTreeWidgetItem *parent) {
    for (int i = 0; i < parent->childCount(); ++i) {
        parent->child(i)->setText(0, Traduce(parent->child(i)->text(0)));
        traduceNodos(parent->child(i));
    }
}

} // namespace

// The lookup happens at each conversion, so constants built before the language is loaded still
// come out translated.
Texto::operator QString() const {
    return Traduce(original.toString());
}

bool CargaIdioma(const QString &path) {
    // Nothing of an earlier language remains, even if the new file does not exist.
    diccionario.clear();
    const QString there = RutaFichero(path);
    traducido = QFileInfo(there).isFile();
    if (traducido) {
        const FicheroIni file(there);
        // An entry goes in under two keys, as spelt and in lower case, and the first to claim a
        // key keeps it. Values are cut at 2047 characters.
        for (const auto &[key, value] : file.pares(u"Strings"))
            for (const QString &una : {escrita(key), clave(key)})
                if (!diccionario.contains(una)) diccionario[una] = value.left(2047);
    }
    return traducido;
}

bool Traducido() {
    return traducido;
}

QString Traduce(const QString &spanish) {
    if (!traducido || spanish.isEmpty()) return spanish;
    const auto tal = diccionario.constFind(escrita(spanish)); // "Calidad" is a title, "calidad" a word
    // "CALIDAD" without an entry of its own is found by way of "calidad". If that fails too, the
    // text comes back as it was given, with its blanks and access key.
    return tal != diccionario.cend() ? *tal : diccionario.value(clave(spanish), spanish);
}

void TraduceFormulario(QWidget *window) {
    if (!traducido) return;
    window->setWindowTitle(Traduce(window->windowTitle()));
    // findChildren descends through all levels, so nested panels and the actions they own are
    // reached as well.
    for (QObject *control : window->findChildren<QObject *>())
        TraduceControl(control);
}

void TraduceControl(QObject *control) {
    if (!traducido) return;
    if (auto *action = qobject_cast<QAction *>(control)) {
        // Read before the text changes: an action without a tip of its own derives it from its
        // text, and would then return one that is already translated.
        const QString hint = action->toolTip();
        action->setText(Traduce(action->text()));
        action->setToolTip(Traduce(hint));
        return;
    }
    auto *widget = qobject_cast<QWidget *>(control);
    if (!widget) return;
    widget->setToolTip(Traduce(widget->toolTip()));
    // Comes after the tooltip, which is the program's own wording even on a list of the user's
    // names.
    if (deUsuario(control)) return;
    if (auto *button = qobject_cast<QAbstractButton *>(control)) {
        button->setText(traduceEn(button, button->text()));
        // On a push button the translated caption takes the place of the tip that was set above.
        if (qobject_cast<QPushButton *>(control)) button->setToolTip(button->text());
    } else if (auto *label = qobject_cast<QLabel *>(control)) {
        label->setText(traduceEn(label, label->text()));
    } else if (auto *group = qobject_cast<QGroupBox *>(control)) {
        group->setTitle(Traduce(group->title()));
    } else if (auto *menu = qobject_cast<QMenu *>(control)) {
        menu->setTitle(Traduce(menu->title()));
    } else if (auto *bar = qobject_cast<QToolBar *>(control)) {
        bar->setWindowTitle(Traduce(bar->windowTitle()));
    } else if (auto *tabs = qobject_cast<QTabWidget *>(control)) {
        for (int i = 0; i < tabs->count(); ++i)
            tabs->setTabText(i, Traduce(tabs->tabText(i)));
    } else if (auto *combo = qobject_cast<QComboBox *>(control)) {
        // Only the wording changes. Order and item data stay, so code may go by them, but a
        // comparison with the Spanish text no longer holds.
        for (int i = 0; i < combo->count(); ++i)
            combo->setItemText(i, Traduce(combo->itemText(i)));
    } else if (auto *list = qobject_cast<QListWidget *>(control)) {
        for (int i = 0; i < list->count(); ++i)
            list->item(i)->setText(Traduce(list->item(i)->text()));
    } else if (auto *table = qobject_cast<QTableWidget *>(control)) {
        // Only the column titles are translated, not the cells. A column that was given no title
        // has no item.
        for (int i = 0; i < table->columnCount(); ++i)
            if (QTableWidgetItem *title = table->horizontalHeaderItem(i)) title->setText(Traduce(title->text()));
    } else if (auto *tree = qobject_cast<QTreeWidget *>(control)) {
        traduceNodos(tree->invisibleRootItem());
    }
}
