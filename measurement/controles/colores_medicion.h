// The colours of the measurement's lists, for light and dark themes: blue on the project's side, orange on that of the
// price base.
#pragma once

#include <QColor>

class QWidget;

namespace medicion {

inline constexpr QColor Rojo(0xE0, 0x31, 0x31);

bool Oscuro();
QColor FondoFijo();  // of what can't be changed among what can be
QColor FondoHueco(); // of references that are openings

bool DeGeneral(const QWidget *control); // it or what it lies in has the property "general"
QColor ColorDeLado(bool general);
QColor TintaDeLado();

} // namespace medicion
