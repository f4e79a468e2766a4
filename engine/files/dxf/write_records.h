// All that a drawing has beside its entities.
#pragma once

#include "files/dxf/writing.h"

namespace engine::files::dxf {

struct Sheet {            // the model is the first one
    const Layout *layout; // none: others want a paper, though the drawing has none
    QByteArray name;      // of its block record
    Handle record, object;
};
struct BlockRecord {
    QByteArray name;
    Handle handle, layout;
    Properties ofOthers{};
};

// An object with its handle, its owner, and the first of its class names.
Object framed(const QByteArray &type, Handle handle, Handle owner, const char *subclass);

Object layoutObject(const Sheet &sheet, int tab, Handle owner, Writing &writing);
void writeRecords(Writing &writing, const std::vector<BlockRecord> &blocks, const Output &put);
void writeObjects(Writing &writing, const std::vector<Sheet> &sheets, const Output &put);
void writeApplications(Writing &writing, const Output &put);               // after all that has extended data
void writeHeader(Writing &writing, const Box &extents, const Output &put); // the last: it tells which handle is free

} // namespace engine::files::dxf
