#include "copias_seguridad.h"

#include "ajustes.h"
#include "carpetas.h"
#include "files/files.h"
#include "files/whole_file.h"
#include "reloj.h"
#include "textos.h"

#include <QCoreApplication>
#include <QDir>

namespace {

std::unique_ptr<QFile> marca; // names the drawing in front, then each that has a copy, and that copy; a line for each
SesionRota rota, esta;

void escribeMarca() {
    if (!marca || !marca->isOpen()) return;
    QStringList lineas{esta.enCurso};
    for (const auto &[dibujo, copia] : esta.copias)
        lineas << dibujo << copia;
    const QDateTime since = marca->fileTime(QFileDevice::FileModificationTime); // it says when the program began
    marca->seek(0);
    marca->write(lineas.join('\n').toUtf8());
    marca->flush();
    marca->resize(marca->pos());
    marca->setFileTime(since, QFileDevice::FileModificationTime);
}

QString rutaNueva(const QString &dibujo, QString hora) {
    const QString name =
        CarpetaSegFiles() + "BKQ-" + NombreEnCopias(dibujo) + ' ' + hora.replace(u'/', u'-').replace(u':', u'-');
    QString path = name + ".vdml";
    for (int n = 2; QFileInfo::exists(path); ++n) // drawings of other folders may be called the same
        path = name + QString(" (%1).vdml").arg(n);
    return path;
}

} // namespace

bool GuardaCopiaSeguridad(const engine::Document &document, const std::function<void(const QString &)> &AnadeHistorial,
                          const std::function<void(engine::Document &)> &prepara) {
    if (!document.modified()) return true;
    const QString time = Ahora().toString("dd/MM/yyyy HH:mm:ss");
    const auto tell = [&](const QString &line) {
        if (AnadeHistorial) AnadeHistorial(line);
    };
    tell(textos::GrabandoCopiaSeguridad + time);
    const auto last = esta.copias.find(document.fileName());
    const QString path =
        AnadeHistorial || last == esta.copias.end() ? rutaNueva(document.fileName(), time) : last->second;
    QDir().mkpath(CarpetaSegFiles());
    engine::Document copy(document);
    if (prepara) prepara(copy);
    const engine::files::Saved saved = engine::files::save(copy, path);
    tell(saved ? textos::GrabadaCopiaSeguridad + path : textos::ArchivoNoCopiado + QString(": ") + saved.error);
    if (saved.done) {
        esta.copias[document.fileName()] = path;
        escribeMarca();
    }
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
    const QDir folder(CarpetaSegFiles());
    for (const QFileInfo &left : folder.entryInfoList({"*.abierto"}, QDir::Files)) {
        const QDateTime since = left.lastModified();
        const QStringList lines = QString::fromUtf8(engine::files::readWhole(left.filePath()).bytes).split('\n');
        if (!engine::files::removeIfLeft(left.filePath())) continue;
        if (!(rota.desde > since)) rota.desde = since, rota.enCurso = lines.front();
        for (int i = 1; i + 1 < lines.size(); i += 2) {
            const QFileInfo copy(lines[i + 1]);
            if (!copy.isFile()) continue;
            if (QString &last = rota.copias[lines[i]];
                last.isEmpty() || copy.lastModified() > QFileInfo(last).lastModified())
                last = copy.filePath();
        }
    }
    QDir().mkpath(CarpetaSegFiles());
    marca =
        std::make_unique<QFile>(CarpetaSegFiles() + QString::number(QCoreApplication::applicationPid()) + ".abierto");
    if (marca->open(QFile::WriteOnly)) engine::files::hold(*marca);
}

void AnotaEnCurso(const QString &path) {
    esta.enCurso = path;
    escribeMarca();
}

void OlvidaCopia(const QString &path) {
    if (esta.copias.erase(path)) escribeMarca();
}

void TerminaSesion() {
    if (marca) marca->remove();
    marca.reset();
}

QString RutaEnCurso() {
    const QFileInfo atEnd(RutaFichero(CarpetaDatos() + fichero::UltimoDibujo)), copy = UltimaCopiaSeguridad();
    const auto later = [&](const QDateTime &time) { return !atEnd.exists() || time > atEnd.lastModified(); };
    if (rota.desde.isValid() && later(rota.desde)) {
        const auto own = rota.copias.find(rota.enCurso);
        if (own != rota.copias.end()) return own->second;
        if (QFileInfo(rota.enCurso).isFile()) return rota.enCurso;
    }
    return copy.isFile() && later(copy.lastModified()) ? copy.filePath() : atEnd.filePath();
}
