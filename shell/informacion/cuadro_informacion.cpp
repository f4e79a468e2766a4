// The information frame.
#include "cuadro_informacion.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "ficha.h"
#include "propiedades/controles_barras.h"
#include "texto_entidad.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "zonas_texto.h"

#include <QApplication>
#include <QDockWidget>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPointer>
#include <QScreen>
#include <QTableWidget>
#include <QTimer>
#include <QVBoxLayout>

using namespace engine;

namespace {

// A Ficha goes into the table and edits come back out of it: vigila() takes the drawing, the timer
// pronto turns its signals into one muestra(), and aplica() writes an edited cell to the document.
// Row n of the table stands for ficha.datos[n], so both are filled together in muestra().
class CuadroInformacion : public QDockWidget {
public:
    CuadroInformacion();

private:
    void vigila(TForm1 *nuevo);
    void muestra();
    void aplica(int fila, const QString &texto);
    void devuelveTeclas();
    // QWidget::focusWidget() still names the cell editor when the window is inactive;
    // QApplication::focusWidget() would be null then.
    bool escribe() const {
        return qobject_cast<QLineEdit *>(tabla->focusWidget());
    } // also while another program is used

    QLabel *titulo = new QLabel;
    QTableWidget *tabla = new QTableWidget(0, 2);
    QTimer pronto;
    QPointer<TForm1> dibujo;
    Ficha ficha;
};

CuadroInformacion::CuadroInformacion() : QDockWidget(Traduce("Información"), FIni) {
    setObjectName("CuadroInformacion");
    setAllowedAreas(Qt::LeftDockWidgetArea | Qt::RightDockWidgetArea);
    auto *contenido = new QWidget;
    auto *columna = new QVBoxLayout(contenido);
    columna->setContentsMargins(6, 4, 0, 0);
    columna->addWidget(titulo);
    columna->addWidget(tabla);
    contenido->setMinimumWidth(27 * fontMetrics().averageCharWidth()); // a value and its unit on one line
    setWidget(contenido);
    titulo->setObjectName("InformacionDe");
    titulo->setStyleSheet("font-weight: bold");

    tabla->setObjectName("Informacion");
    tabla->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Expanding);
    tabla->setFrameShape(QFrame::NoFrame);
    tabla->setFocusPolicy(Qt::NoFocus);
    tabla->setSelectionMode(QTableWidget::NoSelection);
    // With the triggers off, it is the itemClicked handler below that opens an editor, after a
    // look at the flags set by muestra().
    tabla->setEditTriggers(QTableWidget::NoEditTriggers);
    tabla->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    tabla->horizontalHeader()->hide();
    tabla->verticalHeader()->hide();
    tabla->verticalHeader()->setDefaultSectionSize(22);
    tabla->horizontalHeader()->setSectionResizeMode(0, QHeaderView::ResizeToContents);
    tabla->horizontalHeader()->setSectionResizeMode(1, QHeaderView::Stretch);
    connect(tabla, &QTableWidget::itemClicked, this, [this](QTableWidgetItem *celda) {
        if (celda->flags() & Qt::ItemIsEditable) tabla->editItem(celda);
    });
    connect(tabla, &QTableWidget::itemChanged, this,
            [this](const QTableWidgetItem *celda) { aplica(celda->row(), celda->text().trimmed()); });
    // Queued, because closeEditor comes while the editor is still closing; by the time
    // devuelveTeclas() runs, the focus has settled.
    connect(tabla->itemDelegate(), &QAbstractItemDelegate::closeEditor, this, &CuadroInformacion::devuelveTeclas,
            Qt::QueuedConnection);

    // The interval stays at zero, so a burst of signals within one turn of the event loop ends in
    // one refresh.
    pronto.setSingleShot(true);
    connect(&pronto, &QTimer::timeout, this, [this] {
        if (!escribe()) muestra(); // what is being typed stays
    });
    connect(FIni, &TFIni::dibujoActivado, this, &CuadroInformacion::vigila);
    // Whether values can be edited depends on enMarcha(), hence a refresh at both ends of a
    // command. The overload without arguments matters: start(int) would take the number from
    // termina as an interval.
    connect(&FIni->ejecutor, &Ejecutor::empieza, &pronto, qOverload<>(&QTimer::start));
    connect(&FIni->ejecutor, &Ejecutor::termina, &pronto, qOverload<>(&QTimer::start));

    toggleViewAction()->setObjectName("TBVInformacion");
    FIni->findChild<QMenu *>("MenuBarras")->addAction(toggleViewAction());
    connect(toggleViewAction(), &QAction::toggled, this, [this](bool visible) {
        if (visible || isHidden()) ajustes.CuadroInformacion = visible; // not when the whole program goes
        pronto.start();
    });
    FIni->addDockWidget(Qt::LeftDockWidgetArea, this);
    // On a first start a small screen keeps its room for the drawing.
    setVisible(ajustes.CuadroInformacion && screen()->availableSize().width() >= 1440);
}

void CuadroInformacion::vigila(TForm1 *nuevo) {
    if (nuevo == dibujo) return; // back from another program
    if (dibujo) {
        // The connections made below go to pronto, so disconnecting this object alone would let
        // the former drawing go on causing refreshes.
        dibujo->disconnect(this);
        dibujo->disconnect(&pronto);
    }
    dibujo = nuevo;
    // With no rows in ficha, aplica() turns down an edit until muestra() has filled it again.
    ficha = {}; // what is still being typed was meant for the other one
    pronto.start();
    if (!dibujo) return;
    for (const auto cambio : {&TForm1::cambiada, &TForm1::seleccionCambiada})
        connect(dibujo, cambio, &pronto, qOverload<>(&QTimer::start));
}

void CuadroInformacion::muestra() {
    if (isHidden()) return;
    ficha = dibujo ? FichaDe(dibujo->documento(), dibujo->MotorDibujo->grips()) : Ficha{};
    // Filling cells emits itemChanged, which would send the values through aplica() as if they had
    // been typed.
    const QSignalBlocker callada(tabla);
    titulo->setText(ficha.titulo);
    tabla->setRowCount(static_cast<int>(ficha.datos.size()));
    for (int fila = 0; fila < tabla->rowCount(); ++fila) {
        const Dato &dato = ficha.datos[fila];
        auto *nombre = new QTableWidgetItem(dato.nombre), *valor = new QTableWidgetItem(dato.valor);
        nombre->setFlags(Qt::ItemIsEnabled);
        // aplica() asks for enMarcha() again, because a command can start while an editor is open.
        valor->setFlags(dato.pon && !FIni->ejecutor.enMarcha() ? Qt::ItemIsEnabled | Qt::ItemIsEditable
                                                               : Qt::ItemIsEnabled);
        valor->setToolTip(dato.valor);
        if (!dato.pon) valor->setForeground(palette().color(QPalette::PlaceholderText));
        tabla->setItem(fila, 0, nombre);
        tabla->setItem(fila, 1, valor);
    }
    tabla->resizeRowsToContents(); // the description of an opening has several lines
}

// Unless the next value has been opened.
void CuadroInformacion::devuelveTeclas() {
    // A floating frame is a window of its own, and the drawing can't get the keys until the main
    // window is active again.
    const bool suelto = QApplication::activeWindow() == this;
    if (!dibujo || escribe()) return;
    // The frame is docked and the focus has gone to something outside the table, so it is left
    // there.
    if (!suelto && !tabla->isAncestorOf(QApplication::focusWidget())) return;
    if (suelto) FIni->activateWindow();
    dibujo->MotorDibujo->setFocus();
}

// To all of them in one step; the zones of texts follow.
void CuadroInformacion::aplica(int fila, const QString &texto) {
    pronto.start(); // a value that can't be gives way to what holds
    if (!dibujo || FIni->ejecutor.enMarcha() || fila >= static_cast<int>(ficha.datos.size())) return;
    const Dato &dato = ficha.datos[fila];
    // The blank cell of differing values, when left blank, also ends here and changes nothing.
    if (texto == dato.valor) return;
    Document &documento = dibujo->documento();
    // The commit is reached when pon has taken the text for every element found; a refusal at the
    // third of five returns before it.
    Undo paso(documento);
    for (const Id id : ficha.ids) {
        const EntityPtr antes = documento.find(id);
        if (!antes) continue;
        Entity despues = *antes;
        if (!dato.pon(despues, texto)) return RechazaValor(texto);
        documento.change(id, [&](Entity &entidad) { entidad = despues; });
        if (TextoDe(despues) && despues.properties().has(etiqueta::ZonaBorrado))
            ActualizaZonaBorradoTexto(documento, id, true);
    }
    paso.commit();
}

} // namespace

// FIni is the parent and owns the frame. It must already hold the menu MenuBarras, which the
// constructor uses without a check.
void CreaCuadroInformacion() {
    new CuadroInformacion;
}
