// The tab bar: clicks, and dragging with a mark at the new place.
#include "barra_pestanas.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPainter>

TPestanas::TPestanas(QWidget *parent) : QTabBar(parent) {
    setShape(RoundedSouth);
    setExpanding(false);
    setDrawBase(false);
    setContextMenuPolicy(Qt::ActionsContextMenu);
}

// The left button chooses a tab when it goes up: a dragged one changes nothing of what is shown. The right one does so
// at once, since the menu is about the sheet in front.
void TPestanas::mousePressEvent(QMouseEvent *evento) {
    const QPoint aqui = evento->position().toPoint();
    if (evento->button() == Qt::RightButton && tabAt(aqui) >= 0) setCurrentIndex(tabAt(aqui));
    if (evento->button() != Qt::LeftButton) return;
    pulsada = aqui;
    movida = std::max(0, tabAt(pulsada));
}

void TPestanas::mouseMoveEvent(QMouseEvent *evento) {
    const QPoint aqui = evento->position().toPoint();
    if (movida && (marcada || (aqui - pulsada).manhattanLength() >= QApplication::startDragDistance()))
        pintaRaya(std::max(0, tabAt(aqui)));
}

void TPestanas::mouseReleaseEvent(QMouseEvent *evento) {
    if (evento->button() != Qt::LeftButton) return;
    const int desde = std::exchange(movida, 0), hasta = marcada, aqui = tabAt(evento->position().toPoint());
    pintaRaya(0);
    if (hasta && hasta != desde)
        emit arrastrada(desde, hasta);
    else if (aqui >= 0 && aqui == tabAt(pulsada))
        setCurrentIndex(aqui);
}

void TPestanas::pintaRaya(int pestana) {
    marcada = pestana;
    update();
}

// A line under the chosen tab, which dark themes hardly tell from the others; a mark at the side on which the dragged
// one will come to stand.
void TPestanas::paintEvent(QPaintEvent *evento) {
    QTabBar::paintEvent(evento);
    const QRect elegida = tabRect(currentIndex());
    if (count() > 1)
        QPainter(this).fillRect(elegida.left() + 4, elegida.bottom() - 3, elegida.width() - 8, 2,
                                palette().highlight());
    if (!marcada || marcada == movida) return;
    const QRect donde = tabRect(marcada);
    const int x = marcada < movida ? donde.left() : donde.right() - 1;
    QPainter(this).fillRect(x, donde.top(), 2, donde.height() - 3, Qt::red);
}
