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

struct Order { // of the entities in a block, where it is not that of their handles
    Handle record, dictionary;
    std::vector<Handle> entities;
};

void writeClasses(Writing &writing); // of objects that not every release knows
void writeRecords(Writing &writing, const std::vector<BlockRecord> &blocks, const std::vector<Order> &orders);
void writeObjects(Writing &writing, const std::vector<Sheet> &sheets, const std::vector<Writing::Reactor> &reactors,
                  const std::vector<Order> &orders);
void writeApplications(Writing &writing, const std::map<QByteArray, Handle> &applications); // of all extended data
void writeHeader(Writing &writing, const Box &extents); // the last: it tells which handle is free

} // namespace engine::files::dxf
