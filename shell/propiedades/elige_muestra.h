// The dialog for things that are chosen by their look: line types and line weights.
#pragma once

#include <QPixmap>
#include <optional>
#include <vector>

class QWidget;

inline constexpr QSize tallaMuestra(170, 18); // of the pictures, before the screen's scale factor

struct Muestra {
    QPixmap imagen;
    QString nombre;
};
// The place of what was chosen; nothing when the user cancels.
std::optional<int> EligeMuestra(QWidget *encima, const QString &titulo, const std::vector<Muestra> &muestras,
                                int inicial);
