// Reads DXF files, text and binary, from R12 on.
#include "files/ahead.h"
#include "files/dxf/drawing_reader.h"
#include "files/dxf/source.h"
#include "files/files.h"

namespace engine::files::dxf {
namespace {

int codePageOf(const QByteArray &name) {
    const QByteArray lower = name.trimmed().toLower();
    for (const char *family : {"ansi_", "dos", "iso8859-"})
        if (lower.startsWith(family)) {
            const int number = lower.sliced(qsizetype(std::strlen(family))).toInt();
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
    for (const Group *p = g.begin(); p + 1 < g.end(); ++p) {
        if (p->code != 9) continue;
        if (p->text == "$ACADVER") drawing.r.version = p[1].text.mid(2).toInt();
        if (p->text == "$DWGCODEPAGE") drawing.r.codePage = codePageOf(p[1].text);
    }
    if (drawing.r.version >= 1021) drawing.r.codePage = utf8;
    drawing.header(g);
}

// Calls take for each object up to the end of the section.
template <class Take>
void eachObject(Source &source, Take take) {
    for (Object object; source.next(object) && object.type != "ENDSEC";)
        take(object);
}

// Entities that stand one after the other.
struct Piece {
    Source source;
    std::size_t from, to;
    std::vector<EntityPtr> made{}; // none: the next of `others`
    std::vector<Object> others{};

    void read(const DrawingReader &drawing) {
        source.seek(from);
        Reading own = drawing.r.beside();
        Object object;
        for (Source next = source; next.position() < to && next.next(object); source = next) {
            if (object.type == "ENDSEC" || object.type == "BLOCK") return; // from here on something else
            made.push_back(drawing.made(object, own));
            if (!made.back()) others.push_back(object);
        }
    }
};

// The model, piece by piece. Where one begins is a guess: it counts when the one before ended there. What is left is
// for the usual way.
void readBeside(Source &source, DrawingReader &drawing, Loading &loading) {
    const std::size_t pieceSize = 1 << 18;
    for (bool goesOn = true; goesOn && drawing.inModel();) {
        std::vector<Piece> pieces;
        for (std::size_t from = source.position(); from < source.size(); from = pieces.back().to)
            pieces.push_back({source, from, source.objectBehind(from + pieceSize)});
        if (pieces.size() < 2) return;
        const auto take = [&](Piece &place) {
            if (place.from != source.position()) return false;
            Piece piece = std::move(place);
            auto other = piece.others.begin();
            for (EntityPtr &entity : piece.made)
                entity ? drawing.take(std::move(entity)) : drawing.entity(*other++);
            source.goOn(piece.source);
            loading.progress(source.share());
            return goesOn = source.position() >= piece.to;
        };
        // The others may bring records, which all have to know.
        const auto freely = [](const Piece &piece) { return piece.others.empty(); };
        makeAhead(pieces, [&](Piece &piece) { piece.read(drawing); }, take, freely);
    }
}

void read(QByteArrayView data, Loading &loading) {
    Source source(data);
    DrawingReader drawing(loading);
    int count = 0;
    std::unordered_map<std::string, std::size_t> blocks; // where those begin that were passed over
    bool objectsRead = false;
    const auto entity = [&](const Object &object) {
        drawing.entity(object);
        if (++count % 4096 == 0) loading.progress(source.share());
    };
    Object section;
    while (source.next(section)) {
        if (section.type != "SECTION") continue;
        const QByteArray name = Groups(section).text(2);
        if (name == "HEADER") {
            readHeader(section, drawing);
        } else if (name == "TABLES") {
            eachObject(source, [&](const Object &object) {
                if (object.type != "TABLE" && object.type != "ENDTAB") drawing.record(object);
            });
        } else if (name == "BLOCKS" || name == "ENTITIES") {
            if (!std::exchange(objectsRead, true)) { // entities name images and layouts, which come after them
                Source later = source;
                if (later.seekSection("OBJECTS")) {
                    later.next(section);
                    eachObject(later, [&](const Object &object) { drawing.object(object); });
                }
            }
            if (name == "ENTITIES") readBeside(source, drawing, loading);
            std::size_t start = source.position();
            eachObject(source, [&](const Object &object) {
                if (object.type == "BLOCK") blocks.try_emplace(Groups(object).text(2).toUpper().toStdString(), start);
                start = source.position();
                entity(object);
            });
        }
    }
    for (const QByteArray &name : drawing.wantedBlocks()) {
        const auto place = blocks.find(name.toStdString());
        if (place == blocks.end()) continue;
        source.seek(place->second);
        for (Object object; source.next(object);) {
            entity(object);
            if (object.type == "ENDBLK") break;
        }
    }
    drawing.finish();
    if (source.damaged()) loading.note(Loading::Problem::Damaged);
}

} // namespace

Loaded read(QByteArrayView data, const Progress &progress) {
    if (!Source::isDxf(data)) return {nullptr, {{Loading::Problem::UnknownFormat, {}}}};
    return Loading::run(progress, [&](Loading &loading) { read(data, loading); });
}

} // namespace engine::files::dxf
