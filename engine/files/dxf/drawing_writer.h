// Takes a document apart into the objects of a drawing of release 2000, for whatever kind of file holds them.
#pragma once

#include "files/dxf/object.h"
#include "files/files.h"

namespace engine::files::dxf {

// Where an object belongs, in the order of a DXF file.
enum class Part {
    Header, // one object: names with code 9 and their values
    Classes,
    Windows, // VPORT; from here on tables, each begins with an object TABLE
    Linetypes,
    Layers,
    TextStyles,
    Views,
    Axes, // UCS
    Applications,
    DimensionStyles,
    BlockRecords,
    Blocks,   // from BLOCK to ENDBLK, one after the other
    Entities, // of the model and the paper that was seen last
    Objects
};
inline constexpr int partCount = int(Part::Objects) + 1;

// Objects of one part come in order, the parts in any; but what a block, the model or a paper holds comes between its
// BLOCK and its ENDBLK. Texts are in code page 1252.
using Output = std::function<void(Part, const Object &)>;
// A file that is one object after the other takes most entities as their bytes, which threads make side by side.
struct Encoding {
    std::function<void(QByteArray &to, const Object &)> encode;
    std::function<void(Part, QByteArray)> put;
};
bool takeApart(const Document &document, const Output &put, const Progress &progress,
               const Encoding *encoding = nullptr); // false: stopped

} // namespace engine::files::dxf
