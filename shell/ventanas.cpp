// How several drawings share the main window.
#include "ventanas.h"
#include "comandos.h"
#include "registro.h"
#include "ventana_principal.h"

#include <QMdiArea>
#include <QMdiSubWindow>

namespace {

// Side by side, or one above the other; the active one first.
void reparte(bool columnas) {
    auto *area = qobject_cast<QMdiArea *>(FIni->centralWidget());
    QList<QMdiSubWindow *> marcos = area->subWindowList(QMdiArea::ActivationHistoryOrder);
    const QSize todo = area->viewport()->size();
    const int cuantos = static_cast<int>(marcos.size());
    for (int i = 0; i < cuantos; ++i) {
        QMdiSubWindow *marco = marcos[cuantos - 1 - i];
        marco->showNormal();
        const auto corte = [cuantos](int parte, int total) { return total * parte / cuantos; };
        marco->setGeometry(
            columnas
                ? QRect(QPoint(corte(i, todo.width()), 0), QPoint(corte(i + 1, todo.width()) - 1, todo.height() - 1))
                : QRect(QPoint(0, corte(i, todo.height())), QPoint(todo.width() - 1, corte(i + 1, todo.height()) - 1)));
    }
}

void enCascada() {
    auto *area = qobject_cast<QMdiArea *>(FIni->centralWidget());
    const QSize todo = area->viewport()->size();
    const QList<QMdiSubWindow *> marcos = area->subWindowList(QMdiArea::StackingOrder); // the active one last
    const int sitios = std::max(1, std::min<int>(marcos.size() - 1, 8));
    for (qsizetype i = 0; i < marcos.size(); ++i) {
        marcos[i]->showNormal();
        const int sitio = static_cast<int>(i) % (sitios + 1);
        marcos[i]->setGeometry(todo.width() * sitio / (3 * sitios), todo.height() * sitio / (3 * sitios),
                               todo.width() * 2 / 3, todo.height() * 2 / 3);
    }
}

// Minimised drawings in rows at the bottom.
void ordenaIconos() {
    auto *area = qobject_cast<QMdiArea *>(FIni->centralWidget());
    const QSize todo = area->viewport()->size();
    QPoint esquina(0, todo.height());
    for (QMdiSubWindow *marco : area->subWindowList()) {
        if (!marco->isMinimized()) continue;
        if (esquina.x() > 0 && esquina.x() + marco->width() > todo.width())
            esquina = {0, esquina.y() - marco->height()};
        marco->move(esquina.x(), esquina.y() - marco->height());
        esquina.rx() += marco->width();
    }
}

} // namespace

void RegistraVentanas(Registro &registro) {
    registro.accion("Cascada", [](TForm1 &) { enCascada(); }, {.modo = Rasgos::Directo});
    registro.accion("MosaicoH", [](TForm1 &) { reparte(false); }, {.modo = Rasgos::Directo});
    registro.accion("Organizar1", [](TForm1 &) { ordenaIconos(); }, {.modo = Rasgos::Directo});
    registro.accion("Mosaico2", [](TForm1 &) { reparte(true); }, {.modo = Rasgos::Directo});
}
