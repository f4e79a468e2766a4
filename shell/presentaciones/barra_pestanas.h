// The tabs under a drawing: "Modelo", then its layouts. Tabs are dragged to another place; the first one stays.
#pragma once

#include <QTabBar>

class TPestanas : public QTabBar {
    Q_OBJECT
public:
    explicit TPestanas(QWidget *parent = nullptr);
    QSize minimumSizeHint() const override { return {40, sizeHint().height()}; } // one tab takes no more than it needs

signals:
    void arrastrada(int desde, int hasta);

protected:
    void mousePressEvent(QMouseEvent *evento) override;
    void mouseMoveEvent(QMouseEvent *evento) override;
    void mouseReleaseEvent(QMouseEvent *evento) override;
    void paintEvent(QPaintEvent *evento) override;

private:
    void pintaRaya(int pestana);
    QPoint pulsada;
    int movida = 0, marcada = 0; // 0: none
};
