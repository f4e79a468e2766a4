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

// A kind of file. It gets the objects of one part in order, the parts in any; but what a block, the model or a paper
// holds comes between its BLOCK and its ENDBLK. Texts are in code page 1252.
class Output {
public:
    virtual ~Output() = default;
    virtual bool knowsLooks() const { return false; } // exact colours and transparency; else they are extended data
    // Where a file is a row of objects, several threads make the bytes of some each, and add() gets them.
    virtual QByteArray encode(Part, const std::vector<Object> &) const { return {}; }
    virtual void add(Part part, const std::vector<Object> &objects, QByteArray encoded) = 0;
};
// False: stopped. `lost`: what becomes something simpler.
bool writeDrawing(const Document &document, Output &to, const Progress &progress, std::vector<Loaded::Message> *lost);

} // namespace engine::files::dxf
