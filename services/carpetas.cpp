#include "carpetas.h"

#include "ajustes.h"
#include "files/files.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>
#include <algorithm>
#include <optional>

namespace {

std::optional<Carpetas> fijas;

Carpetas delSistema() {
    const QString program = QCoreApplication::applicationDirPath() + u'/';
    const QString user = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/Varko6/";
    // Beside the program: from the build folder, or under one prefix as /usr/bin and /usr/share.
    for (const QString &beside : {program + "Varko6/", QDir::cleanPath(program + "../share/Varko6") + u'/'})
        if (QFileInfo(beside).isDir()) return {program, user, beside};
    for (const QString &place : QStandardPaths::standardLocations(QStandardPaths::GenericDataLocation).mid(1))
        if (QFileInfo(place + "/Varko6").isDir()) return {program, user, place + "/Varko6/"};
    return {program, user, program + "Varko6/"};
}

// Writable, whatever the shipped file allows. Two programs may start for the first time together.
bool copia(const QString &name) {
    const QString from = RutaFichero(CarpetaDatosComun() + name), to = CarpetaDatos() + name;
    if (!QFile::copy(from, to) && !QFileInfo::exists(to)) return false;
    return QFile::setPermissions(to, QFile::permissions(to) | QFile::WriteOwner | QFile::ReadOwner);
}

QString fallo(const QString &error, const QString &path) {
    return error + "\n\n" + QDir::toNativeSeparators(path);
}
// The file that is not there to be copied, or else the one that can't be written.
QString falloAlCopiar(const QString &error, const QString &name) {
    const QString from = CarpetaDatosComun() + name;
    return fallo(error, QFileInfo::exists(RutaFichero(from)) ? CarpetaDatos() + name : from);
}

} // namespace

const Carpetas &CarpetasEnUso() {
    if (!fijas) fijas = delSistema();
    return *fijas;
}

void FijaCarpetas(const Carpetas &folders) {
    fijas = folders;
}

QString CarpetaSegFiles() {
    return CarpetaDatos() + "SegFiles/";
}

QString RutaFichero(const QString &path) {
    const QString found = engine::files::findFile(path);
    return found.isEmpty() ? path : found;
}

bool MismoFichero(const QString &one, const QString &other) {
    const QFileInfo a(one), b(other);
    return (a.exists() && a == b) || // links too; all that are not there are one to Qt
           QDir::cleanPath(a.absoluteFilePath()) == QDir::cleanPath(b.absoluteFilePath());
}

QString ConExtension(const QString &path, const QString &ending) {
    const QFileInfo file(path);
    const QString name = file.completeBaseName();
    return RutaFichero(name.isEmpty() ? path + ending : path.chopped(file.fileName().size()) + name + ending);
}

QString BuscaPlantilla(const QString &name) {
    for (const QString &path : {QFileInfo(name).isAbsolute() ? name : CarpetaDatos() + name,
                                QFileInfo(name).absoluteFilePath(), CarpetaDatosComun() + QFileInfo(name).fileName()})
        if (const QString found = RutaFichero(path); QFileInfo(found).isFile()) return found;
    return {};
}

QString RutaPlantilla() {
    const QString own = BuscaPlantilla(ajustes.PlantillaDibujo);
    return !own.isEmpty() ? own : RutaFichero(CarpetaDatosComun() + fichero::Plantilla);
}

QStringList Creadatosiniciales() {
    if (QFileInfo::exists(RutaFichero(CarpetaDatos() + fichero::Ajustes))) return {};
    const QString folders[] = {CarpetaDatos(), CarpetaSegFiles(), CarpetaDatos() + "Memoria_carpinteria"};
    for (int i = 0; i < 3; ++i)
        if (!QDir().mkpath(folders[i])) return {fallo(QString("Data Error 0%1").arg(i + 1), folders[i])};
    struct Defecto {
        QStringView nombre, error;
        bool opcional = false; // may be missing, and a failure does not end the copying
    };
    static constexpr Defecto files[] = {
        {u"VARKO.IND", u"Data Error 04B"},       {u"varko.pgp", u"Data Error 05"},
        {u"varko.pgl", u"Data Error 05A", true}, {u"Formularios.txt", u"Data Error 05B", true},
        {u"Varko.pat", u"Data Error 06"},        {u"Varko.pim", u"Data Error 07"},
        {u"valcarpin.dat", u"Data Error 08"},    {u"IMPRESION.DAT", u"Data Error 09"},
        {u"Varko.Pal", u"Data Error 14", true}};
    QStringList messages;
    for (const Defecto &file : files) {
        const QString name = file.nombre.toString(), from = CarpetaDatosComun() + name;
        if (QFileInfo::exists(RutaFichero(CarpetaDatos() + name))) continue; // the user's own stay
        const bool missing = !QFileInfo::exists(RutaFichero(from));
        if (missing && &file == files) return {fallo("Data Error 04A", from)};
        if (missing && file.opcional) continue;
        if (copia(name)) continue;
        messages += falloAlCopiar(file.error.toString(), name);
        if (!file.opcional) break;
    }
    return messages;
}

QStringList Creadatosmediciones() {
    static constexpr std::pair<const char *, const char *> files[] = {
        {"GNueva.mdb", "Data Error 11"}, {"_Varko.mdb", "Data Error 12"}, {"Proyecto.mdb", "Data Error 13"}};
    const auto there = [](const QString &path) { return QFileInfo::exists(RutaFichero(path)); };
    const bool shipped =
        std::ranges::any_of(files, [&](auto &file) { return there(CarpetaDatosComun() + file.first); });
    if (!shipped || !there(CarpetaDatos()) || there(CarpetaDatos() + "Proyecto.mdb")) return {};
    for (const auto &[name, error] : files)
        if (!there(CarpetaDatos() + name) && !copia(name)) return {falloAlCopiar(error, name)};
    return {};
}
