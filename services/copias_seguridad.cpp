/*
 * Keeps timed copies of changed drawings in one folder, finds the newest and clears out old ones.
 * GuardaCopiaSeguridad first claims a name by making an empty file, then saves a duplicate of the
 * document over it, and removes the file if that fails. The search for the newest therefore has to
 * pass over empty files.
 */
#include "copias_seguridad.h"

#include "ajustes.h"
#include "carpetas.h"
#include "files/files.h"
#include "reloj.h"
#include "textos.h"

#include <QDir>

// Takes the name by making the file: another program, or a drawing of another folder, may want the same one.
static QString newPath(const QString &drawing, QString time) {
    const QString name = CarpetaSegFiles() + "BKQ-" + QFileInfo(drawing).completeBaseName().left(60) + ' ' +
                         time.replace(u'/', u'-').replace(u':', u'-');
    QString path = name + ".vdml";
    // NewOnly refuses a name that exists, so the next number is tried. When opening fails and no
    // such file is there, as in a folder that can't be written, the loop ends as well and the save
    // has to report it.
    for (int n = 2; !QFile(path).open(QIODevice::WriteOnly | QIODevice::NewOnly) && QFileInfo::exists(path); ++n)
        path = name + QString(" (%1).vdml").arg(n);
    return path;
}

bool GuardaCopiaSeguridad(const engine::Document &document, const std::function<void(const QString &)> &AnadeHistorial,
                          const std::function<void(engine::Document &)> &prepara) {
    if (!document.modified()) return true;
    const QString time = Ahora().toString("dd/MM/yyyy HH:mm:ss");
    AnadeHistorial(textos::GrabandoCopiaSeguridad + time);
    QDir().mkdir(CarpetaSegFiles()); // not the folder of all data, which may be away for a moment
    const QString path = newPath(document.fileName(), time);
    engine::Document copy = document.withoutBegunStep();
    if (prepara) prepara(copy);
    const engine::files::Saved saved = engine::files::save(copy, path);
    if (!saved) QFile::remove(path);
    AnadeHistorial(saved ? textos::GrabadaCopiaSeguridad + path
                         : textos::ArchivoNoCopiado + QString(": ") + saved.error);
    return saved.done;
}

QFileInfo UltimaCopiaSeguridad() {
    // QDir::Time puts the latest change first, so the first copy with content is the newest.
    for (const QFileInfo &copy : QDir(CarpetaSegFiles()).entryInfoList({"BKQ-*"}, QDir::Files, QDir::Time))
        if (copy.size() > 0) return copy; // else the program ended before it was written
    return {};
}

bool EsCopiaSeguridad(const QString &path) {
    return MismoFichero(QFileInfo(path).absolutePath(), CarpetaSegFiles());
}

void BorraCopiasAntiguas() {
    // A copy dated on the limit itself stays: with 30 days, on 31 March the limit is 1 March, and
    // only copies from February or before go.
    const QDate limit = Ahora().date().addDays(-ajustes.DiasBorradoCopiaSeguridad);
    const QFileInfoList copies = QDir(CarpetaSegFiles()).entryInfoList({"*.vdml", "*.vdcl"}, QDir::Files);
    for (const QFileInfo &copy : copies)
        if (copy.fileName().startsWith("BKQ-") && copy.lastModified().date() < limit) QFile::remove(copy.filePath());
}
