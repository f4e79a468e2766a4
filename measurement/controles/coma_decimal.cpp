#include "coma_decimal.h"

#include <QKeyEvent>
#include <QLineEdit>

ComaDecimal::ComaDecimal(QLineEdit &field) : QObject(&field), campo(field) {
    campo.installEventFilter(this);
}

bool ComaDecimal::eventFilter(QObject *, QEvent *evento) {
    if (evento->type() != QEvent::KeyPress) return false;
    const QString signo = static_cast<QKeyEvent *>(evento)->text();
    if (signo != "." && signo != ",") return false;
    QString resto = campo.text();
    if (campo.hasSelectedText()) resto.remove(campo.selectionStart(), campo.selectedText().size());
    if (!resto.contains(',') || resto.contains('\'')) campo.insert(","); // feet and inches have one each
    return true;
}
