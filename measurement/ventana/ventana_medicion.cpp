/*
 * Ties the lists of a `Modulo` to the grids, fields and buttons of a form with three pages. The
 * constructor builds it step by step: `prepara` gives a grid its list, its drop handler and its
 * focus signal, then translation and colours follow, and last the signals of the base are
 * connected. From then on signals drive the window: a list that was read refreshes labels and the
 * key shown, a changed base renews the total, and the grid that took the focus becomes `enUso`, on
 * which the row buttons work. Base and lists are held by reference and must outlive the window.
 */
#include "ventana_medicion.h"

#include "acciones.h"
#include "arbol.h"
#include "arrastre.h"
#include "avisos.h"
#include "cambios.h"
#include "colores_medicion.h"
#include "enlaces.h"
#include "recintos_tipo.h"
#include "rejilla.h"
#include "traduccion.h"
#include "ui_medicion.h"

#include <QHeaderView>
#include <QMenu>
#include <QStyleOptionViewItem>

using namespace medicion;

namespace {

// Yes and No are on offer in any case, the two answers for all only on request. Whatever isn't one
// of the three buttons tested below counts as No, so only a clear yes gives a yes.
Respuesta preguntaReemplazo(const QString &texto, bool siATodo, bool noATodo) {
    QMessageBox::StandardButtons botones = QMessageBox::Yes | QMessageBox::No;
    if (siATodo) botones |= QMessageBox::YesToAll;
    if (noATodo) botones |= QMessageBox::NoToAll;
    const QMessageBox::StandardButton pulsado = ::Pregunta(texto, botones);
    if (pulsado == QMessageBox::YesToAll) return Respuesta::SiATodo;
    if (pulsado == QMessageBox::NoToAll) return Respuesta::NoATodo;
    return pulsado == QMessageBox::Yes ? Respuesta::Si : Respuesta::No;
}

// "Lo" → "OperadorLo", for the measures of a key's line
QByteArray operadorDe(const Registros &lista, int columna) {
    // The measures are told by the name of their field, so the order of the columns doesn't
    // matter. For another column the result is empty: `menuOperadores` then gives up, and
    // `visteLineaClave` goes on to its other colours.
    const QByteArray campo = lista.columna(columna).campo;
    return QList<QByteArray>{"Ud", "Lo", "La", "Al", "Ax"}.contains(campo) ? "Operador" + campo : QByteArray();
}

// A "+" paints the measure cyan and a "K" yellow, in both cases with black text so that a light
// text colour of the palette can't vanish on them. With another operator, or none, the measure
// keeps its looks.
void visteLineaClave(const QModelIndex &celda, QStyleOptionViewItem &opcion) {
    const auto &lista = *static_cast<const Registros *>(celda.model());
    if (const QByteArray operador = operadorDe(lista, celda.column()); !operador.isEmpty()) {
        const QString signo = lista.valor(celda.row(), operador.constData()).toString().toUpper();
        if (signo != "+" && signo != "K") return;
        opcion.backgroundBrush = signo == "+" ? QColor(Qt::cyan) : QColor(Qt::yellow);
        opcion.palette.setColor(QPalette::Text, Qt::black);
    } else if (lista.id(celda.row()) && lista.valor(celda.row(), "IdPartida").isNull()) {
        // For a row with an id but no IdPartida: red text in column 0, the fixed background in
        // columns 1 to 3. These are positions in the list, so fields put in another order would
        // move the colours to other data.
        if (celda.column() == 0) opcion.palette.setColor(QPalette::Text, Rojo);
        if (celda.column() > 0 && celda.column() < 4) opcion.backgroundBrush = FondoFijo();
    }
}

// Opens only over a measure of a row that has an id. `lugar` is in the coordinates of the
// viewport, which both `indexAt` and the mapping to the screen at the end rely on.
void menuOperadores(Rejilla &rejilla, const QPoint &lugar) {
    const QModelIndex celda = rejilla.indexAt(lugar);
    if (!celda.isValid()) return;
    Registros &lista = *rejilla.registros();
    const QByteArray operador = operadorDe(lista, celda.column());
    if (operador.isEmpty() || !lista.id(celda.row())) return;
    rejilla.setCurrentIndex(celda);
    QMenu menu(&rejilla);
    menu.setObjectName("MenuOperadores");
    for (const auto &[nombre, texto, signo] : {std::tuple{"OperadorPor", "Operador     *", "*"},
                                               {"OperadorK", "Operador    K", "K"},
                                               {"OperadorMas", "Operador    +", "+"}}) {
        QAction *entrada = menu.addAction(Traduce(texto));
        entrada->setObjectName(nombre);
        entrada->setCheckable(true);
        // An entry is ticked when the field holds its sign, in upper or lower case: "k" ticks K.
        // An empty field ticks none.
        entrada->setChecked(lista.valor(celda.row(), operador.constData()).toString().toUpper() == signo);
        // `lista` is captured by reference and `fila` is the row number at the time the menu
        // opened, not an id. The menu is a local object, and `exec` holds this function until it
        // closes, so the entries live as long as they are needed.
        QObject::connect(entrada, &QAction::triggered, &rejilla, [&lista, fila = celda.row(), operador, signo] {
            lista.ponValor(fila, operador.constData(), QString(signo));
        });
    }
    menu.exec(rejilla.viewport()->mapToGlobal(lugar));
}

} // namespace

TFMedicion::TFMedicion(Modulo &modulo, QWidget *padre)
    : QWidget(padre), ui(new Ui::FMedicion), base(modulo.base), listas(modulo.listas) {
    ui->setupUi(this);
    preparaArbol();
    preparaCalidades();
    preparaPresupuesto();
    preparaCapitulosGenerales();
    preparaPie();
    TraduceFormulario(this);
    preparaAspecto();

    // Queued, so the message appears when control is back in the event loop and not in the middle
    // of the work on the base that reported the error.
    connect(
        &base, &Base::error, this, [](const QString &texto) { Avisa(texto); }, Qt::QueuedConnection);
    connect(&base, &Base::cambiada, this, &TFMedicion::calcula_Presupuesto);
    // A free function that captures nothing, so this hook in the lists doesn't depend on the
    // window being alive.
    listas.pregunta = preguntaReemplazo;
    connect(ui->PCMedicion, &QTabWidget::currentChanged, this, &TFMedicion::CambiaPagina);
    // Both calls do by hand what signals do later, since `currentChanged` says nothing about the
    // page that is already in front. `CambiaPagina` emits `enfocada` of a grid, so it has to come
    // after `prepara` has connected that signal; otherwise `enUso` would stay null until the user
    // enters a grid.
    CambiaPagina();
    calcula_Presupuesto();
}

// Defined here because the `unique_ptr` needs the complete `Ui::FMedicion` to delete it, and the
// header only declares that class.
TFMedicion::~TFMedicion() = default;

// `lista` is captured by reference in the drop handler, so it must live as long as the grid.
// `rotulo` is kept as a bare pointer and translated at each focus: pass a literal, as the callers
// do, not text from a temporary.
void TFMedicion::prepara(Rejilla *rejilla, Registros &lista, const char *rotulo, const QList<const char *> &ocultas,
                         const Registros *codigos) {
    rejilla->muestraLista(lista, ocultas, codigos);
    rejilla->recibe = [this, &lista, rejilla](int fila, const QByteArray &origen, qint64 id, bool ctrl) {
        // This only plans the drop. What it would do sits in `haz`, to be run later, and an empty
        // plan is returned as it is.
        auto llegada = PlaneaArrastre(base, listas, lista, fila, origen, id, ctrl);
        auto *banda = qobject_cast<Banda *>(rejilla->parentWidget());
        // Wraps the planned action: after a success the second widget of the band opens, after a
        // failure the band stays as it was. The old `haz` is copied into the lambda before the new
        // one replaces it, or it would end up calling itself. A grid whose parent isn't a `Banda`
        // keeps the plain action.
        if (llegada && banda && origen.startsWith("T_Objetos")) // the user sees where it went
            llegada->haz = [haz = llegada->haz, banda] {
                if (!haz()) return false;
                banda->abre(banda->widget(1));
                return true;
            };
        return llegada;
    };
    connect(rejilla, &Rejilla::enfocada, this, [=, this] { enfoca(rejilla, Traduce(rotulo)); });
}

void TFMedicion::preparaArbol() {
    // Lists of the project get P_Referencias and the two G_ lists get G_Referencias, so a list
    // added here needs the one of its own side. Buildings, storeys and rooms are shown without
    // codes.
    const Registros *codigos = &listas.P_Referencias, *generales = &listas.G_Referencias;
    prepara(ui->GridTablaEdificios, listas.T_Edificios, "Edificios");
    prepara(ui->GridTablaPlantas, listas.T_Plantas, "Plantas");
    prepara(ui->GridTablaRecintos, listas.T_Recintos, "Recintos");
    prepara(ui->GridTablaParamentos, listas.T_Paramentos, "Paramentos", {}, codigos);
    prepara(ui->GridTablaObjetosEd, listas.T_ObjetosEd, "Ob.Edificio", {}, codigos);
    prepara(ui->GridTablaObjetosPl, listas.T_ObjetosPl, "Ob.Planta", {}, codigos);
    prepara(ui->GridTablaObjetosRe, listas.T_ObjetosRe, "Ob.Recinto", {}, codigos);
    prepara(ui->GridTablaObjetosPa, listas.T_ObjetosPa, "Ob.Paramento", {}, codigos);
    prepara(ui->GridTablaG_Recintos, listas.G_T_Recintos, "Recintos Tipo", {}, generales);
    prepara(ui->GridTablaG_ObjetosRe, listas.G_T_ObjetosRe, "Ob.Recinto Tipo", {}, generales);

    connect(ui->Niveles, &Banda::cambiada, this, [this](QWidget *, bool abierta) {
        if (abierta) EnTransaccion(base, [this] { Borracalidadvacia_G(base); });
    });
}

void TFMedicion::preparaCalidades() {
    prepara(ui->GridTablaCalidades, listas.P_T_Calidades, "Referencias");
    prepara(ui->GridTablaUbicacionCal, listas.UbicacionCal, "Ubicación");
    prepara(ui->P_GridTablaClaves, listas.P_T_Claves, "Calidades");
    prepara(ui->GridTablaUbicacionClave, listas.UbicacionClave, "Ubicación");
    prepara(ui->P_GridTablaClavesDesc, listas.P_T_ClavesDesc, "Desc.Calidad");
    prepara(ui->G_GridTablaClaves, listas.G_T_Claves, "Calidades");
    prepara(ui->G_GridTablaClavesDesc, listas.G_T_ClavesDesc, "Desc.Calidad");
    // The chapters and items of the project stand on the budget page too, in other grids with
    // other columns hidden. Both grids rest on the same `Registros`, so what changes the list
    // itself is seen on both pages.
    prepara(ui->P_GridCapitulos_2, listas.P_T_Capitulos, "Capítulos", {"Ppto1", "Ptje1", "Ppto2", "Ptje2"});
    prepara(ui->P_GridPartidas_2, listas.P_T_Partidas, "Partidas", {"TotalMedicion", "Ppto1", "Precio2", "Ppto2"});
    prepara(ui->G_GridCapitulos_2, listas.G_T_Capitulos, "Capítulos");
    prepara(ui->G_GridPartidas_2, listas.G_T_Partidas, "Partidas");

    Enlaza(*ui->ComboCalidadesI_P, listas.P_T_CalidadesI, "Letra", 4);
    Enlaza(*ui->EditTextoCalidadesI_P, listas.P_T_CalidadesI, "Texto");
    Enlaza(*ui->CbHuecos, listas.P_T_CalidadesI, "Huecos");
    Enlaza(*ui->ComboClavesI_P, listas.P_T_ClavesI, "Letra", 3);
    Enlaza(*ui->cxDBTextEdit1, listas.P_T_ClavesI, "Texto");
    Enlaza(*ui->ComboClavesI_G, listas.G_T_ClavesI, "Letra", 3);
    Enlaza(*ui->cxDBTextEdit2, listas.G_T_ClavesI, "Texto");
    // "#" stands for all letters together, so there is no single record to edit: the Huecos box is
    // hidden, and the text becomes read-only and loses its frame. Any other letter brings them
    // back.
    const auto letra = [this] {
        const bool una = listas.P_T_CalidadesI.valor("Letra").toString() != "#";
        ui->CbHuecos->setVisible(una);
        ui->EditTextoCalidadesI_P->setReadOnly(!una);
        ui->EditTextoCalidadesI_P->setFrame(una);
    };
    connect(&listas.P_T_CalidadesI, &Registros::leida, this, letra);
    // Once by hand, for a list that was read before the signal was connected.
    letra();

    connect(ui->ChinchetaSuelta, &QToolButton::toggled, this, [this](bool clavada) {
        ui->BandasCalidades->fija(clavada);
        // The tooltip names what the next click does, not the present state: while pinned, it
        // offers to release.
        ui->ChinchetaSuelta->setToolTip(Traduce(clavada ? "Soltar panel" : "Fijar panel"));
    });
    ui->GridTablaCalidades->viste = [](const QModelIndex &celda, QStyleOptionViewItem &opcion) {
        // The cast holds only while the grid shows its `Registros` directly; a proxy model in
        // between would break it, here as in `visteLineaClave`.
        if (static_cast<const Registros *>(celda.model())->valor(celda.row(), "Huecos").toBool())
            opcion.backgroundBrush = FondoHueco();
    };
    connect(&listas.P_T_Calidades, &Registros::leida, this, &TFMedicion::muestraClaveDeCalidad);
    connect(ui->GridTablaCalidades, &Rejilla::clicked, this, [this] {
        calidadVista = {}; // the one that is current already brings its key back
        muestraClaveDeCalidad();
    });
    for (Rejilla *rejilla : {ui->P_GridTablaClavesDesc, ui->G_GridTablaClavesDesc}) {
        rejilla->viste = visteLineaClave;
        connect(rejilla, &Rejilla::derecho, rejilla,
                [rejilla](const QPoint &lugar) { menuOperadores(*rejilla, lugar); });
    }
}

// The key of the quality that the user looks at is shown below, also one that it just got.
void TFMedicion::muestraClaveDeCalidad() {
    // Works on the pair of quality and key, and acts only when that pair changes. Quality 5
    // without a key gives (5, 0); when it gets key 12 the pair is (5, 12), and the list of keys
    // moves to 12. Reading the same pair again leaves that list where the user has put it since.
    const Registros &calidades = listas.P_T_Calidades;
    const std::pair ahora(calidades.actual(), calidades.valor("IdClave").toLongLong());
    const qint64 clave = ahora.second;
    // The order of the tests matters. On another page nothing is stored, so the pair still counts
    // as new on this one. `exchange` stores it before the key is tested, so a quality without a
    // key is remembered too, and the key that it gets later is a change.
    if (ui->PCMedicion->currentIndex() != 1 || std::exchange(calidadVista, ahora) == ahora || !clave) return;
    Registros &letras = listas.P_T_ClavesI;
    letras.refresca(); // the key may be a new one
    if (letras.valor("Letra").toString() != "#") {
        const QString suya = calidades.valor("Clave").toString().left(1).toUpper();
        // Searches from the last row upwards and stops at row 0 without testing it, so an unknown
        // letter ends there. With the rows #, A, B, C the key "b12" ends at row 2 and "x1" at row
        // 0.
        int fila = letras.rowCount() - 1;
        while (fila > 0 && letras.valor(fila, "Letra").toString() != suya)
            --fila;
        letras.irAFila(fila); // the first one shows all
    }
    listas.P_T_Claves.irA(clave);
}

// The price base shows the chapters of one chapter at a time.
void TFMedicion::preparaCapitulosGenerales() {
    Registros &capitulos = listas.G_T_Capitulos;
    // `padre()` is the chapter whose children are listed. When no chapter can be read for it, as
    // at the root, the result is empty: the labels then say RAIZ, and going back does nothing.
    const auto capituloAbierto = [this, &capitulos] { return Lee<Capitulo>(base, Lado::General, capitulos.padre()); };
    const auto rotula = [this, capituloAbierto] {
        const auto abierto = capituloAbierto();
        for (QLabel *rotulo : {ui->EticapituloG, ui->EtiCapituloGG})
            rotulo->setText(abierto ? abierto->Texto : Traduce("RAIZ"));
    };
    connect(&capitulos, &Registros::leida, this, rotula);
    // Going in hangs the list from its current chapter, and going back from the parent of the open
    // one: with chapter 7 open and 3 as its IdPadre, back shows the children of 3. Without a
    // current row, going in does nothing.
    const auto capitulo_Adelante = [&capitulos] {
        if (const qint64 actual = capitulos.actual()) capitulos.cuelgaDe(actual);
    };
    const auto capitulo_Atras = [&capitulos, capituloAbierto] {
        if (const auto abierto = capituloAbierto()) capitulos.cuelgaDe(abierto->IdPadre);
    };
    for (QToolButton *boton : {ui->SpeedButton2, ui->SpeedButton4})
        connect(boton, &QToolButton::clicked, this, capitulo_Adelante);
    for (QToolButton *boton : {ui->SpeedButton1, ui->SpeedButton3})
        connect(boton, &QToolButton::clicked, this, capitulo_Atras);
    for (Rejilla *rejilla : {ui->G_GridCapitulos_1, ui->G_GridCapitulos_2}) {
        // Double click is left out of the edit triggers because it opens the chapter here; editing
        // starts with the edit key or by typing.
        rejilla->setEditTriggers(QAbstractItemView::EditKeyPressed | QAbstractItemView::AnyKeyPressed);
        connect(rejilla, &QAbstractItemView::doubleClicked, this, capitulo_Adelante);
    }
}

void TFMedicion::preparaPresupuesto() {
    prepara(ui->P_GridCapitulos_1, listas.P_T_Capitulos, "Capítulos");
    prepara(ui->P_GridPartidas_1, listas.P_T_Partidas, "Partidas", {"Precio2", "Ppto2"});
    prepara(ui->GridPartidasMedi, listas.T_PartidasMedi, "Medición");
    prepara(ui->G_GridCapitulos_1, listas.G_T_Capitulos, "Capítulos");
    prepara(ui->G_GridPartidas_1, listas.G_T_Partidas, "Partidas");

    constexpr Formato dinero = Formato::Presupuesto;
    Enlaza(*ui->EditPresup1, listas.T_Datos_Generales, "Ppto1", dinero);
    Enlaza(*ui->cxDBCurrencyEdit2, listas.T_Datos_Generales, "Ppto2", dinero);
    // A `QLineEdit` keeps the focus after Return, so it is handed on to the panel, and the field
    // is left as by a click elsewhere.
    connect(ui->cxDBCurrencyEdit2, &QLineEdit::returnPressed, ui->Panel23, qOverload<>(&QWidget::setFocus));
    Enlaza(*ui->EditPresup1Cap, listas.P_T_Capitulos, "Ppto1", dinero);
    Enlaza(*ui->cxDBCurrencyEdit3, listas.P_T_Capitulos, "Ppto2", dinero);
    Enlaza(*ui->ComboCapitulos, listas.P_T_Capitulos, "Texto", 2);
    // With the lines open, one row tells the chapter in place of their list.
    connect(ui->Panel17, &Banda::cambiada, this, [this](QWidget *panel, bool abierta) {
        if (panel == ui->GridPartidasMedi) ui->Panel21->setVisible(abierta);
    });
    // First or second prices, in the same place
    QHeaderView &cabecera = *ui->P_GridPartidas_1->horizontalHeader();
    // `moveSection` wants visual positions while `columna` gives logical ones, hence `visualIndex`
    // on both. The move puts Precio2 where Precio1 stood, and as one of them is hidden, the other
    // appears in the same place.
    cabecera.moveSection(cabecera.visualIndex(listas.P_T_Partidas.columna("Precio2")),
                         cabecera.visualIndex(listas.P_T_Partidas.columna("Precio1")));
    // Swaps first and second prices when the header of a Precio or Ppto column is pressed. Nothing
    // else stores the state: whether Precio2 is hidden tells it. It is hidden at the start, so the
    // first press shows the second pair and the next one the first pair again.
    const auto precios = [this](int columna) {
        const QByteArrayView campo = listas.P_T_Partidas.columna(columna).campo;
        if (!campo.startsWith("Precio") && !campo.startsWith("Ppto")) return;
        const bool segundos = ui->P_GridPartidas_1->isColumnHidden(listas.P_T_Partidas.columna("Precio2"));
        for (const char *uno : {"Precio1", "Ppto1"})
            ui->P_GridPartidas_1->muestraColumna(uno, !segundos);
        for (const char *dos : {"Precio2", "Ppto2"})
            ui->P_GridPartidas_1->muestraColumna(dos, segundos);
    };
    connect(ui->P_GridPartidas_1, &Rejilla::cabeceraPulsada, this, precios);
    connect(ui->P_GridPartidas_2, &Rejilla::cabeceraPulsada, this, precios);
}

void TFMedicion::preparaPie() {
    ui->PCMedicion->setCornerWidget(ui->Pie, Qt::BottomRightCorner);
    // The buttons stay under the pointer while the sum grows.
    ui->PanelPresupuesto->setMinimumWidth(
        ui->PanelPresupuesto->fontMetrics().horizontalAdvance(TextoDe(9'999'999, Formato::Presupuesto)));
    // The jumps to both ends are steps of `Todas` rows up or down, so one slot serves the four
    // buttons.
    for (const auto &[boton, filas] : {std::pair{ui->FilaPrimera, -Rejilla::Todas},
                                       {ui->FilaAnterior, -1},
                                       {ui->FilaSiguiente, 1},
                                       {ui->FilaUltima, Rejilla::Todas}})
        connect(boton, &QToolButton::clicked, this, [this, filas = filas] {
            // A `QPointer`, null again once its grid is destroyed, so each button tests it first.
            if (enUso) enUso->salta(filas);
        });
    connect(ui->FilaInserta, &QToolButton::clicked, this, [this] {
        if (enUso) enUso->anadeFila();
    });
    connect(ui->FilaBorra, &QToolButton::clicked, this, [this] {
        if (enUso) enUso->borraFilas();
    });
}

// In a narrow window the name of the list gives way to those of the pages.
void TFMedicion::ajustaPie() {
    // Adds the width of the tabs, 20 to spare, and what the three parts of the foot need. The
    // label counts even while hidden, otherwise hiding it would make room for it and it would come
    // and go. With 320 for the tabs and 80, 120 and 100 for the parts, it shows from a width of
    // 620 on. Whatever changes the label or the sum must call this again.
    int ancho = ui->PCMedicion->tabBar()->sizeHint().width() + 20;
    for (const QWidget *uno : std::initializer_list<QWidget *>{ui->Label6, ui->cxNavigator1, ui->PanelPresupuesto})
        ancho += std::max(uno->minimumWidth(), uno->sizeHint().width());
    ui->Label6->setVisible(ancho <= width());
}

void TFMedicion::resizeEvent(QResizeEvent *evento) {
    QWidget::resizeEvent(evento);
    ajustaPie();
}

void TFMedicion::enfoca(Rejilla *rejilla, const QString &rotulo) {
    enUso = rejilla;
    ui->Label6->setText(rotulo);
    ajustaPie();
    // A list allows rows to be added or deleted only if its definition has a `crea` or a `borra`,
    // so the buttons follow the grid that has the focus.
    ui->FilaInserta->setEnabled(bool(rejilla->registros()->definicion().crea));
    ui->FilaBorra->setEnabled(bool(rejilla->registros()->definicion().borra));
}

void TFMedicion::preparaAspecto() {
    // The form marks its widgets with dynamic properties: "icono" names an icon, "barra" asks for
    // the colour of its side. Only a `QToolButton` may carry "icono", because the cast below is
    // used without a test.
    for (QWidget *control : findChildren<QWidget *>()) {
        if (const QString icono = control->property("icono").toString(); !icono.isEmpty()) {
            auto *boton = qobject_cast<QToolButton *>(control);
            boton->setIcon(Icono(icono));
            boton->setIconSize({16, 16});
        }
        if (!control->property("barra").toBool()) continue;
        QPalette paleta = control->palette();
        paleta.setColor(QPalette::Window, ColorDeLado(DeGeneral(control)));
        paleta.setColor(QPalette::WindowText, TintaDeLado());
        control->setPalette(paleta);
        // Without this a plain child widget doesn't fill itself with its Window colour, and the
        // palette would have no visible effect on it.
        control->setAutoFillBackground(true);
        control->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed); // what is left belongs to the grids
        // Read-only fields without a frame serve as labels on the bar: a transparent base lets its
        // colour through. They need their own Text colour, as the WindowText set above isn't what
        // a line edit writes with.
        for (auto *linea : control->findChildren<QLineEdit *>())
            if (linea->isReadOnly() && !linea->hasFrame()) {
                QPalette plana = linea->palette();
                plana.setColor(QPalette::Base, Qt::transparent);
                plana.setColor(QPalette::Text, TintaDeLado());
                linea->setPalette(plana);
            }
    }
}

void TFMedicion::CambiaPagina() {
    listas.enPagina(ui->PCMedicion->currentIndex());
    // One grid for each tab, in the order of the tabs: the index is used without a test, so a new
    // page needs its entry here.
    Rejilla *primeras[] = {ui->GridTablaEdificios, ui->GridTablaCalidades, ui->P_GridCapitulos_1};
    Rejilla *primera = primeras[ui->PCMedicion->currentIndex()];
    emit primera->enfocada(); // the buttons for rows are its own
    // Who is drawing and only has a look goes on typing there.
    if (isVisible() && isAncestorOf(QApplication::focusWidget())) primera->setFocus();
}

void TFMedicion::calcula_Presupuesto() {
    // The total is worked out anew from the base each time. Its text may change in width, so the
    // foot is measured again afterwards.
    ui->PanelPresupuesto->setText(TextoDe(Presupuesto(base), Formato::Presupuesto));
    ajustaPie();
}
