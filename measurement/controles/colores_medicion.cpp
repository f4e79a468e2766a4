#include "colores_medicion.h"

#include <QGuiApplication>
#include <QPalette>
#include <QWidget>

namespace medicion {

bool Oscuro() {
    return QGuiApplication::palette().color(QPalette::Window).lightness() < 128;
}

QColor FondoFijo() {
    return Oscuro() ? QColor(0x4A, 0x38, 0x38) : QColor(255, 224, 224);
}

QColor FondoHueco() {
    return Oscuro() ? QColor(0x2B, 0x48, 0x48) : QColor(225, 240, 240);
}

bool DeGeneral(const QWidget *control) {
    while (control && !control->property("general").toBool())
        control = control->parentWidget();
    return control;
}

QColor ColorDeLado(bool general) {
    if (Oscuro()) return general ? QColor(0x8F, 0x48, 0x24) : QColor(0x35, 0x55, 0x74);
    return general ? QColor(255, 128, 64) : QColor(166, 202, 240);
}

QColor TintaDeLado() {
    return Oscuro() ? QColor(0xF0, 0xF0, 0xF0) : QColor(Qt::black);
}

} // namespace medicion
