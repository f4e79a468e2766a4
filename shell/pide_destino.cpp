#include "pide_destino.h"

#include "avisos.h"
#include "carpetas.h"

#include <QFileDialog>

QString PideDestino(QWidget *encima, const QString &titulo, const QString &propuesto, const QString &filtro,
                    const QString &final, bool sustituyeFinal) {
    QString elegida = QFileDialog::getSaveFileName(encima, titulo, propuesto, filtro, nullptr,
                                                   QFileDialog::DontConfirmOverwrite); // of the name as typed
    if (elegida.trimmed().isEmpty()) return {};
    if (!sustituyeFinal && !elegida.endsWith(final, Qt::CaseInsensitive)) elegida += final;
    const QString ruta = ConExtension(elegida, final);
    return ConfirmaSustituir(ruta) ? ruta : QString();
}
