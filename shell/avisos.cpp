// Message boxes.
#include "avisos.h"

#include "ventana_principal.h"

namespace {

QMessageBox::StandardButton muestra(QMessageBox::Icon signo, const QString &texto,
                                    QMessageBox::StandardButtons botones) {
    QMessageBox caja(signo, "Varko", texto, botones, FIni && FIni->isVisible() ? FIni : nullptr);
    return static_cast<QMessageBox::StandardButton>(caja.exec());
}

} // namespace

void Avisa(const QString &texto) {
    muestra(QMessageBox::Warning, texto, QMessageBox::Ok);
}

bool Pregunta(const QString &texto) {
    return muestra(QMessageBox::Question, texto, QMessageBox::Yes | QMessageBox::No) == QMessageBox::Yes;
}

bool PreguntaSeguir(const QString &texto) {
    return muestra(QMessageBox::Warning, texto, QMessageBox::Ok | QMessageBox::Cancel) == QMessageBox::Ok;
}

QMessageBox::StandardButton PreguntaGuardar(const QString &texto) {
    return muestra(QMessageBox::Warning, texto, QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel);
}
