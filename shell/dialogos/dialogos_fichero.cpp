// What the toolkit's file dialogs lack.
#include "dialogos_fichero.h"

#include "traduccion.h"

#include <QApplication>
#include <QFileDialog>
#include <QHeaderView>
#include <QSplitter>
#include <QTranslator>
#include <QTreeView>

namespace {

class Palabras : public QTranslator {
public:
    using QTranslator::QTranslator;
    bool isEmpty() const override { return false; }
    QString translate(const char *, const char *texto, const char *, int) const override {
        return qstrcmp(texto, "Folder") == 0 ? Traduce("Carpeta") : QString();
    }
};

class Anchura : public QObject {
public:
    using QObject::QObject;
    bool eventFilter(QObject *objeto, QEvent *evento) override {
        auto *dialogo = evento->type() == QEvent::Show ? qobject_cast<QFileDialog *>(objeto) : nullptr;
        if (!dialogo) return false;
        dialogo->resize(dialogo->size().expandedTo({960, 560}));
        if (auto *partes = dialogo->findChild<QSplitter *>("splitter")) partes->setSizes({170, 790});
        if (const auto *lista = dialogo->findChild<QTreeView *>("treeView"))
            for (const auto &[columna, ancho] : {std::pair{0, 360}, {1, 90}, {2, 130}, {3, 160}})
                lista->header()->resizeSection(columna, ancho);
        return false;
    }
};

} // namespace

void PreparaDialogosFichero() {
    QApplication::installTranslator(new Palabras(qApp));
    qApp->installEventFilter(new Anchura(qApp));
}
