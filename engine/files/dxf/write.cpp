// Writes DXF text files of release 2000.
#include "files/dxf/drawing_writer.h"

#include <array>
#include <charconv>

namespace engine::files::dxf {
namespace {

class TextFile {
public:
    void add(Part part, const Object &object) {
        QByteArray &out = parts[std::size_t(part)];
        if (part != Part::Header) group(out, {0, 0, object.type});
        for (const Group &g : object.groups)
            group(out, g);
        for (const Group &g : object.data)
            group(out, g);
    }

    bool write(QIODevice &to) {
        QByteArray &first = parts[0];
        first.prepend("  0\r\nSECTION\r\n  2\r\nHEADER\r\n");
        const auto begin = [&](Part part, const char *name) {
            parts[std::size_t(part)].prepend(QByteArray("  0\r\nENDSEC\r\n  0\r\nSECTION\r\n  2\r\n") + name + "\r\n");
        };
        begin(Part::Classes, "CLASSES");
        for (std::size_t table = std::size_t(Part::Windows); table <= std::size_t(Part::BlockRecords); ++table)
            parts[table].append("  0\r\nENDTAB\r\n");
        begin(Part::Windows, "TABLES");
        begin(Part::Blocks, "BLOCKS");
        begin(Part::Entities, "ENTITIES");
        begin(Part::Objects, "OBJECTS");
        parts.back().append("  0\r\nENDSEC\r\n  0\r\nEOF\r\n");
        for (QByteArray &part : parts) {
            if (to.write(part) != part.size()) return false;
            part = {};
        }
        return true;
    }

private:
    static void group(QByteArray &out, const Group &g) {
        char line[64];
        char *end = line;
        if (g.code < 100) *end++ = ' ';
        if (g.code < 10) *end++ = ' ';
        end = std::to_chars(end, line + 32, g.code).ptr;
        *end++ = '\r';
        *end++ = '\n';
        switch (valueOf(g.code)) {
        case Value::Text:
        case Value::Handle:
        case Value::Chunk:
            out.append(line, end - line);
            out.append(g.text);
            out.append("\r\n", 2);
            return;
        case Value::Real: {
            char *const from = end;
            end = std::to_chars(end, line + sizeof line - 4, g.number).ptr;
            if (std::none_of(from, end, [](char c) { return c == '.' || c == 'e'; })) { // to be seen as a real
                *end++ = '.';
                *end++ = '0';
            }
            break;
        }
        default:
            end = std::to_chars(end, line + sizeof line - 2, std::int64_t(g.number)).ptr;
        }
        *end++ = '\r';
        *end++ = '\n';
        out.append(line, end - line);
    }

    std::array<QByteArray, partCount> parts;
};

} // namespace

bool write(const Document &document, QIODevice &to, const Progress &progress) {
    TextFile file;
    return takeApart(
               document, [&](Part part, const Object &object) { file.add(part, object); }, progress) &&
           file.write(to);
}

} // namespace engine::files::dxf
