// Fields for lengths, and their errors.
#include "campos.h"

#include "ajustes.h"
#include "unidades.h"

#include <QComboBox>
#include <QDialog>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QToolTip>

namespace {

// A length, or a number with a unit of its own.
bool conUnidad(const QLineEdit *campo) {
    return campo->property("longitud").toBool() || campo->property("unidad").isValid();
}

// What a combo says of its numbers holds for the edit in it.
void preparaCombos(const QDialog &dialogo) {
    for (const auto *combo : dialogo.findChildren<QComboBox *>()) {
        QLineEdit *campo = combo->lineEdit();
        if (!campo) continue;
        for (const char *propiedad : {"longitud", "unidad", "decimales"})
            if (const QVariant valor = combo->property(propiedad); valor.isValid())
                campo->setProperty(propiedad, valor), campo->setAlignment(Qt::AlignRight);
    }
}

} // namespace

void PreparaLongitudes(QDialog &dialogo, bool conSigno) {
    preparaCombos(dialogo);
    for (auto *campo : dialogo.findChildren<QLineEdit *>()) {
        if (!conUnidad(campo)) continue;
        auto *unidad = new QLabel;
        unidad->setObjectName("unidad");
        unidad->setEnabled(false);
        unidad->setAttribute(Qt::WA_TransparentForMouseEvents);
        auto *fila = new QHBoxLayout(campo);
        fila->setContentsMargins(0, 0, 6, 0);
        fila->addWidget(unidad, 0, Qt::AlignRight);
        QObject::connect(campo, &QLineEdit::editingFinished, campo, [campo, conSigno] {
            if (campo->isModified() && !campo->text().trimmed().isEmpty()) ReformateaNumero(campo, !conSigno);
        });
    }
    MuestraUnidades(dialogo);
}

void MuestraUnidades(QDialog &dialogo) {
    constexpr const char *unidades[] = {"m", "cm", "mm", "ft", "in", ""};
    for (auto *campo : dialogo.findChildren<QLineEdit *>()) {
        if (!conUnidad(campo)) continue;
        auto *unidad = campo->findChild<QLabel *>("unidad");
        const QVariant propia = campo->property("unidad");
        unidad->setText(propia.isValid() ? propia.toString() : QString(unidades[ajustes.UnidadesDibujo]));
        campo->setTextMargins(0, 0, unidad->sizeHint().width() + 4, 0);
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
