#include "copias_seguridad.h"

#include "ajustes.h"
#include "carpetas.h"
#include "files/files.h"
#include "files/whole_file.h"
#include "reloj.h"
#include "textos.h"

#include <QCoreApplication>
#include <QDir>
#include <QRegularExpression>

namespace {

std::unique_ptr<QFile> marca;
SesionRota rota;

} // namespace

bool GuardaCopiaSeguridad(const engine::Document &document, const std::function<void(const QString &)> &AnadeHistorial,
                          const std::function<void(engine::Document &)> &prepara) {
    if (!document.modified()) return true;
    const QString time = Ahora().toString("dd/MM/yyyy HH:mm:ss");
    AnadeHistorial(textos::GrabandoCopiaSeguridad + time);
    const QString name = CarpetaSegFiles() + "BKQ-" + NombreEnCopias(document.fileName()) + ' ' +
                         QString(time).replace(u'/', u'-').replace(u':', u'-');
    QString path = name + ".vdml";
    for (int n = 2; QFileInfo::exists(path); ++n) // drawings of other folders may be called the same
        path = name + QString(" (%1).vdml").arg(n);
    QDir().mkpath(CarpetaSegFiles());
    engine::Document copy(document);
    if (prepara) prepara(copy);
    const engine::files::Saved saved = engine::files::save(copy, path);
    AnadeHistorial(saved ? textos::GrabadaCopiaSeguridad + path
                         : textos::ArchivoNoCopiado + QString(": ") + saved.error);
    return saved.done;
}

QFileInfo UltimaCopiaSeguridad() {
    return QDir(CarpetaSegFiles()).entryInfoList({"BKQ-*"}, QDir::Files, QDir::Time).value(0);
}

bool EsCopiaSeguridad(const QString &path) {
    return MismoFichero(QFileInfo(path).absolutePath(), CarpetaSegFiles());
}

void BorraCopiasAntiguas() {
    const QDate limit = Ahora().date().addDays(-ajustes.DiasBorradoCopiaSeguridad);
    const QFileInfoList copies = QDir(CarpetaSegFiles()).entryInfoList({"*.vdml", "*.vdcl"}, QDir::Files);
    for (const QFileInfo &copy : copies)
        if (copy.fileName().startsWith("BKQ-") && copy.lastModified().date() < limit) QFile::remove(copy.filePath());
}

QString NombreEnCopias(const QString &path) {
    return QFileInfo(path).completeBaseName().left(60);
}

const SesionRota &SesionAnterior() {
    return rota;
}

void EmpiezaSesion() {
    static const QRegularExpression drawing("^BKQ-(.*) [\\d-]{10} [\\d-]{8}( \\(\\d+\\))?$");
    const QDir folder(CarpetaSegFiles());
    for (const QFileInfo &left : folder.entryInfoList({"*.abierto"}, QDir::Files)) {
        const QDateTime since = left.lastModified();
        const QByteArray open = engine::files::readWhole(left.filePath()).bytes;
        if (!engine::files::removeIfLeft(left.filePath())) continue;
        if (!(rota.desde > since)) rota.desde = since, rota.enCurso = QString::fromUtf8(open);
        for (const QFileInfo &copy : folder.entryInfoList({"BKQ-*"}, QDir::Files, QDir::Time))
            if (copy.lastModified() > since)
                rota.copias.emplace(drawing.match(copy.completeBaseName()).captured(1), copy.filePath());
    }
    QDir().mkpath(CarpetaSegFiles());
    marca =
        std::make_unique<QFile>(CarpetaSegFiles() + QString::number(QCoreApplication::applicationPid()) + ".abierto");
    if (marca->open(QFile::WriteOnly)) engine::files::hold(*marca);
}

void AnotaEnCurso(const QString &path) {
    if (!marca || !marca->isOpen()) return;
    const QDateTime since = marca->fileTime(QFileDevice::FileModificationTime); // it says when the program began
    marca->resize(0);
    marca->seek(0);
    marca->write(path.toUtf8());
    marca->flush();
    marca->setFileTime(since, QFileDevice::FileModificationTime);
}

void TerminaSesion() {
    if (marca) marca->remove();
    marca.reset();
}

QString RutaEnCurso() {
    const QFileInfo atEnd(RutaFichero(CarpetaDatos() + fichero::UltimoDibujo)), copy = UltimaCopiaSeguridad();
    const auto later = [&](const QDateTime &time) { return !atEnd.exists() || time > atEnd.lastModified(); };
    if (rota.desde.isValid() && later(rota.desde)) {
        const auto own = rota.copias.find(NombreEnCopias(rota.enCurso));
        if (own != rota.copias.end()) return own->second;
        if (QFileInfo(rota.enCurso).isFile()) return rota.enCurso;
    }
    return copy.isFile() && later(copy.lastModified()) ? copy.filePath() : atEnd.filePath();
}
