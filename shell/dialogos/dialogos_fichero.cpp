// Makes the file dialogs wide enough, with types in Spanish; and no dialog larger than the screen.
#include "dialogos_fichero.h"

#include "traduccion.h"

#include <QApplication>
#include <QFileDialog>
#include <QFileIconProvider>
#include <QHeaderView>
#include <QScreen>
#include <QSplitter>
#include <QTreeView>

namespace {

// Names files by their endings: the system has names of other programs for them, or none.
class Tipos : public QFileIconProvider {
public:
    QString type(const QFileInfo &fichero) const override {
        return fichero.isDir() ? Traduce("Carpeta") : fichero.suffix().toUpper();
    }
};

class Anchura : public QObject {
public:
    using QObject::QObject;
    bool eventFilter(QObject *objeto, QEvent *evento) override {
        auto *dialogo = evento->type() == QEvent::Show ? qobject_cast<QDialog *>(objeto) : nullptr;
        if (!dialogo) return false;
        auto *deFicheros = qobject_cast<QFileDialog *>(dialogo);
        if (deFicheros) dialogo->resize(dialogo->size().expandedTo({960, 560}));
        const QSize pantalla = dialogo->screen()->availableSize() - QSize(0, 50); // with its title bar
        dialogo->resize(dialogo->size().boundedTo(pantalla));
        if (deFicheros) ajustaColumnas(*deFicheros);
        return false;
    }

private:
    void ajustaColumnas(QFileDialog &dialogo) {
        // Backup copies lie in a hidden folder, which the dialog may leave while it hides such folders.
        if (dialogo.directory().path().contains("/.")) dialogo.setFilter(dialogo.filter() | QDir::Hidden);
        dialogo.setIconProvider(&tipos);
        if (auto *partes = dialogo.findChild<QSplitter *>("splitter")) partes->setSizes({170, 790});
        if (const auto *lista = dialogo.findChild<QTreeView *>("treeView"))
            for (const auto &[columna, ancho] : {std::pair{0, 360}, {1, 90}, {2, 130}, {3, 160}})
                lista->header()->resizeSection(columna, std::max(ancho, lista->header()->sectionSizeHint(columna)));
    }

    Tipos tipos;
};

} // namespace

void PreparaDialogosFichero() {
#ifndef Q_OS_WIN
    // Some desktops' own file dialogs replace a file unasked when its ending wasn't typed.
    QApplication::setAttribute(Qt::AA_DontUseNativeDialogs);
#endif
    qApp->installEventFilter(new Anchura(qApp));
}
