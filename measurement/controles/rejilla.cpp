#include "rejilla.h"

#include "avisos.h"
#include "celda.h"
#include "colores_medicion.h"
#include "dialogos/campos.h"
#include "traduccion.h"
#include "ventana_principal.h"

#include <QClipboard>
#include <QHeaderView>
#include <QKeyEvent>
#include <QToolTip>
#include <set>

using namespace medicion;

Rejilla::Rejilla(QWidget *padre) : QTableView(padre) {
    const int alto = fontMetrics().height() + 4;
    setFrameShape(NoFrame);
    setItemDelegate(new Celda(this));
    setSelectionMode(NoSelection);
    setEditTriggers(DoubleClicked | SelectedClicked | EditKeyPressed | AnyKeyPressed);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setAcceptDrops(true);
    viewport()->setAcceptDrops(true);
    setWordWrap(false);
    setMinimumSize(60, alto + 1);
    verticalHeader()->hide();
    verticalHeader()->setMinimumSectionSize(alto);
    verticalHeader()->setDefaultSectionSize(alto);
    horizontalHeader()->setFixedHeight(alto + 1);
    horizontalHeader()->setHighlightSections(false);
    horizontalHeader()->setMinimumSectionSize(16);
    horizontalHeader()->setSectionsClickable(true);
    horizontalHeader()->setDefaultAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    connect(horizontalHeader(), &QHeaderView::sectionClicked, this, &Rejilla::cabeceraPulsada);
}

void Rejilla::muestraLista(Registros &registros, const QList<const char *> &ocultas, const QAbstractItemModel *codes) {
    lista = &registros;
    referencias = codes;
    setModel(lista);
    for (const char *campo : ocultas)
        setColumnHidden(lista->columna(campo), true);
    connect(lista, &Registros::leida, this, &Rejilla::sincroniza);
    connect(lista, &QObject::destroyed, this, [this] { lista = nullptr; });
    sincroniza();
}

void Rejilla::muestraColumna(const char *campo, bool visible) {
    setColumnHidden(lista->columna(campo), !visible);
    reparteColumnas();
}

// Several grids may show one list. They share its current row.
void Rejilla::sincroniza() {
    // A click ends the row above that is just being typed, so it must arrive here.
    setEnabled(lista->rowCount() || lista->puedeAnadir() || lista->esperaPadre() || !lista->definicion().crea);
    const int fila = lista->filaActual();
    if (fila >= 0 && fila < lista->rowCount() && fila != currentIndex().row()) {
        int columna = std::max(currentIndex().column(), 0);
        while (columna + 1 < lista->columnCount() && isColumnHidden(columna))
            ++columna;
        setCurrentIndex(lista->index(fila, columna));
    }
    if (isVisible()) reparteColumnas(); // budgets grow
    viewport()->update();
    emit leida();
}

void Rejilla::currentChanged(const QModelIndex &ahora, const QModelIndex &antes) {
    QTableView::currentChanged(ahora, antes);
    if (!lista || ahora.row() == antes.row()) return;
    viewport()->update();
    if (!ahora.isValid()) return;
    lista->irAFila(ahora.row());
    if (isVisible()) // else it only follows the grid in which the user types
        QMetaObject::invokeMethod(this, &Rejilla::quitaVacia, Qt::QueuedConnection);
}

void Rejilla::quitaVacia() {
    const int ultima = lista ? lista->rowCount() - 1 : -1;
    const bool enElla = currentIndex().row() == ultima && (hasFocus() || state() == EditingState);
    if (ultima < 0 || lista->id(ultima) || enElla) return;
    if (lista->vacia(ultima)) lista->removeRow(ultima);
}

// ---- Keys

bool Rejilla::seTeclea(int columna) const {
    const Columna &esta = lista->columna(columna);
    return !isColumnHidden(columna) && esta.editable && (esta.formato <= Formato::Codigo || EsNumero(esta.formato));
}

void Rejilla::siguienteCelda() {
    const QModelIndex aqui = currentIndex();
    if (!aqui.isValid()) return anadeFila();
    for (int columna = aqui.column() + 1; columna < lista->columnCount(); ++columna)
        if (seTeclea(columna)) return setCurrentIndex(aqui.siblingAtColumn(columna));
    // Lists sort themselves: below a new row may stand an old one.
    if (aqui.row() + 1 == lista->rowCount() || lista->esNueva(aqui.row())) return anadeFila();
    for (int columna = 0; columna < lista->columnCount(); ++columna)
        if (seTeclea(columna)) return setCurrentIndex(lista->index(aqui.row() + 1, columna));
}

void Rejilla::celdaAnterior() {
    for (int columna = currentIndex().column() - 1; columna >= 0; --columna)
        if (seTeclea(columna)) return setCurrentIndex(currentIndex().siblingAtColumn(columna));
}

void Rejilla::salta(int filas) {
    if (lista->rowCount()) lista->irAFila(std::clamp(lista->filaActual() + filas, 0, lista->rowCount() - 1));
}

void Rejilla::anadeFila() {
    if (!lista || !lista->insertRow(lista->rowCount())) return;
    for (int columna = 0; columna < lista->columnCount(); ++columna)
        if (seTeclea(columna)) {
            setCurrentIndex(lista->index(lista->rowCount() - 1, columna));
            break;
        }
    setFocus();
}

void Rejilla::dice(const QString &texto) {
    const QPoint debajo = visualRect(currentIndex()).bottomLeft();
    QToolTip::showText(viewport()->mapToGlobal(debajo), texto, this);
}

QString Rejilla::reparo(const QString &texto) const {
    const Formato formato = lista->columna(currentIndex().column()).formato;
    const QVariant valor = ValorDe(texto, formato, {});
    if (valor.isNull() && !texto.trimmed().isEmpty())
        return Traduce(formato == Formato::Entero ? "Un número entero" : "Un número");
    return lista->impide(currentIndex(), valor);
}

void Rejilla::borraFilas() {
    if (!currentIndex().isValid() || !lista->definicion().borra) return;
    std::set<int, std::greater<>> filas{currentIndex().row()};
    for (const QModelIndex &celda : selectionModel()->selectedIndexes()) // where several can be
        filas.insert(celda.row());
    QStringList nombres;
    for (const int fila : filas) {
        if (!lista->puedeBorrar(fila)) return dice(Traduce("No se puede borrar: está en uso"));
        if (lista->id(fila)) nombres.prepend(nombre(fila));
    }
    // There is no way back.
    if (preguntaAlBorrar && !nombres.isEmpty() &&
        !Pregunta(Traduce("Se borrará con todo lo que contiene:") + ' ' + nombres.join(", ")))
        return;
    for (const int fila : filas)
        if (!lista->removeRow(fila)) return;
}

// What the user knows a row by
QString Rejilla::nombre(int fila) const {
    for (const char *campo : {"TextoResumido", "TextoCorto", "Calidad", "Clave", "Referencia", "Texto"})
        if (const QString texto = lista->valor(fila, campo).toString().trimmed(); !texto.isEmpty()) return texto;
    return {};
}

static bool deshace(const QKeyEvent &tecla) {
    return tecla.matches(QKeySequence::Undo) || tecla.matches(QKeySequence::Redo);
}

static bool delPortapapeles(const QKeyEvent &tecla) {
    return tecla.matches(QKeySequence::Copy) || tecla.matches(QKeySequence::Cut) || tecla.matches(QKeySequence::Paste);
}

// Copies, cuts and pastes what the current cell holds.
void Rejilla::portapapeles(const QKeyEvent &tecla) {
    const QModelIndex celda = currentIndex();
    if (!celda.isValid()) return;
    const Formato formato = lista->columna(celda.column()).formato;
    const QVariant antes = celda.data(Qt::EditRole);
    QClipboard &tabla = *QGuiApplication::clipboard();
    const bool pega = tecla.matches(QKeySequence::Paste);
    if (!pega) tabla.setText(TextoParaEditar(antes, formato));
    if (tecla.matches(QKeySequence::Copy) || !(celda.flags() & Qt::ItemIsEditable)) return;
    QString texto = pega ? tabla.text() : QString();
    if (formato != Formato::Memo) texto = texto.section('\n', 0, 0).section('\t', 0, 0).trimmed();
    if (const QString motivo = reparo(texto); !motivo.isEmpty()) return dice(motivo);
    if (const QVariant nuevo = ValorDe(texto, formato, antes); nuevo != antes) lista->setData(celda, nuevo);
}

bool Rejilla::event(QEvent *evento) {
    if (evento->type() == QEvent::ShortcutOverride) {
        const auto &tecla = *static_cast<QKeyEvent *>(evento);
        if (tecla.key() == Qt::Key_Insert || tecla.key() == Qt::Key_F2 ||
            (enUso && (tecla.key() == Qt::Key_Delete || tecla.matches(QKeySequence::SelectAll) || deshace(tecla) ||
                       delPortapapeles(tecla)))) {
            evento->accept();
            return true;
        }
    }
    return QTableView::event(evento);
}

void Rejilla::keyPressEvent(QKeyEvent *tecla) {
    const bool intro = tecla->key() == Qt::Key_Return || tecla->key() == Qt::Key_Enter;
    // What the cell's editor leaves over; but Enter ends the cell, not the dialog.
    if (!lista || state() == EditingState) return tecla->setAccepted(intro);
    if (deshace(*tecla)) return dice(Traduce("Para deshacer en el dibujo, ponga el puntero sobre él"));
    if (delPortapapeles(*tecla)) return portapapeles(*tecla);
    if (tecla->matches(QKeySequence::SelectAll)) return void(edit(currentIndex(), EditKeyPressed, nullptr));
    const bool ultima = currentIndex().row() + 1 == lista->rowCount();
    switch (tecla->key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Tab:
        return siguienteCelda();
    case Qt::Key_Backtab:
        return celdaAnterior();
    case Qt::Key_Insert:
        return anadeFila();
    case Qt::Key_Delete:
        return borraFilas();
    case Qt::Key_Down:
        // Lists sort themselves: below a new row may stand an old one.
        if (ultima || (currentIndex().isValid() && lista->esNueva(currentIndex().row()))) return anadeFila();
        break;
    case Qt::Key_Escape:
        if (ultima && currentIndex().isValid() && !lista->id(currentIndex().row())) {
            lista->removeRow(currentIndex().row());
            return;
        }
        break;
    default:
        if (!currentIndex().isValid() && !tecla->text().isEmpty() && tecla->text()[0].isPrint()) anadeFila();
    }
    QTableView::keyPressEvent(tecla);
}

// The second click into a cell opens it.
void Rejilla::mousePressEvent(QMouseEvent *raton) {
    enUso = true;
    desde = raton->pos();
    const QModelIndex celda = indexAt(raton->pos());
    pulsada = celda == currentIndex() && celda == tocada;
    enVacio = !celda.isValid();
    tocada = celda;
    QTableView::mousePressEvent(raton);
}
void Rejilla::mouseReleaseEvent(QMouseEvent *raton) {
    const bool abre = pulsada && state() == NoState && editTriggers() & SelectedClicked &&
                      raton->button() == Qt::LeftButton && indexAt(raton->pos()) == currentIndex() &&
                      currentIndex().flags() & Qt::ItemIsEditable;
    QTableView::mouseReleaseEvent(raton);
    if (abre) edit(currentIndex());
    if (raton->button() == Qt::RightButton) emit derecho(raton->pos());
}
void Rejilla::mouseDoubleClickEvent(QMouseEvent *raton) {
    // The first click may have ended a row above, and brought rows here.
    if (lista && enVacio) return void(QMetaObject::invokeMethod(this, &Rejilla::anadeFila, Qt::QueuedConnection));
    QTableView::mouseDoubleClickEvent(raton);
}

void Rejilla::closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint fin) {
    const bool editaba = state() == EditingState;
    const bool abandona = fin == QAbstractItemDelegate::RevertModelCache;
    const QString texto = editaba ? Celda::tecleado(*editor) : QString();
    const QString motivo = !editaba || abandona ? QString() : reparo(texto);
    // What can't be stays open until it is mended or given up.
    if (fin != QAbstractItemDelegate::NoHint && !Acepta(*editor, motivo.isEmpty(), motivo)) return;
    QTableView::closeEditor(editor, QAbstractItemDelegate::NoHint);
    if (fin == QAbstractItemDelegate::NoHint) // the user clicked somewhere else
        QMetaObject::invokeMethod(this, &Rejilla::quitaVacia, Qt::QueuedConnection);
    if (!motivo.isEmpty()) return FIni->AnadeHistorial(texto + ": " + motivo); // a click closes tooltips
    if (!editaba) return;
    if (fin == QAbstractItemDelegate::SubmitModelCache || fin == QAbstractItemDelegate::EditNextItem) siguienteCelda();
    if (fin == QAbstractItemDelegate::EditPreviousItem) celdaAnterior();
}

void Rejilla::focusInEvent(QFocusEvent *evento) {
    QTableView::focusInEvent(evento);
    tocada = QModelIndex();
    emit enfocada();
}

void Rejilla::focusOutEvent(QFocusEvent *evento) {
    QTableView::focusOutEvent(evento);
    if (evento->reason() != Qt::ActiveWindowFocusReason && evento->reason() != Qt::PopupFocusReason)
        QMetaObject::invokeMethod(this, &Rejilla::quitaVacia, Qt::QueuedConnection);
}

// ---- Looks

void Rejilla::ponColores() {
    const QColor color = ColorDeLado(DeGeneral(this));
    const QString hoja =
        QString("QTableView{gridline-color:%1}"
                "QHeaderView{background:%2}"
                "QHeaderView::section{background:%2;color:%3;border:0;border-right:1px solid %4;"
                "padding:0 4px}")
            .arg(Oscuro() ? "#454545" : "#e4e4e4", color.name(), TintaDeLado().name(), color.darker(115).name());
    if (styleSheet() != hoja) setStyleSheet(hoja);
}

void Rejilla::resizeEvent(QResizeEvent *evento) {
    QTableView::resizeEvent(evento);
    reparteColumnas();
}
void Rejilla::showEvent(QShowEvent *evento) {
    QTableView::showEvent(evento);
    ponColores();
    reparteColumnas();
}
void Rejilla::changeEvent(QEvent *evento) {
    QTableView::changeEvent(evento);
    if (evento->type() == QEvent::PaletteChange && isVisible()) ponColores();
}

void Rejilla::paintEvent(QPaintEvent *evento) {
    QTableView::paintEvent(evento);
    if (!lista) return;
    QPainter pintor(viewport());
    if (!textoLlegada.isEmpty()) return pintaLlegada(pintor);
    if (lista->rowCount() || !lista->puedeAnadir()) return;
    pintor.setPen(palette().color(QPalette::Disabled, QPalette::Text));
    pintor.drawText(viewport()->rect().adjusted(5, 2, 0, 0), Qt::AlignLeft | Qt::AlignTop,
                    Traduce("Doble clic: fila nueva"));
}
