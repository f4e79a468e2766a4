// Writes DXF text files of release 2000.
#include "files/dxf/drawing_writer.h"

#include <array>
#include <charconv>

namespace engine::files::dxf {
namespace {

class TextFile final : public Output {
public:
    bool knowsLooks() const override { return true; }
    // Only turns objects into bytes and touches no stored piece; add() puts them in their place,
    // in the order of its calls.
    QByteArray encode(Part part, const std::vector<Object> &objects) const override {
        QByteArray bytes;
        for (const Object &object : objects) {
            // The header holds variables, which no code 0 introduces.
            if (part != Part::Header) appendGroup(bytes, {0, 0, object.type});
            appendGroups(bytes, object.groups);
            appendGroups(bytes, object.data);
        }
        return bytes;
    }
    void add(Part part, const std::vector<Object> &, QByteArray encoded) override {
        parts[std::size_t(part)].push_back(std::move(encoded));
    }

    // To be called once, after the last add(): it puts the section marks among the pieces and
    // empties them as it goes.
    bool write(QIODevice &to) {
        const auto begin = [&](Part part, const char *name) {
            Pieces &pieces = parts[std::size_t(part)];
            // Each section closes the one before it, so the calls of begin below must follow the
            // order of the parts. The header has none before it.
            const char *const before = part == Part::Header ? "" : "  0\r\nENDSEC\r\n";
            pieces.insert(pieces.begin(), QByteArray(before) + "  0\r\nSECTION\r\n  2\r\n" + name + "\r\n");
        };
        begin(Part::Header, "HEADER");
        begin(Part::Classes, "CLASSES");
        // Each table is closed here, but only the first gets a section head, as all of them lie in
        // one section.
        for (std::size_t table = std::size_t(Part::Windows); table <= std::size_t(Part::BlockRecords); ++table)
            parts[table].push_back("  0\r\nENDTAB\r\n");
        begin(Part::Windows, "TABLES");
        begin(Part::Blocks, "BLOCKS");
        begin(Part::Entities, "ENTITIES");
        begin(Part::Objects, "OBJECTS");
        // The last part has to be the objects, since nothing after it would close their section.
        parts.back().push_back("  0\r\nENDSEC\r\n  0\r\nEOF\r\n");
        for (Pieces &pieces : parts)
            for (QByteArray &piece : pieces) {
                if (to.write(piece) != piece.size()) return false;
                // Frees each piece once it is written, so the memory shrinks while the file grows.
                piece = {};
            }
        return true;
    }

private:
    static void appendGroups(QByteArray &out, const std::vector<Group> &all) {
        for (const Group &g : all)
            appendGroup(out, g);
    }
    static void appendGroup(QByteArray &out, const Group &g) {
        char line[64];
        char *end = line;
        // Codes are padded to three places: 0 becomes "  0" and 40 becomes " 40".
        if (g.code < 100) *end++ = ' ';
        if (g.code < 10) *end++ = ' ';
        end = std::to_chars(end, line + 32, g.code).ptr;
        *end++ = '\r';
        *end++ = '\n';
        switch (valueOf(g.code)) {
        case Value::Handle:
            out.append(line, end - line);
            // Handles are written as hexadecimal digits, so 255 becomes FF.
            out.append(QByteArray::number(qulonglong(g.handle()), 16).toUpper());
            out.append("\r\n", 2);
            return;
        case Value::Text:
        case Value::Chunk:
            out.append(line, end - line);
            out.append(g.text);
            out.append("\r\n", 2);
            return;
        case Value::Real: {
            char *const from = end;
            // The shortest digits that read back as the same number. Four bytes stay free for ".0"
            // and the line end.
            end = std::to_chars(end, line + sizeof line - 4, g.number).ptr;
            // 3 becomes "3.0", while 0.5 and 1e+20 stay as they are.
            if (std::none_of(from, end, [](char c) { return c == '.' || c == 'e'; })) { // to be seen as a real
                *end++ = '.';
                *end++ = '0';
            }
            break;
        }
        default:
            // The cast drops any fraction, and two bytes stay free for the line end.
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

bool write(const Document &document, QIODevice &to, const Progress &progress, std::vector<Loaded::Message> *lost) {
    TextFile file;
    // The file is written only when the whole drawing could be turned into pieces; a failure
    // before that leaves the device untouched by write().
    return writeDrawing(document, file, progress, lost) && file.write(to);
}

} // namespace engine::files::dxf
