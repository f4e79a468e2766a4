// Writes our own format; format.md describes it.
#include "files/files.h"
#include "files/native/container.h"
#include "files/native/fields.h"

namespace engine::files {
namespace native {

QByteArray write(const Document &document, bool compressed, const Progress &progress) {
    Tables tables;
    Writer writer(tables);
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

    int done = 0;
    const int spaces = document.blocks().count() + document.layouts().count();
    bool wanted = true;
    const auto space = [&](auto owner, SpaceId id) {
        const std::vector<EntityPtr> &entities = document.entities(id);
        std::size_t next = 0;
        do { // in pieces, which a reader may take in side by side
            writer.nested(Spaces, [&] {
                if constexpr (std::is_same_v<decltype(owner), BlockId>)
                    writer(SpaceBlock, owner);
                else
                    writer(SpaceLayout, owner);
                if (next == 0) value(SpaceView, document.view(id));
                for (const std::size_t last = std::min(next + pieceSize, entities.size()); next < last; ++next)
                    writer.nested(SpaceEntities, [&] { fields(writer, const_cast<Entity &>(*entities[next])); });
            });
            const double share = entities.empty() ? 1 : double(next) / double(entities.size());
            wanted = wanted && (!progress || progress((done + share) / spaces));
        } while (wanted && next < entities.size());
        ++done;
    };
    for (const Block &block : document.blocks())
        space(block.id, block.space);
    for (const Layout &layout : document.layouts())
        space(layout.id, layout.space);
    return wanted ? packed(writer.out, compressed) : QByteArray();
}

} // namespace native
} // namespace engine::files
