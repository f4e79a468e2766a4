// The tab bar: clicks, and dragging with a mark at the new place.
#include "barra_pestanas.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPainter>

TPestanas::TPestanas(QWidget *parent) : QTabBar(parent) {
    setShape(RoundedSouth);
    setExpanding(false);
    setDrawBase(false);
    setFocusPolicy(Qt::NoFocus);
    setContextMenuPolicy(Qt::ActionsContextMenu);
}

// A tab is chosen when the button goes up: a dragged one changes nothing of what is shown.
void TPestanas::mousePressEvent(QMouseEvent *evento) {
    if (evento->button() != Qt::LeftButton) return;
    pulsada = evento->position().toPoint();
    movida = std::max(0, tabAt(pulsada));
}

void TPestanas::mouseMoveEvent(QMouseEvent *evento) {
    const QPoint aqui = evento->position().toPoint();
    if (movida && (marcada || (aqui - pulsada).manhattanLength() >= QApplication::startDragDistance()))
        marca(std::max(0, tabAt(aqui)));
}

void TPestanas::mouseReleaseEvent(QMouseEvent *evento) {
    if (evento->button() != Qt::LeftButton) return;
    const int desde = std::exchange(movida, 0), hasta = marcada, aqui = tabAt(evento->position().toPoint());
    marca(0);
    if (hasta && hasta != desde)
        emit arrastrada(desde, hasta);
    else if (aqui >= 0 && aqui == tabAt(pulsada))
        setCurrentIndex(aqui);
}

void TPestanas::marca(int pestana) {
    marcada = pestana;
    update();
}

// A mark at the side on which the dragged tab will come to stand.
void TPestanas::paintEvent(QPaintEvent *evento) {
    QTabBar::paintEvent(evento);
    if (!marcada || marcada == movida) return;
    const QRect donde = tabRect(marcada);
    const int x = marcada < movida ? donde.left() : donde.right() - 1;
    QPainter(this).fillRect(x, donde.top(), 2, donde.height() - 3, Qt::red);
}
