/*
 * Loads and saves drawings in the format that the ending of the path tells. load() finds the file
 * on disk, reads it whole and hands the bytes to the reader of its format; save() lets the writer
 * of the format fill what writeWhole() gives it. Failures come back as a Loaded without a document
 * or a Saved that is not done.
 */
#include "files/files.h"
#include "files/whole_file.h"

#include <QDir>
#include <QFileInfo>

namespace engine::files {
namespace {

enum class Format { None, Native, Compressed, Dxf, Dwg };

// Only what follows the last dot counts, in capitals or not: "plan.v2.DXF" is Dxf.
Format formatOf(const QString &path) {
    const QString ending = QFileInfo(path).suffix().toLower();
    if (ending == u"vdml" || ending == u"vdf" || ending == u"vdi") return Format::Native;
    if (ending == u"vdcl") return Format::Compressed;
    if (ending == u"dxf") return Format::Dxf;
    if (ending == u"dwg") return Format::Dwg;
    return Format::None;
}

Loaded read(Format format, QByteArrayView data, const Progress &progress) {
    if (format == Format::Dxf) return dxf::read(data, progress);
    if (format == Format::Dwg) return dwg::read(data, progress);
    return native::read(data, progress);
}

Loaded failed(Loaded::Problem problem, const QString &detail) {
    return {nullptr, {{problem, detail}}};
}

} // namespace

// Goes up to the nearest folder that exists, then down name by name: for /data/Plans/a.dxf with
// /data/plans/A.dxf on disk, /data is taken as it is, then plans and A.dxf are found in their
// folders. A folder that cannot be found ends it with an empty path.
QString findFile(const QString &path) {
    if (path.isEmpty() || QFileInfo::exists(path)) return path;
    const QFileInfo info(QString(path).replace(u'\\', u'/')); // names come from Windows too
    const QString folder = info.path() == info.filePath() ? QString() : findFile(info.path());
    if (folder.isEmpty()) return {};
    const QStringList names = QDir(folder).entryList(QDir::AllEntries | QDir::Hidden | QDir::System, QDir::Name);
    // Of names that differ only in case, the first in the sorted list wins.
    for (const QString &name : names) {
        if (name.compare(info.fileName(), Qt::CaseInsensitive) == 0)
            return QDir::cleanPath(QDir(folder).filePath(name));
    }
    return {};
}

Loaded load(const QString &path, const Progress &progress) {
    const QString found = findFile(path);
    if (found.isEmpty() || !QFileInfo(found).isFile()) return failed(Loaded::Problem::NotFound, path);
    const Format format = formatOf(found);
    if (format == Format::None) return failed(Loaded::Problem::UnknownFormat, path);
    const auto [done, data, error] = readWhole(found);
    if (!done) return failed(Loaded::Problem::Unreadable, error);

    Loaded loaded = read(format, data, progress);
    if (loaded) loaded.document->setFileName(found);
    return loaded;
}

Saved save(const Document &document, const QString &path, const Progress &progress) {
    const Format format = formatOf(path);
    if (format == Format::None) return {false, QFileInfo(path).suffix(), {}};
    const QFileInfo info(path);
    // Only the folder is looked up; the file keeps the spelling that was asked for, as it may not
    // exist yet.
    const QString folder = findFile(info.path());
    std::vector<Loaded::Message> lost;
    const Written written =
        writeWhole(folder.isEmpty() ? path : QDir(folder).filePath(info.fileName()), [&](QIODevice &to) {
            if (format == Format::Dxf) return dxf::write(document, to, progress, &lost);
            if (format == Format::Dwg) return dwg::write(document, to, progress, &lost);
            if (format == Format::Native) return native::write(document, to, progress);
            const QByteArray bytes = native::writeCompressed(document, progress);
            // No bytes mean that it was stopped; a partial write counts as failed too.
            return !bytes.isEmpty() && to.write(bytes) == bytes.size();
        });
    return {written.done, written.error, std::move(lost)};
}

} // namespace engine::files
