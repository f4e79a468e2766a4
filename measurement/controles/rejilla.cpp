#include "rejilla.h"

#include "avisos.h"
#include "celda.h"
#include "colores_medicion.h"
#include "dialogos/campos.h"
#include "traduccion.h"

#include <QClipboard>
#include <QDrag>
#include <QHeaderView>
#include <QKeyEvent>
#include <QMimeData>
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
    setEnabled(lista->rowCount() || lista->puedeAnadir() || !lista->definicion().crea);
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
    const QVariant nuevo = ValorDe(texto, formato, antes);
    const QString motivo = lista->impide(celda, nuevo);
    if (!motivo.isEmpty()) return dice(motivo);
    if (nuevo != antes) lista->setData(celda, nuevo);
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
    tocada = celda;
    QTableView::mousePressEvent(raton);
}
// A row is taken along. The list that it hangs over says what would happen.
void Rejilla::mouseMoveEvent(QMouseEvent *raton) {
    if (selectionMode() != NoSelection) return QTableView::mouseMoveEvent(raton);
    const QModelIndex celda = indexAt(desde);
    if (!(raton->buttons() & Qt::LeftButton) || state() == EditingState || !celda.isValid()) return;
    if ((raton->pos() - desde).manhattanLength() < QApplication::startDragDistance()) return;
    QMimeData *datos = lista->mimeData({celda});
    if (!datos) return;
    pulsada = false;
    const QString clave = lista->valor(celda.row(), "TextoClave").toString();
    const QString rotulo = clave.isEmpty() ? nombre(celda.row()) : clave;
    const QSize talla(fontMetrics().horizontalAdvance(rotulo) + 14, fontMetrics().height() + 6);
    QPixmap imagen(talla * devicePixelRatioF());
    imagen.setDevicePixelRatio(devicePixelRatioF());
    imagen.fill(ColorDeLado(DeGeneral(this)));
    QPainter pintor(&imagen);
    pintor.setPen(TintaDeLado());
    pintor.drawText(QRect({}, talla), Qt::AlignCenter, rotulo);
    pintor.end();
    auto *arrastre = new QDrag(this);
    arrastre->setMimeData(datos);
    arrastre->setPixmap(imagen);
    arrastre->setHotSpot({-12, -8});
    arrastre->exec(Qt::CopyAction | Qt::MoveAction, Qt::MoveAction);
}

std::optional<Rejilla::Llegada> Rejilla::llegadaDe(const QDropEvent &arrastre) const {
    const QList<QByteArray> datos = arrastre.mimeData()->data(Registros::Arrastrada).split(' ');
    if (!recibe || datos.size() != 2) return {};
    return recibe(indexAt(arrastre.position().toPoint()).row(), datos[0], datos[1].toLongLong(),
                  arrastre.modifiers() & Qt::ControlModifier);
}

void Rejilla::dragEnterEvent(QDragEnterEvent *arrastre) {
    arrastre->setAccepted(arrastre->mimeData()->hasFormat(Registros::Arrastrada));
}
void Rejilla::dragMoveEvent(QDragMoveEvent *arrastre) {
    const auto llegada = llegadaDe(*arrastre);
    filaLlegada = indexAt(arrastre->position().toPoint()).row();
    textoLlegada = llegada ? llegada->texto : QString();
    arrastre->setDropAction(arrastre->modifiers() & Qt::ControlModifier ? Qt::CopyAction : Qt::MoveAction);
    arrastre->setAccepted(llegada.has_value());
    viewport()->update();
}
void Rejilla::dragLeaveEvent(QDragLeaveEvent *) {
    textoLlegada.clear();
    viewport()->update();
}
void Rejilla::dropEvent(QDropEvent *arrastre) {
    const auto llegada = llegadaDe(*arrastre);
    dragLeaveEvent(nullptr);
    arrastre->setAccepted(llegada.has_value());
    if (!llegada) return;
    if (const int fila = indexAt(arrastre->position().toPoint()).row(); fila >= 0) lista->irAFila(fila);
    // After the drag has ended: there may be something to ask.
    QMetaObject::invokeMethod(
        this, [haz = llegada->haz] { haz(); }, Qt::QueuedConnection);
}

void Rejilla::pintaLlegada(QPainter &pintor) const {
    const int alto = verticalHeader()->defaultSectionSize();
    const QRect fila(
        0, filaLlegada < 0 ? rowViewportPosition(lista->rowCount() - 1) + alto : rowViewportPosition(filaLlegada),
        viewport()->width(), alto);
    const QColor color = palette().color(QPalette::Highlight);
    pintor.setPen(QPen(color, 2));
    pintor.drawRect(fila.adjusted(1, 1, -1, -1));
    QRect rotulo = fila;
    rotulo.setLeft(rotulo.right() - fontMetrics().horizontalAdvance(textoLlegada) - 12);
    pintor.fillRect(rotulo, color);
    pintor.setPen(palette().color(QPalette::HighlightedText));
    pintor.drawText(rotulo, Qt::AlignCenter, textoLlegada);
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
    if (lista && !indexAt(raton->pos()).isValid()) return anadeFila();
    QTableView::mouseDoubleClickEvent(raton);
}

void Rejilla::closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint fin) {
    const bool editaba = state() == EditingState;
    const bool abandona = fin == QAbstractItemDelegate::RevertModelCache;
    const QString motivo =
        !editaba || abandona ? QString() : lista->impide(currentIndex(), Celda::valor(*editor, currentIndex()));
    // What can't be stays open until it is mended or given up.
    if (fin != QAbstractItemDelegate::NoHint && !Acepta(*editor, motivo.isEmpty(), motivo)) return;
    QTableView::closeEditor(editor, QAbstractItemDelegate::NoHint);
    if (!motivo.isEmpty()) return dice(motivo);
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

bool Rejilla::cede(int columna) const {
    const QByteArrayView campo = lista->columna(columna).campo;
    return campo == "Ubicacion" || campo == "TextoResumido" || campo == "Elemento" ||
           (campo == "Texto" && lista->columna(columna).formato == Formato::Texto);
}

// As wide as a full value, or as the title.
int Rejilla::ancho(int columna) const {
    const Columna &esta = lista->columna(columna);
    const auto con = [this](const QString &muestra) { return fontMetrics().horizontalAdvance(muestra) + 10; };
    const QByteArrayView campo = esta.campo;
    const int titulo = con(esta.titulo);
    const auto numero = [&](const char *lleno) { return std::max({con(lleno), titulo, anchoValores(columna)}); };
    switch (esta.formato) {
    case Formato::Texto:
        if (campo == "Unidad") return std::max(con("m2"), titulo);
        return std::min(std::max({con("Paramento0"), titulo, anchoValores(columna, con("Dormitorio principal"))}),
                        con("Dormitorio principal"));
    case Formato::Codigo:
        return std::max(con(campo == "Referencia" ? "E11CTB020" : "IV-TIPO0"), titulo);
    case Formato::Memo:
    case Formato::Casilla:
        return std::max(con("···"), titulo);
    case Formato::Eleccion:
        return std::max(con("Contínua"), titulo) + 20; // and a picture
    case Formato::Porcentaje:
        return con("100,00 %");
    case Formato::Entero:
        return numero("999");
    case Formato::Numero:
    case Formato::Longitud:
        return numero(esta.editable ? "99,99" : "9.999,99");
    case Formato::Precio:
        return numero("9.999,99 €");
    case Formato::Presupuesto:
        return numero("99.999,99 €");
    }
    return titulo;
}

// Of what the column shows, up to a limit. Of numbers only the largest and the smallest are looked at: there may be
// thousands of rows.
int Rejilla::anchoValores(int columna, int limite) const {
    const Columna &esta = lista->columna(columna);
    int mayor = 0;
    const auto mira = [&](const QVariant &valor) {
        mayor = std::max(mayor, fontMetrics().horizontalAdvance(TextoDe(valor, esta.formato)) + 10);
    };
    if (!EsNumero(esta.formato)) {
        for (int fila = 0; fila < lista->rowCount() && mayor < limite; ++fila)
            mira(lista->valor(fila, esta.campo));
        return mayor;
    }
    double menos = 0, mas = 0;
    for (int fila = 0; fila < lista->rowCount(); ++fila) {
        const QVariant valor = lista->valor(fila, esta.campo);
        if (valor.isNull()) continue;
        menos = std::min(menos, valor.toDouble());
        mas = std::max(mas, valor.toDouble());
        if (!mayor) mira(valor);
    }
    if (mayor) mira(menos), mira(mas);
    return mayor;
}

int Rejilla::anchoPropio() const {
    int todo = 0;
    for (int columna = 0; lista && columna < lista->columnCount(); ++columna)
        if (!isColumnHidden(columna))
            todo += !cede(columna) ? ancho(columna)
                    : QByteArrayView(lista->columna(columna).campo) == "Ubicacion"
                        ? fontMetrics().horizontalAdvance("Ed.1 Pl.1 Salón Norte")
                        : fontMetrics().horizontalAdvance(lista->columna(columna).titulo) + 10;
    return todo;
}

// As what it shows now
int Rejilla::anchoJusto(int columna) const {
    const Columna &esta = lista->columna(columna);
    if (esta.formato == Formato::Eleccion) return ancho(columna);
    const int titulo = fontMetrics().horizontalAdvance(esta.titulo) + 10, normal = ancho(columna);
    if (esta.formato == Formato::Memo) return std::min(titulo, normal);
    return std::min(std::max(titulo, anchoValores(columna, normal)), normal);
}

// The descriptions take what is left. Where nothing is, all columns draw in, so that each can be seen.
void Rejilla::reparteColumnas() {
    if (!lista) return;
    const bool justo = anchoPropio() > viewport()->width();
    int libre = viewport()->width();
    std::vector<int> ceden;
    for (int columna = 0; columna < lista->columnCount(); ++columna) {
        if (isColumnHidden(columna)) continue;
        if (cede(columna)) {
            ceden.push_back(columna);
            continue;
        }
        const int propio = justo ? anchoJusto(columna) : ancho(columna);
        setColumnWidth(columna, propio);
        libre -= propio;
    }
    for (const int columna : ceden)
        setColumnWidth(columna, std::max(libre / int(ceden.size()), justo ? 16 : 40));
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
