#include "copias_seguridad.h"

#include "ajustes.h"
#include "carpetas.h"
#include "files/files.h"
#include "reloj.h"
#include "textos.h"

#include <QDir>

void GuardaCopiaSeguridad(const engine::Document &document,
                          const std::function<void(const QString &)> &AnadeHistorial) {
    if (!document.modified()) return;
    const QString time = Ahora().toString("dd/MM/yyyy HH:mm:ss");
    AnadeHistorial(textos::GrabandoCopiaSeguridad + time);
    const QString path = CarpetaSegFiles() + "BKQ-" + QString(time).replace(u'/', u'-').replace(u':', u'-') + ".vdml";
    QDir().mkpath(CarpetaSegFiles());
    const engine::files::Saved saved = engine::files::save(document, path);
    AnadeHistorial(saved ? textos::GrabadaCopiaSeguridad + path
                         : textos::ArchivoNoCopiado + QString(": ") + saved.error);
}

QFileInfo UltimaCopiaSeguridad() {
    return QDir(CarpetaSegFiles()).entryInfoList({"BKQ-*"}, QDir::Files, QDir::Time).value(0);
}

void BorraCopiasAntiguas() {
    const QDate limit = Ahora().date().addDays(-ajustes.DiasBorradoCopiaSeguridad);
    const QFileInfoList copies = QDir(CarpetaSegFiles()).entryInfoList({"*.vdml", "*.vdcl"}, QDir::Files);
    for (const QFileInfo &copy : copies)
        if (copy.fileName().startsWith("BKQ-") && copy.lastModified().date() < limit) QFile::remove(copy.filePath());
}
