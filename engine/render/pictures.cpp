/*
 * Finds picture files, decodes them and caches them together with smaller copies. picture() holds
 * one lock throughout, so threads that ask at the same time wait instead of reading a file twice.
 * It goes to the disk when its last look is two seconds old, and decodes again when the file found
 * or its time of writing has changed.
 */
#include "render/pictures.h"
#include "files/files.h"

#include <QCache>
#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QImageReader>
#include <chrono>
#include <mutex>

namespace engine {

// At 0.2 it goes two copies down, over 0.4 to 0.8, so that a copy is shrunk to no less than half
// while there are smaller ones. `sizes` must not be empty.
const QImage &PictureFile::forScale(double pixelsPerPixel) const {
    std::size_t index = 0;
    while (index + 1 < sizes.size() && pixelsPerPixel < 0.5) {
        pixelsPerPixel *= 2;
        ++index;
    }
    return sizes[index];
}

QString findPicture(const QString &path, const QString &folder) {
    const QString name = QString(path).replace(u'\\', u'/');
    for (const QString &candidate : {QDir(folder).filePath(name), QDir(folder).filePath(QFileInfo(name).fileName())})
        if (const QString file = files::findFile(candidate); QFileInfo(file).isFile()) return file; // a pipe would wait
    return {};
}

namespace {

// A scanned sheet of A0 takes 560 MB.
constexpr int mostMB = 2048;

std::shared_ptr<const PictureFile> readPicture(const QString &file) {
    QImageReader::setAllocationLimit(mostMB);
    QImageReader reader(file);
    reader.setAutoTransform(true);
    QImage image = reader.read();
    if (image.isNull()) return {};
    auto made = std::make_shared<PictureFile>();
    while (true) {
        made->sizes.push_back(image.convertToFormat(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied
                                                                            : QImage::Format_RGB32));
        // Tested after storing, so even a tiny picture has one size. 300 x 200 gives 150 x 100 and
        // 75 x 50 as well.
        if (std::min(image.width(), image.height()) < 64) return made;
        image = image.scaled(image.size() / 2, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    }
}

struct Known {
    QString file;
    QDateTime written;
    std::chrono::steady_clock::time_point looked; // the file may change under us
    std::shared_ptr<const PictureFile> picture;
};

} // namespace

std::shared_ptr<const PictureFile> picture(const QString &path, const QString &folder) {
    static std::mutex access;
    static QCache<QString, Known> cache(mostMB * 1024); // kB
    const auto now = std::chrono::steady_clock::now();
    const QString key = folder + u'\n' + path;
    const std::lock_guard lock(access);
    Known *known = cache.object(key);
    // Holds for null too: a missing picture is not searched for at each call.
    if (known && now - known->looked < std::chrono::seconds(2)) return known->picture;
    const QString file = findPicture(path, folder);
    const QDateTime written = QFileInfo(file).lastModified();
    if (known && known->file == file && known->written == written) {
        known->looked = now;
        return known->picture;
    }
    std::shared_ptr<const PictureFile> made = file.isEmpty() ? nullptr : readPicture(file);
    // The halved copies add about a third, and bytes / 1024 * 4 / 3 is bytes / 768. A picture of
    // 3,072,000 bytes costs 4001.
    const qsizetype cost = made ? 1 + made->sizes[0].sizeInBytes() / 768 : 1;
    // The cache deletes what exceeds its limit, perhaps this entry at once, so `made` is returned
    // and not read back from it.
    cache.insert(key, new Known{file, written, now, made}, cost);
    return made;
}

} // namespace engine
