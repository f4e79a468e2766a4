// The main window.
#include "ventana_principal.h"

#include "acciones.h"
#include "ajustes.h"
#include "alias.h"
#include "barra_comando.h"
#include "carpetas.h"
#include "comandos.h"
#include "ini.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "unidades.h"
#include "ventana_dibujo.h"

#include <QApplication>
#include <QCloseEvent>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMenuBar>
#include <QScreen>
#include <QTimer>
#include <QToolBar>
#include <QToolButton>

TFIni *FIni = nullptr;
static QByteArray barrasAlCerrar; // those that float are hidden with the window

TFIni::TFIni(const Registro &r)
    : registro(r), ejecutor(r), teclado(*this), area(new QMdiArea), barraComando(new TBarraComando) {
    FIni = this;
    setObjectName("FIni");
    setWindowTitle("Varko 2019");
    setCentralWidget(area);
    area->setActivationOrder(QMdiArea::ActivationHistoryOrder); // a closed drawing gives way to the one before

    creaAcciones();
    creaMenus();
    creaBarras();

    connect(area, &QMdiArea::subWindowActivated, this, [this] {
        ejecutor.cambiaDibujo(dibujoActivo());
        for (const TForm1 *dibujo : dibujos()) // a grip that is held in another drawing is let go
            if (dibujo != dibujoActivo()) dibujo->MotorDibujo->interrupt();
        emit dibujoActivado(dibujoActivo());
    });
    connect(this, &TFIni::dibujoActivado, this, [this](TForm1 *dibujo) {
        actDesactBotones();
        if (!dibujo) return PonEnPapel(false);
        dibujo->actualizaEnPapel();
        registro.dibujoActivado(*dibujo);
    });
    connect(barraComando, &TBarraComando::tecleado, this, &TFIni::tecleado);
    actDesactBotones();
}

TFIni::~TFIni() {
    delete area; // the drawings still reach the window while they go
    FIni = nullptr;
}

// ---- Drawing windows

TForm1 *TFIni::dibujoActivo() const {
    const QMdiSubWindow *marco = area->currentSubWindow();
    return marco ? qobject_cast<TForm1 *>(marco->widget()) : nullptr;
}

QList<TForm1 *> TFIni::dibujos() const {
    QList<TForm1 *> lista;
    for (const QMdiSubWindow *marco : area->subWindowList())
        if (auto *dibujo = qobject_cast<TForm1 *>(marco->widget())) lista += dibujo;
    return lista;
}

TForm1 *TFIni::dibujoDe(const QString &ruta) const {
    for (TForm1 *dibujo : dibujos())
        if (!dibujo->sinNombre() && MismoFichero(dibujo->fichero(), ruta)) return dibujo;
    return nullptr;
}

TForm1 &TFIni::anade() {
    auto *dibujo = new TForm1;
    ejecutor.pasaA(*dibujo);
    QMdiSubWindow *marco = area->addSubWindow(dibujo);
    // Focus that goes on by itself, from what is hidden or with Tab, would bring another drawing to the front.
    QList<QWidget *> suyos = marco->findChildren<QWidget *>();
    suyos += marco;
    for (QWidget *suyo : std::as_const(suyos))
        suyo->setFocusPolicy(static_cast<Qt::FocusPolicy>(suyo->focusPolicy() & Qt::ClickFocus));
    const auto asterisco = [this] { // one that filled the window took it off the caption of the next as it went
        if (const TForm1 *otro = dibujoActivo(); otro && windowTitle().contains("[*]"))
            setWindowModified(otro->isWindowModified());
    };
    connect(marco, &QObject::destroyed, this, asterisco, Qt::QueuedConnection);
    marco->showMaximized();
    dibujo->setFocus();
    return *dibujo;
}

void TFIni::activa(TForm1 &dibujo) {
    ejecutor.pasaA(dibujo);
    area->setActiveSubWindow(qobject_cast<QMdiSubWindow *>(dibujo.parentWidget()));
}

void TFIni::cierra(TForm1 &dibujo) {
    dibujo.parentWidget()->close();
}

void TFIni::cierraTodas() {
    for (TForm1 *dibujo : dibujos())
        if (!dibujo->parentWidget()->close()) break;
}

void TFIni::closeEvent(QCloseEvent *evento) {
    evento->setAccepted(fin);
    if (!fin) ejecutor.boton(comando::Quita); // when the running command has ended
}

// No longer maximised, it fits the screen with its title bar.
void TFIni::changeEvent(QEvent *evento) {
    QMainWindow::changeEvent(evento);
    if (evento->type() != QEvent::WindowStateChange || windowState() != Qt::WindowNoState || !isVisible()) return;
    QTimer::singleShot(200, this, [this] { // the desktop has put its frame around it by then
        const QRect libre = screen()->availableGeometry(), marco = frameGeometry();
        if (windowState() != Qt::WindowNoState || libre.contains(marco)) return;
        const QSize borde = marco.size() - size();
        resize((libre.size() * 0.9).boundedTo(libre.size() - borde));
        move(libre.topLeft() + QPoint(libre.width() - width(), libre.height() - height()) / 2);
    });
}

bool TFIni::focusNextPrevChild(bool siguiente) {
    return teclado.devuelveTeclas() || QMainWindow::focusNextPrevChild(siguiente);
}

void TFIni::acaba() {
    fin = true;
    barrasAlCerrar = saveState();
    close();
    QApplication::quit();
}

// ---- Tools, menus and bars

QAction *TFIni::accion(const QString &nombre) const {
    return porNombre.value(nombre);
}

QToolBar *TFIni::barra(const QString &nombre) const {
    return findChild<QToolBar *>(nombre);
}

void TFIni::creaAcciones() {
    for (const Accion &fila : TablaAcciones()) {
        const QString nombre = QString::fromLatin1(fila.nombre), texto = Traduce(QString::fromUtf8(fila.texto));
        auto *accion = new QAction(Icono(nombre), texto, this);
        accion->setObjectName(nombre);
        accion->setCheckable(fila.modo & Accion::Marca);
        accion->setShortcut(QKeySequence(fila.atajo));
        QString consejo = texto;
        if (const QStringView clave = TablaComandos()[fila.numero].clave; fila.numero && !clave.isEmpty())
            consejo += QString("  (%1)").arg(TraduceComando(clave.toString()));
        if (!accion->shortcut().isEmpty()) consejo += "  " + accion->shortcut().toString(QKeySequence::NativeText);
        accion->setToolTip(consejo);
        connect(accion, &QAction::triggered, this, [this, numero = fila.numero, nombre] {
            const auto orden = registro.ordenes.find(numero);
            if (orden != registro.ordenes.end() && orden->second.rasgos.modo == Rasgos::Turno)
                lineaComando().clear(); // what was being typed is not for the new tool
            numero ? ejecutor.boton(numero) : ejecutor.accion(nombre);
        });
        porNombre.insert(nombre, accion);
    }
}

// A tool can be used when its procedure is registered, a drawing is open if it needs one, and its kind of element is
// active.
void TFIni::actDesactBotones() {
    const bool hayDibujo = dibujoActivo();
    const auto permitida = [this](const QString &nombre) { return !prohibidas.contains(nombre); };
    for (const Accion &fila : TablaAcciones()) {
        const QString nombre = QString::fromLatin1(fila.nombre);
        const bool registrada =
            fila.numero ? registro.ordenes.contains(fila.numero) : registro.acciones.contains(nombre);
        const QStringList exige = QString::fromLatin1(*fila.exige ? fila.exige : fila.nombre).split(' ');
        const bool seVe = !(fila.modo & Accion::Oculta) && (hayDibujo || fila.modo & Accion::SinDibujo);
        QAction *accion = porNombre[nombre];
        accion->setVisible(seVe);
        accion->setEnabled(seVe && registrada && std::any_of(exige.begin(), exige.end(), permitida));
    }
    actualizaMenus();
}

// A submenu without anything to choose is grey too.
void TFIni::actualizaMenus() {
    for (QMenu *menu : findChildren<QMenu *>()) {
        const QList<QAction *> entradas = menu->actions();
        const bool vacio = entradas.isEmpty(); // filled when it opens
        menu->menuAction()->setEnabled(
            vacio || std::any_of(entradas.begin(), entradas.end(), [](const QAction *entrada) {
                return entrada->isEnabled() && entrada->isVisible() && !entrada->isSeparator();
            }));
    }
}

void TFIni::permite(const QString &nombre, bool permitida) {
    if (permitida != prohibidas.contains(nombre)) return;
    permitida ? void(prohibidas.remove(nombre)) : void(prohibidas.insert(nombre));
    actDesactBotones();
}

// Translated titles have lost the letter that opens them with Alt: each gets the first one that is free.
static QString conTecla(QString titulo, QString &dadas) {
    const auto libre = std::ranges::find_if(titulo, [&](QChar letra) { return !dadas.contains(letra.toUpper()); });
    if (titulo.contains('&') || libre == titulo.end()) return titulo;
    dadas += libre->toUpper();
    return titulo.insert(libre - titulo.begin(), '&');
}

void TFIni::creaMenus() {
    // A light tint marks the chosen entry: the icons' strokes are lost on the full colour.
    QPalette paleta = QApplication::palette("QMenu");
    QColor tinte = paleta.color(QPalette::Highlight);
    tinte.setAlpha(60);
    paleta.setColor(QPalette::Highlight, tinte);
    paleta.setColor(QPalette::HighlightedText, paleta.color(QPalette::Text));
    QApplication::setPalette(paleta, "QMenu");

    const auto crea = [this](const Menu &fila) {
        auto *menu = new QMenu(Traduce(QString::fromUtf8(fila.texto)), this);
        menu->setObjectName(fila.nombre);
        rellena(menu, fila.contenido);
        return menu;
    };
    // Submenus first: the others take them by name.
    const auto tabla = TablaMenus();
    const auto resto = std::find_if(tabla.begin(), tabla.end(), [](const Menu &fila) { return !fila.nombre; });
    for (auto fila = resto + 1; fila != tabla.end(); ++fila)
        crea(*fila);
    QString teclas;
    for (auto fila = tabla.begin(); fila != resto; ++fila) {
        QMenu *menu = crea(*fila);
        menu->setTitle(conTecla(menu->title(), teclas));
        menuBar()->addMenu(menu);
    }

    auto *ventanas = findChild<QMenu *>("Ventanas1");
    connect(ventanas, &QMenu::aboutToShow, this, [=, this] { rellenaVentanas(*ventanas); });
}

void TFIni::rellenaVentanas(QMenu &menu) {
    menu.clear();
    for (QMdiSubWindow *marco : area->subWindowList()) {
        QAction *entrada = menu.addAction(EnMenu(marco->windowTitle().remove("[*]")));
        connect(entrada, &QAction::triggered, marco, [this, marco] { area->setActiveSubWindow(marco); });
        entrada->setCheckable(true);
        entrada->setChecked(marco == area->activeSubWindow());
    }
}

void TFIni::creaBarras() {
    auto *menuBarras = findChild<QMenu *>("MenuBarras");
    for (const Barra &fila : TablaBarras()) {
        auto *barra = new QToolBar(Traduce(QString::fromUtf8(fila.texto)), this);
        barra->setObjectName(fila.nombre);
        barra->setIconSize({20, 20});
        rellena(barra, fila.contenido);
        if (fila.salto) addToolBarBreak(fila.lugar);
        addToolBar(fila.lugar, barra);
        barra->setVisible(fila.visible);
        barra->toggleViewAction()->setObjectName(fila.menu);
        menuBarras->addAction(barra->toggleViewAction());
    }
    insertToolBar(barra("BarraCapas"), barra("BarraMenuMedicion")); // room is beside the properties
    auto *pie = new QToolBar(Traduce("Comando"), this);
    pie->setObjectName("BarraComando");
    pie->setMovable(false);
    pie->toggleViewAction()->setVisible(false);
    pie->addWidget(barraComando);
    addToolBar(Qt::BottomToolBarArea, pie);
}

// Fills a menu or bar as its row of the tables says.
void TFIni::rellena(QWidget *destino, const char *contenido) {
    for (const QString &nombre : QString::fromLatin1(contenido).split(' ', Qt::SkipEmptyParts)) {
        if (nombre == "|") {
            auto *raya = new QAction(destino);
            raya->setSeparator(true);
            destino->addAction(raya);
        } else if (nombre.startsWith('>')) {
            QAction *menu = findChild<QMenu *>(nombre.mid(1))->menuAction();
            destino->addAction(menu);
            if (auto *barra = qobject_cast<QToolBar *>(destino)) {
                menu->setIcon(menu->menu()->actions().constFirst()->icon());
                qobject_cast<QToolButton *>(barra->widgetForAction(menu))->setPopupMode(QToolButton::InstantPopup);
            }
        } else if (nombre.startsWith("Control:")) {
            auto *lugar = new QAction(destino);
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
    QList<QComboBox *> listas = control->findChildren<QComboBox *>();
    if (auto *lista = qobject_cast<QComboBox *>(control)) listas += lista;
    for (QComboBox *lista : listas)
        lista->setFocusPolicy(Qt::ClickFocus); // not by the wheel
    auto *lugar = findChild<QAction *>("Control:" + nombre);
    qobject_cast<QToolBar *>(lugar->parent())->insertWidget(lugar, control);
}

// Bars that float are shown with the first drawing: before, they would lie below the window.
void TFIni::leeBarras(const FicheroIni &ini) {
    winId();
    diseno = saveState(); // all docks are there by now
    // A single damaged letter in them can end the program.
    if (const QByteArray barras = QByteArray::fromBase64(ini.leeTexto(u"Menus", u"Barras").toLatin1());
        ini.leeEntero(u"Menus", u"Suma Barras", -1) == qChecksum(barras))
        restoreState(barras);
    for (QWidget *suelta : findChildren<QWidget *>(Qt::FindDirectChildrenOnly)) {
        // the welcome dialog asks for the measurement's
        if (!suelta->isWindow() || suelta->isHidden() || suelta == barra("BarraMenuMedicion")) continue;
        suelta->hide();
        suelta->setAttribute(Qt::WA_ShowWithoutActivating); // the keyboard is the drawing's
        connect(this, &TFIni::dibujoActivado, suelta, &QWidget::show,
                Qt::ConnectionType(Qt::QueuedConnection | Qt::SingleShotConnection));
    }
}

void TFIni::escribeBarras(FicheroIni &ini) const {
    const QByteArray barras = isVisible() ? saveState() : barrasAlCerrar;
    ini.escribe(u"Menus", u"Barras", QStringView(QString::fromLatin1(barras.toBase64())));
    ini.escribe(u"Menus", u"Suma Barras", qChecksum(barras));
    ini.escribe(u"Iniciales", u"Barras", QStringView(QString::fromLatin1(diseno.toBase64())));
}

void TFIni::leeIniciales() {
    restoreState(diseno);
}

// ---- Command bar

QLineEdit &TFIni::lineaComando() const {
    return *barraComando->Edit1;
}

void TFIni::MuestraIndicacion(const QString &texto) {
    barraComando->Edit2->setText(texto.isEmpty() ? textos::Comando : texto);
}

QString TFIni::indicacion() const {
    return barraComando->Edit2->text();
}

void TFIni::AnadeHistorial(const QString &texto) {
    barraComando->AnadeHistorial(texto);
}

void TFIni::muestraCoordenadas(engine::Point punto) {
    barraComando->Coordenadas->setText(FormateaLongitud(punto.x) + " ; " + FormateaLongitud(punto.y));
}

void TFIni::muestraProgreso(double parte) {
    barraComando->ponProgreso(parte);
}
