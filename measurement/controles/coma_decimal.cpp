#include "coma_decimal.h"

#include "ajustes.h"

#include <QKeyEvent>
#include <QLineEdit>

ComaDecimal::ComaDecimal(QLineEdit &field) : QObject(&field), campo(field) {
    campo.installEventFilter(this);
}

bool ComaDecimal::eventFilter(QObject *, QEvent *evento) {
    if (evento->type() != QEvent::KeyPress || ajustes.UnidadMostrada() == PiesYPulgadas) return false;
    const QString signo = static_cast<QKeyEvent *>(evento)->text();
    if (signo.isEmpty() || !signo[0].isPrint() || signo[0].isDigit()) return false;
    QString resto = campo.text();
    if (campo.hasSelectedText()) resto.remove(campo.selectionStart(), campo.selectedText().size());
    if ((signo == "." || signo == ",") && !resto.contains(',') && !resto.contains('.')) campo.insert(",");
    return true;
}
