// Where the program is shown, and what it shows at its foot.
#include "menu_vista.h"

#include "registro.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QAction>
#include <QGuiApplication>
#include <QLabel>
#include <QScreen>
#include <QTimer>

namespace {

// To the next one; from the last to the first.
void cambiaDeMonitor() {
    const QList<QScreen *> monitores = QGuiApplication::screens();
    if (monitores.size() < 2) return;
    const QScreen *otro = monitores[(monitores.indexOf(FIni->screen()) + 1) % monitores.size()];
    FIni->showNormal();
    FIni->setGeometry(otro->availableGeometry().adjusted(50, 50, -50, -50));
    QTimer::singleShot(150, FIni, &QWidget::showMaximized); // desktops lose one of both when they come at once
}

void permiteCambiarDeMonitor() {
    FIni->permite("TBItem150", QGuiApplication::screens().size() > 1);
}

void muestraCoordenadas() {
    auto *coordenadas = FIni->findChild<QLabel *>("Coordenadas");
    coordenadas->setVisible(!coordenadas->isVisible());
    FIni->accion("TBcoordenadasvisibles")->setChecked(coordenadas->isVisible());
}

} // namespace

void RegistraMenuVista(Registro &registro) {
    registro.sinDibujo("TBItem150", cambiaDeMonitor, {.modo = Rasgos::Directo});
    registro.accion("TBcoordenadasvisibles", [](TForm1 &) { muestraCoordenadas(); }, {.modo = Rasgos::Directo});
    registro.dibujoActivado += [](TForm1 &) {
        permiteCambiarDeMonitor();
        FIni->accion("TBcoordenadasvisibles")->setChecked(FIni->findChild<QLabel *>("Coordenadas")->isVisible());
    };
    registro.dibujoCreado += [](TForm1 &dibujo) { // one may be plugged in at any time
        for (const auto cambio : {&QGuiApplication::screenAdded, &QGuiApplication::screenRemoved})
            QObject::connect(qGuiApp, cambio, &dibujo, permiteCambiarDeMonitor, Qt::QueuedConnection);
    };
}
