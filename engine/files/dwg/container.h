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

// What is no drawing that can be read.
struct Refusal {
    Loaded::Problem problem;
    QString detail;
};
Container openContainer(QByteArrayView file); // throws Refusal or Damaged

// One for each way of packing.
void openPlain(QByteArrayView file, Container &into); // R14, 2000
void open2004(QByteArrayView file, Container &into);  // 2004, and 2010 on
void open2007(QByteArrayView file, Container &into);

// The part that is kept under this name; null for those that are of no use here.
QByteArray *sectionNamed(Container &container, QStringView name);
QByteArrayView partOf(QByteArrayView file, std::uint64_t from,
                      std::uint64_t size); // throws Damaged when it is not there
// What unpacking may yield at most: more than any drawing, and no memory for a file that lies.
inline qsizetype mostUnpacked(QByteArrayView file) {
    return 0x100000 + 128 * file.size();
}

} // namespace engine::files::dwg
