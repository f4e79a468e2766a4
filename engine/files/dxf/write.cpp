// Writes DXF text files of release 2000.
#include "files/dxf/drawing_writer.h"

#include <array>
#include <charconv>

namespace engine::files::dxf {
namespace {

class TextFile {
public:
    void add(Part part, const Object &object) {
        Pieces &pieces = parts[std::size_t(part)];
        if (pieces.empty() || pieces.back().size() > 1 << 20) pieces.emplace_back();
        if (part == Part::Header)
            groups(pieces.back(), object.groups);
        else
            encode(pieces.back(), object);
    }
    void add(Part part, QByteArray bytes) { parts[std::size_t(part)].push_back(std::move(bytes)); }

    static void encode(QByteArray &to, const Object &object) {
        group(to, {0, 0, object.type});
        groups(to, object.groups);
        groups(to, object.data);
    }

    bool write(QIODevice &to) {
        const auto begin = [&](Part part, const char *name) {
            Pieces &pieces = parts[std::size_t(part)];
            const char *const before = part == Part::Header ? "" : "  0\r\nENDSEC\r\n";
            pieces.insert(pieces.begin(), QByteArray(before) + "  0\r\nSECTION\r\n  2\r\n" + name + "\r\n");
        };
        begin(Part::Header, "HEADER");
        begin(Part::Classes, "CLASSES");
        for (std::size_t table = std::size_t(Part::Windows); table <= std::size_t(Part::BlockRecords); ++table)
            parts[table].push_back("  0\r\nENDTAB\r\n");
        begin(Part::Windows, "TABLES");
        begin(Part::Blocks, "BLOCKS");
        begin(Part::Entities, "ENTITIES");
        begin(Part::Objects, "OBJECTS");
        parts.back().push_back("  0\r\nENDSEC\r\n  0\r\nEOF\r\n");
        for (Pieces &pieces : parts)
            for (QByteArray &piece : pieces) {
                if (to.write(piece) != piece.size()) return false;
                piece = {};
            }
        return true;
    }

private:
    static void groups(QByteArray &out, const std::vector<Group> &all) {
        for (const Group &g : all)
            group(out, g);
    }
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

    using Pieces = std::vector<QByteArray>; // one after the other
    std::array<Pieces, partCount> parts;
};

} // namespace

bool write(const Document &document, QIODevice &to, const Progress &progress) {
    TextFile file;
    const Encoding encoding{&TextFile::encode, [&](Part part, QByteArray bytes) { file.add(part, std::move(bytes)); }};
    return takeApart(
               document, [&](Part part, const Object &object) { file.add(part, object); }, progress, &encoding) &&
           file.write(to);
}

} // namespace engine::files::dxf
