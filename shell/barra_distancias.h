// The bar with two numbers of the running command. The user may change them there at any time.
#pragma once

#include "longitud.h"
#include "view/drawing_view.h"

#include <QLineEdit>
#include <QToolBar>

class BarraDistancias : public QToolBar {
public:
    struct Valor {
        QString etiqueta;
        std::function<void(QLineEdit &)> muestra, lee; // without `lee` it can't be changed
    };
    BarraDistancias(const QString &titulo, engine::DrawingView &vista, std::array<Valor, 2> valores);
    void muestra(); // what holds now

private:
    std::array<Valor, 2> valores;
    std::array<QLineEdit *, 2> campos;
};

BarraDistancias::Valor ValorLargo(const QString &etiqueta, Longitud &largo);
