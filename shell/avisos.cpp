// Message boxes.
#include "avisos.h"

#include "traduccion.h"
#include "ventana_principal.h"

#include <QDir>

namespace {

QMessageBox::StandardButton muestra(QMessageBox::Icon signo, const QString &texto, QMessageBox::StandardButtons botones,
                                    QMessageBox::StandardButton conEnter = QMessageBox::NoButton) {
    QMessageBox caja(signo, "Varko", texto, botones, FIni && FIni->isVisible() ? FIni : nullptr);
    caja.setDefaultButton(conEnter);
    caja.setTextFormat(Qt::PlainText); // names may look like markup
    return static_cast<QMessageBox::StandardButton>(caja.exec());
}

} // namespace

void Avisa(const QString &texto) {
    muestra(QMessageBox::Warning, texto, QMessageBox::Ok);
}

bool Pregunta(const QString &texto) {
    return muestra(QMessageBox::Question, texto, QMessageBox::Yes | QMessageBox::No) == QMessageBox::Yes;
}

bool PreguntaSustituir(const QString &texto) {
    return muestra(QMessageBox::Question, texto, QMessageBox::Yes | QMessageBox::No, QMessageBox::No) ==
           QMessageBox::Yes;
}

bool PreguntaSeguir(const QString &texto) {
    return muestra(QMessageBox::Warning, texto, QMessageBox::Ok | QMessageBox::Cancel) == QMessageBox::Ok;
}

bool ConfirmaSustituir(const QString &ruta) {
    return !QFileInfo::exists(ruta) ||
           PreguntaSustituir(Traduce("El archivo ya existe. ¿Reemplazarlo?") + "\n\n" + QDir::toNativeSeparators(ruta));
}

QMessageBox::StandardButton Pregunta(const QString &texto, QMessageBox::StandardButtons botones) {
    return muestra(QMessageBox::Warning, texto, botones);
}

QMessageBox::StandardButton PreguntaGuardar(const QString &texto) {
    return Pregunta(texto, QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel);
}
