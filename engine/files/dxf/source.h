// Cuts the bytes of a DXF file, text or binary, into its objects.
#pragma once

#include "files/dxf/object.h"

namespace engine::files::dxf {

class Source {
public:
    explicit Source(QByteArrayView file);
    static bool isDxf(QByteArrayView file); // by its beginning

    // The next object with all its groups; false at the end. Its texts are views of the file's bytes.
    bool next(Object &object);
    // Goes to the section of that name, wherever it is; false, and nothing moves, when there is none.
    bool seekSection(QByteArrayView name);

    std::size_t position() const { return std::size_t((hasAhead ? aheadAt : at) - from); } // of the next object
    void seek(std::size_t position);
    // The first place behind that position where an entity seems to begin; size() when there is none. Vertices and
    // attributes belong to the entity before them.
    std::size_t entityBehind(std::size_t position) const;
    bool entityFollows();                  // else the end of a block or section, or another block
    void continueFrom(const Source &copy); // which has read on
    std::size_t size() const { return std::size_t(end - from); }
    double share() const { return double(at - from) / double(std::max<qsizetype>(1, end - from)); }
    bool damaged() const { return bad; } // a group that can't be read, or an end without "EOF"

private:
    bool textGroup(Group &group);
    bool binaryGroup(Group &group);
    bool group(Group &g) { return binary ? binaryGroup(g) : textGroup(g); }
    QByteArrayView line();
    bool findObject();
    bool readAhead();

    const char *from, *end, *at;
    bool binary = false, shortCodes = false; // codes of one byte, up to R12
    bool bad = false;
    Group ahead{}; // the code 0 that ended the object before
    const char *aheadAt = nullptr;
    bool hasAhead = false;
};

} // namespace engine::files::dxf
