// Reads DXF files, text and binary, from R12 on.
#include "files/dxf/drawing_reader.h"
#include "files/dxf/source.h"
#include "files/in_pieces.h"

namespace engine::files::dxf {
namespace {

// Takes the digits behind a known family, so "ANSI_1252" gives 1252. Where they are no positive
// number, the fixed names are tried, and what is still unknown counts as 1252.
int codePageOf(const QByteArray &name) {
    const QByteArray lower = name.trimmed().toLower();
    for (const char *family : {"ansi_", "dos", "iso8859-"})
        if (lower.startsWith(family)) {
            const int number = lower.sliced(qsizetype(std::strlen(family))).toInt();
            // Only the ISO family begins with an i; its part number is added to 28590, so
            // "ISO8859-2" gives 28592, while "dos850" stays 850.
            if (number > 0) return *family == 'i' ? 28590 + number : number;
        }
    const std::pair<const char *, int> named[] = {
        {"big5", 950}, {"ksc5601", 949}, {"johab", 1361}, {"gb2312", 936}, {"mac-roman", 10000}};
    for (const auto &[known, page] : named)
        if (lower == known) return page;
    return 1252;
}

void readHeader(const Object &section, DrawingReader &drawing) {
    const Groups g = section;
    // A variable is a group 9 with its name, and the value is the group behind it. The loop stops
    // one group early so that p[1] exists.
    for (const Group *p = g.begin(); p + 1 < g.end(); ++p) {
        if (p->code != 9) continue;
        // Drops the two letters in front: "AC1021" becomes 1021.
        if (p->text == "$ACADVER") drawing.file.version = p[1].text.mid(2).toInt();
        if (p->text == "$DWGCODEPAGE") drawing.file.codePage = codePageOf(p[1].text);
    }
    // Stands behind the loop because the two variables may come in either order; from 1021 on the
    // named code page does not count.
    if (drawing.file.version >= 1021) drawing.file.codePage = utf8;
    drawing.readHeader(g);
}

// Calls read for each object up to the end of the section.
void eachObject(Source &source, auto read) {
    for (Object object; source.next(object) && object.type != "ENDSEC";)
        read(object);
}

// Consecutive entities, up to a place in the file or to an object that is no entity.
struct Piece {
    Source source;
    std::size_t from, to;
    ReadEntities entities{};

    // The place is checked before each entity, so one that begins before `to` is read whole even
    // if it ends behind it. An object that is no entity is not consumed and stays for the caller.
    void read(EntityReader reader) {
        source.seek(from);
        for (Object object; source.position() < to && source.entityFollows() && source.next(object);)
            reader.read(object);
        entities = reader.finish();
    }
};

void readBlock(Source &source, DrawingReader &drawing, Loading &loading) {
    // The piece reaches to the end of the data, so what ends it is the first object that is no
    // entity, normally ENDBLK. It reads with its own copy of the source, which is why the source
    // must then continue from there.
    Piece block{source, source.position(), source.size()};
    block.read(drawing.entityReader(loading.document()));
    drawing.add(std::move(block.entities));
    source.continueFrom(block.source);
    loading.progress(source.share());
}

// The model and the paper, by all cores.
void readOutside(Source &source, DrawingReader &drawing, Loading &loading) {
    constexpr std::size_t pieceSize = 1 << 18;
    std::vector<Piece> pieces;
    // Each piece begins where the one before ends, so nothing falls between them. They are cut up
    // to the end of the data, not of the section, which is not known yet.
    for (std::size_t from = source.position(); from < source.size(); from = pieces.back().to)
        pieces.push_back({source, from, source.entityBehind(from + pieceSize)});
    const Document records(loading.document()); // the drawing itself grows meanwhile
    const auto read = [&](Piece &piece) { piece.read(drawing.entityReader(records)); };
    // Needs the pieces in file order: it compares the start of each with the place where the last
    // one really ended, and reads it again from there if they differ.
    const auto add = [&](Piece &place) {
        Piece piece = std::move(place);
        if (piece.from != source.position()) { // a damaged file: no entity began where it seemed so
            piece.from = source.position();
            read(piece);
        }
        drawing.add(std::move(piece.entities));
        source.continueFrom(piece.source);
        loading.progress(source.share());
        return source.position() >= piece.to; // else something else begins
    };
    inPieces(pieces, read, add);
}

// BLOCKS or ENTITIES. `blocks` notes where those begin that are not wanted now.
void readEntities(Source &source, DrawingReader &drawing, Loading &loading,
                  std::unordered_map<std::string, std::size_t> &blocks) {
    // While this is false, the entities of the unwanted block pass through the loop below one by
    // one and are dropped, until ENDBLK.
    bool isWanted = true;
    for (Object object;;) {
        if (isWanted && source.entityFollows())
            drawing.inBlock() ? readBlock(source, drawing, loading) : readOutside(source, drawing, loading);
        // Noted before next() moves on, so that a later seek finds the BLOCK object itself.
        const std::size_t start = source.position();
        if (!source.next(object) || object.type == "ENDSEC") return;
        if (object.type == "BLOCK") {
            isWanted = drawing.beginBlock(object);
            // Of several blocks with one name the first place stays. The key is in upper case, and
            // read() looks names up without changing them.
            if (!isWanted) blocks.try_emplace(Groups(object).text(2).toUpper().toStdString(), start);
        } else if (object.type == "ENDBLK") {
            isWanted = true;
            drawing.endBlock();
        }
    }
}

void read(QByteArrayView data, Loading &loading) {
    Source source(data);
    DrawingReader drawing(loading);
    std::unordered_map<std::string, std::size_t> blocks;
    bool objectsRead = false;
    Object section;
    while (source.next(section)) {
        if (section.type != "SECTION") continue;
        const QByteArray name = Groups(section).text(2);
        if (name == "HEADER") {
            readHeader(section, drawing);
        } else if (name == "TABLES") {
            eachObject(source, [&](const Object &object) {
                if (object.type != "TABLE" && object.type != "ENDTAB") drawing.readRecord(object);
            });
        } else if (name == "BLOCKS" || name == "ENTITIES") {
            if (!std::exchange(objectsRead, true)) { // entities name images and layouts, which come after them
                // Reads ahead with a copy, so that the main source stays at the start of this
                // section.
                Source later = source;
                if (later.seekSection("OBJECTS")) {
                    later.next(section);
                    eachObject(later, [&](const Object &object) { drawing.readObject(object); });
                }
                // Runs once, before the first entity, even if the file has no OBJECTS section.
                drawing.beginEntities();
            }
            readEntities(source, drawing, loading, blocks);
        }
    }
    // Goes back for blocks that readEntities() passed over but that turned out to be needed. A
    // name without a noted place is skipped.
    for (const QByteArray &name : drawing.wantedBlocks()) {
        const auto place = blocks.find(name.toStdString());
        if (place == blocks.end()) continue;
        source.seek(place->second);
        Object block;
        if (!source.next(block) || !drawing.beginBlock(block)) continue;
        readBlock(source, drawing, loading);
        drawing.endBlock();
    }
    drawing.finish();
    // Asked last, when the blocks read by going back have been through the source too.
    if (source.damaged()) loading.note(Loading::Problem::Damaged);
}

} // namespace

Loaded read(QByteArrayView data, const Progress &progress) {
    if (!Source::isDxf(data)) return {nullptr, {{Loading::Problem::UnknownFormat, {}}}};
    return Loading::run(progress, [&](Loading &loading) { read(data, loading); });
}

} // namespace engine::files::dxf
