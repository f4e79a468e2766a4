// Image files, read once and kept in several sizes.
#pragma once

#include <QImage>
#include <QString>
#include <memory>
#include <vector>

namespace engine {

struct PictureFile {
    std::vector<QImage> sizes; // each half as large as the one before
    QSize size() const { return sizes.empty() ? QSize() : sizes[0].size(); }
    const QImage &forScale(double pixelsPerPixel) const; // of the device for one of the file's
};

// The file, looked for in the folder, and then there by its bare name; empty: there is none.
QString findPicture(const QString &path, const QString &folder);
// Null when there is no readable picture.
std::shared_ptr<const PictureFile> picture(const QString &path, const QString &folder);

} // namespace engine
