// Writes our own format; format.md describes it.
#include "files/files.h"
#include "files/native/container.h"
#include "files/native/fields.h"

#include <QtConcurrent>
#include <span>

namespace engine::files {
namespace native {
namespace {

// Some entities of one space. Readers too take these in side by side.
struct Piece {
    SpaceId space;
    BlockId block;
    LayoutId layout;
    std::size_t from, to;
    QByteArray bytes{};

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
                writer.nested(SpaceEntities, [&] { fields(writer, const_cast<Entity &>(*entities[i])); });
        });
        bytes = std::move(writer.out);
    }
};

} // namespace

QByteArray write(const Document &document, bool compressed, const Progress &progress) {
    Tables tables;
    Writer writer(tables);
    writer.out = head();
    // Each table after those that it refers to.
    const auto table = [&]<class Record>(std::uint32_t number, const Table<Record> &records) {
        for (const Record &record : records) {
            writer.nested(number, [&] { fields(writer, const_cast<Record &>(record)); });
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
    const std::size_t atOnce = 4 * std::size_t(std::max(1, QThread::idealThreadCount()));
    for (std::size_t from = 0; from < pieces.size(); from += atOnce) {
        const std::span some(pieces.begin() + std::ptrdiff_t(from), std::min(atOnce, pieces.size() - from));
        QtConcurrent::blockingMap(some.begin(), some.end(), [&](Piece &piece) { piece.encode(document, tables); });
        for (Piece &piece : some)
            writer.out.append(std::exchange(piece.bytes, {}));
        if (progress && !progress(double(from + some.size()) / double(pieces.size()))) return {};
    }
    return packed(std::move(writer.out), compressed);
}

} // namespace native
} // namespace engine::files
