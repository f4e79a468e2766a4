// Writes our own format; format.md describes it.
#include "files/files.h"
#include "files/in_pieces.h"
#include "files/native/container.h"
#include "files/native/fields.h"

#include <QBuffer>
#include <QtEndian>

namespace engine::files {
namespace native {
namespace {

// Consecutive entities of one space. Each piece is a field of its own, so that all cores can read the file again.
struct Piece {
    SpaceId space;
    BlockId block;
    LayoutId layout;
    std::size_t from, to;
    QByteArray bytes{};
    std::uint32_t sum = 0;

    void encode(const Document &document, const Tables &tables) {
        Writer writer(tables);
        writer.nested(Spaces, [&] {
            writer(SpaceBlock, block);
            writer(SpaceLayout, layout);
            if (from == 0) {
                View view = document.view(space);
                writer.nested(SpaceView, [&] { fields(writer, view); });
            }
            const std::vector<EntityPtr> &entities = document.entities(space);
            for (std::size_t i = from; i < to; ++i)
                writer.nested(SpaceEntities, [&] { fields(writer, *entities[i]); });
        });
        bytes = std::move(writer.out);
        sum = checksum(bytes);
    }
};

} // namespace

bool write(const Document &document, QIODevice &to, const Progress &progress) {
    Tables tables;
    Writer writer(tables);
    // A table comes after the tables that it refers to.
    const auto table = [&]<class Record>(std::uint32_t number, const Table<Record> &records) {
        for (const Record &record : records) {
            writer.nested(number, [&] { fields(writer, record); });
            std::get<Places<Record>>(tables).add(record.id);
        }
    };
    table(TextStyles, document.textStyles());
    table(Linetypes, document.linetypes());
    table(Layers, document.layers());
    table(DimensionStyles, document.dimensionStyles());
    table(Patterns, document.patterns());
    table(Images, document.images());
    table(Blocks, document.blocks());
    table(Layouts, document.layouts());

    const auto value = [&]<class T>(std::uint32_t number, T content) {
        writer.nested(number, [&] { fields(writer, content); });
    };
    value(SettingsField, document.settings());
    value(CurrentField, document.current());
    writer(PropertiesField, document.properties().items);
    writer(ActiveLayout, document.activeLayout());
    writer(ActiveViewport, document.activeViewport());

    to.write(head());
    to.write(writer.out);
    std::uint32_t sum = checksum(writer.out);

    std::vector<Piece> pieces;
    const auto cut = [&](SpaceId space, BlockId block, LayoutId layout) {
        const std::size_t count = document.entities(space).size();
        std::size_t from = 0;
        do
            pieces.push_back({space, block, layout, from, std::min(from + pieceSize, count)});
        while ((from += pieceSize) < count);
    };
    for (const Block &block : document.blocks())
        cut(block.space, block.id, {});
    for (const Layout &layout : document.layouts())
        cut(layout.space, {}, layout.id);
    bool goesOn = true;
    const auto writePiece = [&](Piece &piece) {
        const QByteArray bytes = std::exchange(piece.bytes, {});
        const double share = double(&piece + 1 - pieces.data()) / double(pieces.size());
        sum = checksum(sum, piece.sum, bytes.size());
        return goesOn = to.write(bytes) == bytes.size() && (!progress || progress(share));
    };
    inPieces(
        pieces, [&](Piece &piece) { piece.encode(document, tables); }, writePiece);
    const quint32 last = qToLittleEndian(sum);
    return goesOn && to.seek(sumAt) && to.write(reinterpret_cast<const char *>(&last), sizeof last) == sizeof last;
}

QByteArray writeCompressed(const Document &document, const Progress &progress) {
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    if (!write(document, file, progress)) return {};
    return compressed(file.data());
}

} // namespace native
} // namespace engine::files
