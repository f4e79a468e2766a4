// Reads our own format; format.md describes it.
#include "files/in_pieces.h"
#include "files/loading.h"
#include "files/native/container.h"
#include "files/native/fields.h"

namespace engine::files {
namespace native {
namespace {

// Consecutive entities of one space.
struct Piece {
    QByteArrayView content;
    SpaceId space{};
    std::optional<View> view{};
    std::vector<EntityPtr> entities{};
    int unknown = 0; // shapes of later versions
    // Each piece has a flag of its own, since several are decoded at the same time; they are
    // joined when the pieces are added.
    bool damaged = false;
};

// Fills one piece from its bytes, on any core, and writes to nothing else. The fields are asked
// for in ascending number, because the Reader never goes back. The space is found through the
// layout or block it belongs to, and stays empty when neither is given.
void decode(Piece &piece, const Tables &tables, const Document &document) {
    Reader reader(piece.content, tables, piece.damaged);
    BlockId block;
    LayoutId layout;
    reader(SpaceBlock, block);
    reader(SpaceLayout, layout);
    reader(SpaceView, piece.view);
    if (layout) piece.space = document.layouts()[layout].space;
    if (block) piece.space = document.blocks()[block].space;
    // A guess of 16 bytes an entity, at most one full piece: 1600 bytes reserve room for 100.
    piece.entities.reserve(std::min(pieceSize, std::size_t(piece.content.size()) / 16));
    for (QByteArrayView bytes; reader.nested(SpaceEntities, bytes);) {
        Reader fieldsOfOne(bytes, tables, piece.damaged);
        Entity entity;
        if (!fields(fieldsOfOne, entity)) {
            ++piece.unknown;
            continue;
        }
        shareFill(entity.shape);
        piece.entities.emplace_back(std::move(entity));
    }
}

// Goes through the content in the order of its field numbers: first the tables, through which
// later references lead, then the drawing's own values, then the spaces. Those values are held
// back and set only when the entities are in.
void read(QByteArrayView content, Loading &loading, bool damaged) {
    Document &document = loading.document();
    Tables tables;
    Reader reader(content, tables, damaged);
    const auto table = [&]<class Record>(std::uint32_t number, Record) {
        for (QByteArrayView bytes; reader.nested(number, bytes);) {
            Record record;
            Reader fieldsOfOne(bytes, tables, damaged);
            fields(fieldsOfOne, record);
            // Even a refused record takes up a place, otherwise every later reference into this
            // table would lead one record too far.
            std::get<Places<Record>>(tables).add(loading.add(std::move(record)));
        }
    };
    table(TextStyles, TextStyle());
    table(Linetypes, Linetype());
    table(Layers, Layer());
    table(DimensionStyles, DimensionStyle());
    table(Patterns, HatchPattern());
    table(Images, Image());
    table(Blocks, Block());
    table(Layouts, Layout());

    std::optional<Settings> settings;
    std::optional<Current> current;
    Properties properties;
    LayoutId activeLayout;
    Id activeViewport;
    reader(SettingsField, settings);
    reader(CurrentField, current);
    reader(PropertiesField, properties.items);
    reader(ActiveLayout, activeLayout);
    reader(ActiveViewport, activeViewport);

    std::vector<Piece> pieces;
    for (QByteArrayView bytes; reader.nested(Spaces, bytes);)
        pieces.push_back({bytes});
    const auto add = [&](Piece &place) {
        // Taken out of the vector, so that its memory goes at the end of this call and not with
        // the whole vector.
        Piece piece = std::exchange(place, {});
        // The third of 12 pieces reports 0.25. When the user stops, this throws out through
        // inPieces and up to Loading::run.
        loading.progress(double(&place + 1 - pieces.data()) / double(pieces.size()));
        damaged = damaged || piece.damaged || !piece.space;
        if (piece.unknown) loading.note(Loading::Problem::Skipped, {}, piece.unknown);
        if (!piece.space) return true;
        if (piece.view) document.setView(piece.space, *piece.view);
        for (EntityPtr &entity : piece.entities)
            loading.add(std::move(entity), piece.space);
        return true;
    };
    inPieces(
        pieces, [&](Piece &piece) { decode(piece, tables, document); }, add);

    if (settings) document.setSettings(*settings);
    if (current) document.setCurrent(*current);
    document.setProperties(std::move(properties));
    if (activeLayout) document.activate(activeLayout);
    // Asked for only now, because a viewport is an entity and cannot be found before its piece has
    // been added.
    if (document.find(activeViewport)) document.activateViewport(activeViewport);
    if (damaged) loading.note(Loading::Problem::Damaged);
}

} // namespace

Loaded read(QByteArrayView data, const Progress &progress) {
    // Has to stay until run returns, since the content may point into its inflated bytes and the
    // pieces are views of that content.
    const Unpacked file = unpacked(data);
    if (file.problem == Unpacked::Foreign) return {nullptr, {{Loading::Problem::UnknownFormat, {}}}};
    if (file.problem == Unpacked::TooNew) return {nullptr, {{Loading::Problem::TooNew, {}}}};
    if (file.content.isEmpty()) return {nullptr, {{Loading::Problem::Damaged, {}}}};
    return Loading::run(progress,
                        [&](Loading &loading) { read(file.content, loading, file.problem == Unpacked::Damaged); });
}

} // namespace native
} // namespace engine::files
