// Fields for lengths, and their errors.
#include "campos.h"

#include "ajustes.h"
#include "unidades.h"

#include <QDialog>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QToolTip>

void preparaLongitudes(QDialog &dialogo, bool conSigno) {
    constexpr const char *unidades[] = {"m", "cm", "mm", "ft", "in", ""};
    for (auto *campo : dialogo.findChildren<QLineEdit *>()) {
        if (!campo->property("longitud").toBool()) continue;
        auto *unidad = new QLabel(unidades[ajustes.UnidadesDibujo]);
        unidad->setEnabled(false);
        unidad->setAttribute(Qt::WA_TransparentForMouseEvents);
        auto *fila = new QHBoxLayout(campo);
        fila->setContentsMargins(0, 0, 6, 0);
        fila->addWidget(unidad, 0, Qt::AlignRight);
        campo->setTextMargins(0, 0, unidad->sizeHint().width() + 4, 0);
        campo->setMinimumWidth(campo->fontMetrics().horizontalAdvance("-00000.000 mm") + 20);
        QObject::connect(campo, &QLineEdit::editingFinished, campo, [campo, conSigno] {
            if (campo->isModified() && !campo->text().trimmed().isEmpty()) ReformateaNumero(campo, !conSigno);
        });
    }
}

bool Acepta(QWidget &campo, bool valido, const QString &aceptado) {
    QPalette paleta;
    if (!valido) {
        paleta.setColor(QPalette::Base, QColor(0xFF, 0xE3, 0xE3));
        paleta.setColor(QPalette::Text, QColor(0xC9, 0x2A, 0x2A));
        campo.setFocus();
        QToolTip::showText(campo.mapToGlobal(QPoint(0, campo.height())), aceptado, &campo);
    }
    campo.setPalette(paleta);
    campo.setToolTip(valido ? QString() : aceptado);
    return valido;
}
