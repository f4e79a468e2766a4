// The outer form of a DWG file: where its parts lie, and how they are packed in each version.
#pragma once

#include "files/dwg/bits.h"
#include "files/files.h"

namespace engine::files::dwg {

struct Container {
    Version version = Version::R2000;
    int maintenance = 0;
    int codePage = 1252; // Windows number
    // Unpacked, or a view of the file's bytes: it must stay as long as this does.
    QByteArray header, classes, map, objects;
    int damages = 0; // wrong check sums, pages that are missing
};

// Thrown for a file that is no drawing, or none that can be read.
struct Refusal {
    Loaded::Problem problem;
    QString detail;
};
Container openContainer(QByteArrayView file); // throws Refusal or Damaged

// Releases pack their files in three ways.
void openPlain(QByteArrayView file, Container &into); // R14, 2000
void open2004(QByteArrayView file, Container &into);  // 2004, and 2010 on
void open2007(QByteArrayView file, Container &into);

// Room for the file's section of that name; null for sections that are of no use here.
QByteArray *newSection(Container &container, QStringView name, std::uint64_t size, QByteArrayView file);
QByteArrayView partOf(QByteArrayView file, std::uint64_t from,
                      std::uint64_t size); // throws Damaged when it is not there
// Unpacking stops there: no drawing holds more, and a damaged file must not fill the memory.
inline qsizetype mostUnpacked(QByteArrayView file) {
    return 0x100000 + 128 * file.size();
}

} // namespace engine::files::dwg
