// The main window.
#include "ventana_principal.h"

#include "acciones.h"
#include "barra_comando.h"
#include "comandos.h"
#include "textos.h"
#include "traduccion.h"
#include "ventana_dibujo.h"

#include <QCloseEvent>
#include <QLabel>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMenuBar>
#include <QToolBar>
#include <QToolButton>
#include <QWidgetAction>

TFIni *FIni = nullptr;

TFIni::TFIni(const Registro &r) : registro(r), ejecutor(r), area(new QMdiArea), barraComando(new TBarraComando) {
    FIni = this;
    setObjectName("FIni");
    setWindowTitle("Varko 2019");
    setCentralWidget(area);
    connect(area, &QMdiArea::subWindowActivated, this, [this] { emit ventanaActivada(ventanaActiva()); });

    creaAcciones();
    creaMenus();
    creaBarras();
    connect(this, &TFIni::ventanaActivada, this, &TFIni::actualizaAcciones);
    actualizaAcciones();
}

TFIni::~TFIni() {
    FIni = nullptr;
}

TForm1 *TFIni::ventanaActiva() const {
    const QMdiSubWindow *ventana = area->currentSubWindow();
    return ventana ? qobject_cast<TForm1 *>(ventana->widget()) : nullptr;
}

QList<TForm1 *> TFIni::ventanas() const {
    QList<TForm1 *> lista;
    for (const QMdiSubWindow *ventana : area->subWindowList())
        if (auto *dibujo = qobject_cast<TForm1 *>(ventana->widget())) lista += dibujo;
    return lista;
}

// ---- Tools, menus and bars

QAction *TFIni::accion(const QString &nombre) const {
    return porNombre.value(nombre);
}
QToolBar *TFIni::barra(const QString &nombre) const {
    return findChild<QToolBar *>(nombre);
}

void TFIni::creaAcciones() {
    for (const Accion &fila : tablaAcciones()) {
        const QString nombre = QString::fromLatin1(fila.nombre), texto = Traduce(QString::fromUtf8(fila.texto));
        auto *accion = new QAction(icono(nombre), texto, this);
        accion->setObjectName(nombre);
        accion->setCheckable(fila.modo & Accion::Marca);
        accion->setShortcut(QKeySequence(fila.atajo));
        QString ayuda = texto;
        if (const QStringView clave = TablaComandos()[fila.numero].clave; fila.numero && !clave.isEmpty())
            ayuda += QString("  (%1)").arg(clave);
        if (!accion->shortcut().isEmpty()) ayuda += "  " + accion->shortcut().toString(QKeySequence::NativeText);
        accion->setToolTip(ayuda);
        connect(accion, &QAction::triggered, this,
                [this, numero = fila.numero, nombre] { numero ? ejecutor.boton(numero) : ejecutor.accion(nombre); });
        porNombre.insert(nombre, accion);
    }
}

// A tool can be used when somebody registered its procedure, a drawing is open if it needs one, and no setting forbids
// it.
void TFIni::actualizaAcciones() {
    const bool hayDibujo = ventanaActiva();
    const auto permitida = [this](const QString &nombre) { return !prohibidas.contains(nombre); };
    for (const Accion &fila : tablaAcciones()) {
        const QString nombre = QString::fromLatin1(fila.nombre);
        const bool registrada =
            fila.numero ? registro.ordenes.contains(fila.numero) : registro.acciones.contains(nombre);
        const QStringList exige = QString::fromLatin1(*fila.exige ? fila.exige : fila.nombre).split(' ');
        const bool seVe = !(fila.modo & Accion::Oculta) && (hayDibujo || fila.modo & Accion::SinDibujo);
        QAction *accion = porNombre[nombre];
        accion->setVisible(seVe);
        accion->setEnabled(seVe && registrada && std::any_of(exige.begin(), exige.end(), permitida));
    }
}

void TFIni::permite(const QString &nombre, bool permitida) {
    permitida ? void(prohibidas.remove(nombre)) : void(prohibidas.insert(nombre));
    actualizaAcciones();
}

void TFIni::creaMenus() {
    const auto crea = [this](const Menu &fila) {
        auto *menu = new QMenu(Traduce(QString::fromUtf8(fila.texto)), this);
        menu->setObjectName(fila.nombre);
        return menu;
    };
    // Submenus first: the others take them by name.
    const auto tabla = tablaMenus();
    const auto resto = std::find_if(tabla.begin(), tabla.end(), [](const Menu &fila) { return !fila.nombre; });
    for (auto fila = resto + 1; fila != tabla.end(); ++fila)
        rellena(crea(*fila), fila->contenido);
    for (auto fila = tabla.begin(); fila != resto; ++fila) {
        QMenu *menu = crea(*fila);
        rellena(menu, fila->contenido);
        menuBar()->addMenu(menu);
    }
}

void TFIni::creaBarras() {
    for (const Barra &fila : tablaBarras()) {
        auto *bar = new QToolBar(Traduce(QString::fromUtf8(fila.texto)), this);
        bar->setObjectName(fila.nombre);
        bar->setIconSize({20, 20});
        rellena(bar, fila.contenido);
        if (fila.salto) addToolBarBreak(fila.lugar);
        addToolBar(fila.lugar, bar);
        bar->setVisible(fila.visible);
    }
    auto *pie = new QToolBar(Traduce("Comando"), this);
    pie->setObjectName("BarraComando");
    pie->setMovable(false);
    pie->addWidget(barraComando);
    addToolBar(Qt::BottomToolBarArea, pie);
}

// What the tables say of a menu or bar.
void TFIni::rellena(QWidget *destino, const char *contenido) {
    for (const QString &nombre : QString::fromLatin1(contenido).split(' ', Qt::SkipEmptyParts)) {
        if (nombre == "|") {
            auto *raya = new QAction(destino);
            raya->setSeparator(true);
            destino->addAction(raya);
        } else if (nombre.startsWith('>')) {
            QMenu *menu = findChild<QMenu *>(nombre.mid(1));
            destino->addAction(menu->menuAction());
        } else if (nombre.startsWith("Control:")) {
            auto *lugar = new QWidgetAction(destino);
            lugar->setObjectName(nombre);
            lugar->setVisible(false); // until there is something to show
            destino->addAction(lugar);
        } else {
            destino->addAction(porNombre.value(nombre));
        }
    }
}

void TFIni::ponControl(const QString &nombre, QWidget *control) {
    control->setObjectName(nombre);
    for (auto *lugar : findChildren<QWidgetAction *>("Control:" + nombre)) {
        auto *bar = qobject_cast<QToolBar *>(lugar->parent());
        bar->insertWidget(lugar, control);
        bar->removeAction(lugar);
        delete lugar;
    }
}

// ---- Command bar

void TFIni::MuestraIndicacion(const QString &texto) {
    barraComando->Edit2->setText(texto);
}
void TFIni::AnadeHistorial(const QString &texto) {
    barraComando->AnadeHistorial(texto);
}
bool TFIni::progreso(double parte) {
    barraComando->ponProgreso(parte);
    return true;
}

void TFIni::closeEvent(QCloseEvent *evento) {
    evento->accept();
}
