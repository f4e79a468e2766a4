// The order of things: each space with its entities, then the records, then what ties all together.
#include "files/dxf/drawing_writer.h"

#include "document/editing.h"
#include "files/dxf/as_it_came.h"
#include "files/dxf/foreign.h"
#include "files/dxf/write_records.h"
#include "files/exchange/codes.h"
#include "files/exchange/notes.h"
#include "files/exchange/portable.h"
#include "files/exchange/true_color.h"

#include <QtConcurrent>
#include <span>

namespace engine::files::dxf {
namespace {

struct Stopped {};

class Taker {
public:
    Taker(const Document &from, const Output &output, const Progress &progress, const Encoding *bytes)
        : w(from), put(output), told(progress), encoding(bytes) {
        w.knowsLooks = encoding;
    }

    void run() {
        const Document &d = w.document;
        std::vector<Sheet> sheets;
        // The paper that was seen last is the one without a number.
        const Layout *current = d.layouts().count() > 1 ? &d.layouts().at(1) : nullptr;
        if (const Layout &active = d.layouts()[d.activeLayout()]; active.space != d.model()) current = &active;
        int number = 0;
        const auto addSheet = [&](const Layout &layout) {
            const QByteArray name = sheets.empty()       ? QByteArray("*Model_Space")
                                    : &layout == current ? QByteArray("*Paper_Space")
                                                         : "*Paper_Space" + QByteArray::number(number++);
            sheets.push_back({&layout, name, w.fresh(), w.fresh()});
        };
        const std::vector<Layout> aside = sheetsAside(d);
        if (!current && !aside.empty()) current = aside.data();
        for (const Layout &layout : d.layouts())
            addSheet(layout);
        for (const Layout &layout : aside)
            addSheet(layout);
        if (sheets.size() == 1) sheets.push_back({nullptr, "*Paper_Space", w.fresh(), w.fresh()});

        std::vector<BlockRecord> records;
        spaces = int(sheets.size()) + d.blocks().count();
        for (const Sheet &sheet : sheets) {
            paper = &sheet != sheets.data();
            begin(sheet.name, {}, {}, sheet.record);
            part = sheet.name.endsWith("_Space") ? Part::Entities : Part::Blocks;
            w.viewports = 0;
            if (paper) addSheetView(sheet);
            if (sheet.layout && sheet.layout->space) space(sheet.layout->space, sheet.record);
            part = Part::Blocks;
            end(sheet.record);
            records.push_back({sheet.name, sheet.record, sheet.object});
        }
        paper = false;
        const auto add = [&](const Block &block) {
            const Writing::Named &named = w.of(block.id);
            begin(named.name, block.base, block, named.handle);
            space(block.space, named.handle);
            end(named.handle);
            records.push_back({named.name, named.handle, 0});
            for (const Property &p : block.properties.items)
                if (isOfOthers(p)) records.back().ofOthers.add(p);
        };
        for (const Block &block : d.blocks())
            if (block.id != w.spareArrow) add(block);
        // Those of dimensions hold no dimensions.
        for (const Writing::DimensionBlock &block : std::exchange(w.dimensionBlocks, {})) {
            begin(block.record.name, {}, {}, block.record.handle, 1);
            w.unitsPerMm = 1;
            for (const Entity &entity : block.entities)
                write(entity, block.record.handle);
            end(block.record.handle);
            records.push_back({block.record.name, block.record.handle, 0});
        }
        if (!d.dimensionStyles().find(u"Standard")) w.arrow({}); // which others want
        for (const DimensionStyle &style : d.dimensionStyles())
            if (style.id != w.spareStyle) w.arrow(style.arrowBlock);
        if (w.needed->spareArrow) add(d.blocks()[w.spareArrow]);
        if (w.needed->noArrow) {
            begin("_None", {}, {}, w.noArrow);
            end(w.noArrow);
            records.push_back({"_None", w.noArrow, 0});
        }
        writeRecords(w, records, put);
        writeObjects(w, sheets, put);
        writeApplications(w, put);
        writeHeader(w, w.document.extents(w.document.model()), put);
    }

private:
    void begin(const QByteArray &name, Point base, const Block &block, Handle record, int flags = 0) {
        Object o = framed("BLOCK", w.fresh(), record, "AcDbEntity");
        if (paper) o.add(67, 1);
        o.add(8, w.of(w.document.layers().at(0).id));
        o.add(100, "AcDbBlockBegin");
        o.add(2, name);
        o.add(70, flags); // not marked as external: others would look for the file and leave out what the block holds
        o.add(10, base);
        o.add(3, name);
        o.add(1, encoded(block.file));
        Properties properties = block.properties;
        properties.items.edit([](std::vector<Property> &items) { std::erase_if(items, isOfOthers); }); // at the record
        if (block.id && w.of(block.id).changed) noteName(properties, block.name);
        w.addData(o, properties);
        giveBack(properties, o);
        put(Part::Blocks, o);
    }
    void end(Handle record) {
        Object o = framed("ENDBLK", w.fresh(), record, "AcDbEntity");
        if (paper) o.add(67, 1);
        o.add(8, w.of(w.document.layers().at(0).id));
        o.add(100, "AcDbBlockEnd");
        put(Part::Blocks, o);
    }

    // Every sheet begins with a viewport that is the sheet itself.
    void addSheetView(const Sheet &sheet) {
        const View view = sheet.layout && sheet.layout->space ? w.document.view(sheet.layout->space) : View{};
        Viewport viewport{view.centre, view.height * 1.5, view.height, view.centre, 1, view.rotation};
        Entity entity;
        entity.layer = w.document.layers().at(0).id;
        entity.shape = viewport;
        write(entity, sheet.record);
    }

    void space(SpaceId id, Handle record) {
        const std::vector<EntityPtr> &entities = w.document.entities(id);
        w.unitsPerMm = unitsPerMm(w.document, id);
        std::vector<Handle> order;
        constexpr std::size_t pieceSize = 4096;
        std::size_t atOnce = 1; // the first ones bring what the others share
        for (std::size_t from = 0; from < entities.size(); atOnce = 4 * std::size_t(QThread::idealThreadCount())) {
            std::vector<Piece> pieces;
            for (; from < entities.size() && pieces.size() < atOnce; from += pieceSize)
                pieces.push_back({std::span(entities).subspan(from, std::min(pieceSize, entities.size() - from))});
            if (pieces.size() > 1 && encoding)
                QtConcurrent::blockingMap(pieces, [&](Piece &piece) { encode(piece, record); });
            for (Piece &piece : pieces) {
                write(piece, record, order);
                report(double(piece.entities.data() + piece.entities.size() - entities.data()) /
                       double(entities.size()));
            }
        }
        ++done;
        report(0);
        if (!std::is_sorted(order.begin(), order.end())) w.orders.push_back({record, w.fresh(), std::move(order)});
    }

    // Some entities, and what could be made of them beside others.
    struct Piece {
        std::span<const EntityPtr> entities;
        struct Run {
            QByteArray bytes{};
            std::vector<Handle> handles{};
            const Entity *next = nullptr; // has to wait for its turn
        };
        std::vector<Run> runs{};
    };
    void encode(Piece &piece, Handle record) const {
        Writing own = w.beside();
        Piece::Run run;
        for (const EntityPtr &entity : piece.entities) {
            if (encode(*entity, record, own, run)) continue;
            run.next = entity.get();
            piece.runs.push_back(std::exchange(run, {}));
        }
        piece.runs.push_back(std::move(run));
    }
    bool encode(const Entity &entity, Handle record, Writing &own, Piece::Run &run) const {
        const Kind kind = entity.kind(); // some bring objects of their own, or are counted
        if (kind == Kind::Dimension || kind == Kind::Image || kind == Kind::Viewport) return false;
        try {
            const std::vector<Entity> all = expanded(entity);
            if (all.size() != 1 || !all[0].id) return false;
            Object shape;
            std::vector<Object> parts;
            writeShape(all[0], shape, parts, own);
            if (!parts.empty()) return false;
            if (shape.type.isEmpty()) return true;
            Object object = common(shape, all[0], all[0].id.value, record);
            own.addData(object, all[0].properties());
            encoding->encode(run.bytes, object);
            run.handles.push_back(all[0].id.value);
            return true;
        } catch (const Writing::Waits &) {
            return false;
        }
    }
    void write(Piece &piece, Handle record, std::vector<Handle> &order) {
        const auto inTurn = [&](const Entity &entity) {
            for (Entity &one : expanded(entity)) {
                if (!one.id) one.id = Id{w.fresh()};
                if (write(one, record)) order.push_back(one.id.value);
            }
        };
        if (piece.runs.empty())
            for (const EntityPtr &entity : piece.entities)
                inTurn(*entity);
        for (Piece::Run &run : piece.runs) {
            encoding->put(part, std::move(run.bytes));
            order.insert(order.end(), run.handles.begin(), run.handles.end());
            if (run.next) inTurn(*run.next);
        }
    }
    void report(double share) const {
        if (told && !told((done + share) / (spaces + 1))) throw Stopped{};
    }

    // What release 2000 does not know is drawn with lines.
    std::vector<Entity> expanded(const Entity &entity) const {
        std::vector<Entity> all;
        for (Entity &one : portable(w.document, entity, w.unitsPerMm)) {
            const Foreign *foreign = one.as<Foreign>();
            if (!foreign || foreign->type == u"WIPEOUT" || !objectsOf(*foreign).empty()) {
                all.push_back(std::move(one));
                continue;
            }
            for (Entity &line : editing::parts(w.document, one)) {
                if (all.empty()) line.id = one.id;
                all.push_back(std::move(line));
            }
        }
        return all;
    }

    bool write(const Entity &entity, Handle owner) { // false: there is nothing to write of it
        Object shape;
        std::vector<Object> parts;
        writeShape(entity, shape, parts, w);
        if (shape.type.isEmpty()) return false;
        const Handle handle = entity.id ? entity.id.value : w.fresh();
        Object own = common(shape, entity, handle, owner);
        w.addData(own, entity.properties());
        giveBack(entity.properties(), own);
        put(part, own);
        if (parts.empty()) return true;
        Entity look = entity;
        for (std::size_t i = 0; i < parts.size(); ++i) {
            if (const Insert *insert = entity.as<Insert>()) {
                look.layer = insert->attributes[i].layer;
                look.color = insert->attributes[i].color;
            }
            put(part, common(parts[i], look, w.fresh(), handle));
        }
        Object last;
        last.type = "SEQEND";
        put(part, common(last, entity, w.fresh(), handle));
        return true;
    }

    Object common(const Object &shape, const Entity &entity, Handle handle, Handle owner) const {
        Object o = framed(shape.type, handle, owner, "AcDbEntity");
        o.groups.reserve(shape.groups.size() + 12);
        if (paper) o.add(67, 1);
        o.add(8, w.of(entity.layer));
        if (entity.linetype != linetypeByLayer) o.add(6, w.linetype(entity.linetype));
        const auto exact = w.knowsLooks ? exactIn(entity.properties(), entity.color) : std::nullopt;
        const Color color = exact ? exact->beside : entity.color;
        if (color != colorByLayer) o.add(62, colorTo(color));
        if (exact) o.add(420, int(exact->rgb));
        if (const Property *kept = w.knowsLooks ? entity.properties().find(transparency) : nullptr)
            o.add(440, kept->integer());
        if (entity.weight != weightByLayer) o.add(370, weightTo(entity.weight));
        if (entity.linetypeScale != 1) o.add(48, double(entity.linetypeScale));
        if (invisible(entity)) o.add(60, 1);
        o.groups.insert(o.groups.end(), shape.groups.begin(), shape.groups.end());
        o.data = shape.data;
        return o;
    }

    Writing w;
    const Output &put;
    const Progress &told;
    const Encoding *encoding;
    Part part = Part::Blocks;
    bool paper = false;
    int done = 0, spaces = 1;
};

} // namespace

void writeShape(const Entity &entity, Object &o, std::vector<Object> &parts, Writing &w) {
    std::visit(
        [&](const auto &shape) {
            if constexpr (requires { write(shape, o, parts, entity, w); })
                write(shape, o, parts, entity, w);
            else if constexpr (requires { write(shape, o, parts, w); })
                write(shape, o, parts, w);
            else if constexpr (requires { write(shape, o, parts, entity); })
                write(shape, o, parts, entity);
            else if constexpr (requires { write(shape, o, entity, w); })
                write(shape, o, entity, w);
            else if constexpr (requires { write(shape, o, entity); })
                write(shape, o, entity);
            else if constexpr (requires { write(shape, o, w); })
                write(shape, o, w);
        },
        entity.shape);
}

Object framed(const QByteArray &type, Handle handle, Handle owner, const char *subclass) {
    Object o;
    o.type = type;
    o.addHandle(type == "DIMSTYLE" ? 105 : 5, handle);
    o.addHandle(330, owner);
    o.add(100, subclass);
    return o;
}

bool takeApart(const Document &document, const Output &put, const Progress &progress, const Encoding *encoding) {
    try {
        Taker(document, put, progress, encoding).run();
        return true;
    } catch (const Stopped &) {
        return false;
    }
}

} // namespace engine::files::dxf
