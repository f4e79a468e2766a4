// Writes the entities of one block, of a sheet or of the model. Their shapes are written by the functions in writing.h.
#pragma once

#include "files/dxf/writing.h"

namespace engine::files::dxf {

class EntityWriter {
public:
    EntityWriter(Writing &writing, Part into, bool isOnPaper, Handle blockRecord)
        : w(writing), part(into), onPaper(isOnPaper), owner(blockRecord) {}

    void beginBlock(const QByteArray &name, const Block &block, int flags = 0);
    void endBlock();
    // As release 2000 knows it: with further entities that show what only we know of it, or as lines.
    void write(const Entity &entity);
    bool writeAsItIs(const Entity &entity); // false: there is nothing to write of it

private:
    Object frame(const QByteArray &type);
    Object common(const Object &shape, const Entity &entity, Handle handle, Handle ownedBy) const;

    Writing &w;
    Part part;
    bool onPaper;
    Handle owner;
};

} // namespace engine::files::dxf
