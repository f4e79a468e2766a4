// Rows that are dragged from one Rejilla to another.
#include "rejilla.h"

#include "colores_medicion.h"

#include <QDrag>
#include <QHeaderView>
#include <QLabel>
#include <QMimeData>
#include <QPainter>

using namespace medicion;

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
    QLabel rotulo(clave.isEmpty() ? nombre(celda.row()) : clave);
    rotulo.setTextFormat(Qt::PlainText);
    rotulo.setStyleSheet(QString("background:%1;color:%2;padding:3px 7px")
                             .arg(ColorDeLado(DeGeneral(this)).name(), TintaDeLado().name()));
    auto *arrastre = new QDrag(this);
    arrastre->setMimeData(datos);
    arrastre->setPixmap(rotulo.grab());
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
