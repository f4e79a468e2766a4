#include "coma_decimal.h"

#include "tecleado.h"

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
    const int sitio = campo.hasSelectedText() ? campo.selectionStart() : campo.cursorPosition();
    resto.remove(sitio, campo.selectedText().size());
    if (!resto.contains(',') || resto.contains('\'')) { // feet and inches have one each
        campo.insert(",");
    } else if (const QString miles = resto.replace(',', '.').insert(sitio, ','); LeeNumeroDecimal(miles)) {
        campo.selectAll();
        campo.insert(miles);
        campo.setCursorPosition(sitio + 1);
    }
    return true;
}
