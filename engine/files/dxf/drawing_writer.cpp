// The order of things: each space with its entities, then the records, then what ties all together.
#include "files/dxf/drawing_writer.h"

#include "files/dxf/entity_writer.h"
#include "files/dxf/write_records.h"
#include "files/exchange/extended_data.h"
#include "files/exchange/portable.h"

#include <QtConcurrent>
#include <span>

namespace engine::files::dxf {
namespace {

// Writes a document as objects, each step into a Writing of its own, in which new handles count
// from Writing::firstNew. addToFile moves these to the file's next free numbers, encodes the
// objects and hands them over in order, so several threads can write entities without sharing a
// counter. What a step notes for the rest of the file gathers in common lists; therefore the
// spaces come before the dimension blocks, then records and objects, and last the applications.
// Stopped is thrown to leave all this at once when the caller no longer wants to go on.
struct Stopped {};

// Good for one run: the lists and the next handle only grow.
class DrawingWriter {
public:
    Messages messages; // of what became something simpler

    DrawingWriter(const Document &from, Output &output, const Progress &progress)
        : document(from), records(from), to(output), onProgress(progress), next(records.free) {
        applications["ACAD"] = next++; // which others want
    }

    void run() {
        writeInTurn(writeClasses); // entities of a DWG file refer to them
        // Takes the handles of all sheets beforehand, as records and objects refer to them later.
        const std::vector<Sheet> sheets = listSheets();
        spaces = int(sheets.size()) + document.blocks().count();
        // The first sheet is the model, so all others are paper.
        for (const Sheet &sheet : sheets)
            writeSheet(sheet, &sheet != sheets.data());
        for (const Block &block : document.blocks())
            writeBlock(block);
        // Only after every space, since dimensions note their blocks while they are written.
        writeDimensionBlocks();
        writeInTurn([&](Writing &w) {
            EntityWriter noArrow(w, Part::Blocks, false, records.noArrow);
            noArrow.beginBlock("_None", {});
            noArrow.endBlock();
        });
        blocks.push_back({"_None", records.noArrow, 0});
        // Here the lists of blocks, orders and reactors have to be complete.
        writeInTurn([&](Writing &w) {
            writeRecords(w, blocks, orders);
            writeObjects(w, sheets, reactors, orders);
        });
        // Last, because any step before may have brought in another application name.
        writeInTurn([&](Writing &w) {
            writeApplications(w, applications);
            writeHeader(w, document.extents(document.model()));
        });
    }

private:
    // The model, then the papers. The one that was seen last has no number.
    std::vector<Sheet> listSheets() {
        std::vector<Sheet> sheets;
        const Layout &active = document.layouts()[document.activeLayout()];
        // With the model active, the first paper counts as the one seen last.
        const Layout *current = document.layouts().count() > 1 ? &document.layouts().at(1) : nullptr;
        if (active.space != document.model()) current = &active;
        int number = 0;
        for (const Layout &layout : document.layouts()) {
            QByteArray name = "*Model_Space";
            // With sheets A, B and C and B active, A becomes "*Paper_Space0", B "*Paper_Space" and
            // C "*Paper_Space1".
            if (&layout == current)
                name = "*Paper_Space";
            else if (!sheets.empty())
                name = "*Paper_Space" + QByteArray::number(number++);
            // Two handles for each sheet: one for its block record, one for its layout object.
            sheets.push_back({&layout, name, next, next + 1});
            next += 2;
        }
        if (sheets.size() > 1) return sheets;
        sheets.push_back({nullptr, "*Paper_Space", next, next + 1}); // others want one
        next += 2;
        return sheets;
    }

    void writeSheet(const Sheet &sheet, bool isPaper) {
        // The model and the paper without a number go among the entities. "*Paper_Space0" does not
        // end this way, so its contents go among the blocks.
        const Part part = sheet.name.endsWith("_Space") ? Part::Entities : Part::Blocks;
        writeInTurn([&](Writing &w) {
            EntityWriter writer(w, part, isPaper, sheet.record);
            writer.beginBlock(sheet.name, {});
            if (!isPaper) return;
            // Every sheet begins with a viewport that is the sheet itself.
            const View view = sheet.layout ? document.view(sheet.layout->space) : View{};
            Entity whole{.id = Id{w.fresh()}, .layer = document.layers().at(0).id};
            // One and a half times as wide as high: a view 200 high gives 300 by 200.
            whole.shape = Viewport{view.centre, view.height * 1.5, view.height, view.centre, 1, view.rotation};
            // The sheet itself is the first viewport of the list; writeSpace leaves the first
            // place free for it.
            w.viewports = {whole.id};
            writer.writeAsItIs(whole);
        });
        if (sheet.layout) writeSpace(sheet.layout->space, part, isPaper, sheet.record);
        writeInTurn([&](Writing &w) { EntityWriter(w, part, isPaper, sheet.record).endBlock(); });
        blocks.push_back({sheet.name, sheet.record, sheet.object});
    }

    void writeBlock(const Block &block) {
        const FileRecords::Named &named = records.of(block.id);
        // Beginning, contents and end are separate steps with the same handle, so that the
        // contents can be split among threads.
        writeInTurn(
            [&](Writing &w) { EntityWriter(w, Part::Blocks, false, named.handle).beginBlock(named.name, block); });
        writeSpace(block.space, Part::Blocks, false, named.handle);
        writeInTurn([&](Writing &w) { EntityWriter(w, Part::Blocks, false, named.handle).endBlock(); });
        blocks.push_back({named.name, named.handle, 0});
        for (const Property &p : block.properties.items)
            if (isOfOthers(p)) blocks.back().ofOthers.add(p);
    }

    void writeSpace(SpaceId space, Part part, bool isPaper, Handle record) {
        const std::vector<EntityPtr> &entities = document.entities(space);
        // An empty id holds the place of the sheet's own viewport, so the others have the same
        // positions in every piece.
        std::vector<Id> viewports{{}}; // after the sheet itself
        if (isPaper)
            for (const EntityPtr &entity : entities)
                if (entity->kind() == Kind::Viewport) viewports.push_back(entity->id);
        const double mm = unitsPerMm(document, space);
        // Steps outside this space may have left handles here.
        order.clear();
        writeAll(entities, [&](Writing &w, const EntityPtr &entity) {
            w.unitsPerMm = mm;
            // Each piece has its own Writing, so the list is set at the first entity that the
            // piece writes.
            if (isPaper && w.viewports.empty()) w.viewports = viewports;
            EntityWriter(w, part, isPaper, record).write(*entity);
        });
        // Rising handles are the order in which others draw anyway, so a table is needed only
        // where one is out of turn, as in 2A, 2C, 2B.
        if (!std::ranges::is_sorted(order)) orders.push_back({record, next++, std::exchange(order, {})});
        ++done;
        report(0);
    }

    // The blocks of dimensions hold no dimensions themselves.
    void writeDimensionBlocks() {
        // Taken out first: addToFile appends to the member while this list is being gone through.
        const std::vector<Writing::DimensionBlock> all = std::exchange(dimensionBlocks, {});
        for (const Writing::DimensionBlock &block : all)
            blocks.push_back({block.record.name, block.record.handle, 0});
        writeAll(all, [&](Writing &w, const Writing::DimensionBlock &block) {
            EntityWriter writer(w, Part::Blocks, false, block.record.handle);
            writer.beginBlock(block.record.name, {}, 1);
            for (Entity entity : block.entities) {
                // These entities belong to no space of the document, so they get new handles.
                entity.id = Id{w.fresh()};
                writer.writeAsItIs(entity);
            }
            writer.endBlock();
        });
    }

    // Entities that one thread writes in one go.
    struct Piece {
        Writing writing;
        // Mostly negative, as new handles start high, which an unsigned Handle could not hold.
        double shift = 0; // of its new handles to their numbers
        std::array<QByteArray, partCount> encoded{};
    };

    // write(Writing &), by itself.
    void writeInTurn(auto write) {
        std::vector<Piece> one;
        one.push_back({Writing(records, to.knowsLooks())});
        write(one[0].writing);
        addToFile(one);
    }
    // write(Writing &, item) for all of them, by all cores.
    template <class Item, class Write>
    void writeAll(const std::vector<Item> &items, Write write) {
        constexpr std::size_t pieceSize = 1024;
        // Rounds keep the unwritten objects in memory few: with 8 cores there are 32768 items at
        // once, in 32 pieces.
        const std::size_t atOnce = 4 * pieceSize * std::size_t(QThread::idealThreadCount());
        for (std::size_t from = 0; from < items.size(); from += atOnce) {
            const std::span<const Item> some = std::span(items).subspan(from, std::min(atOnce, items.size() - from));
            std::vector<Piece> pieces;
            for (std::size_t i = 0; i < some.size(); i += pieceSize)
                pieces.push_back({Writing(records, to.knowsLooks())});
            inParallel(pieces, [&](Piece &piece) {
                // The place of the piece in the vector tells its share: the third begins at item
                // 2048. So pieces must not move while threads run.
                const std::size_t first = std::size_t(&piece - pieces.data()) * pieceSize;
                for (const Item &item : some.subspan(first, std::min(pieceSize, some.size() - first)))
                    write(piece.writing, item);
            });
            addToFile(pieces);
            // On the calling thread, where Stopped can be thrown with no piece still at work.
            report(double(from + some.size()) / double(items.size()));
        }
    }
    static void inParallel(std::vector<Piece> &pieces, auto run) {
        if (pieces.size() == 1)
            run(pieces[0]);
        else
            QtConcurrent::blockingMap(pieces, run);
    }

    // In their order.
    void addToFile(std::vector<Piece> &pieces) {
        // One after the other, since this takes handles and fills the common lists. The threads
        // below only read them.
        for (Piece &piece : pieces)
            collectNotes(piece);
        inParallel(pieces, [&](Piece &piece) {
            for (int part = 0; part < partCount; ++part) {
                std::vector<Object> &objects = piece.writing.objects[std::size_t(part)];
                for (Object &object : objects)
                    renumber(object, piece.shift);
                if (!objects.empty()) piece.encoded[std::size_t(part)] = to.encode(Part(part), objects);
            }
        });
        // Encoding may end in any order, but the output receives the pieces in theirs.
        for (Piece &piece : pieces)
            for (int part = 0; part < partCount; ++part)
                if (const std::vector<Object> &objects = piece.writing.objects[std::size_t(part)]; !objects.empty())
                    to.add(Part(part), objects, std::move(piece.encoded[std::size_t(part)]));
    }
    // New handles get their numbers, and the rest of the file learns what the piece has noted for it.
    void collectNotes(Piece &piece) {
        Writing &w = piece.writing;
        // If firstNew were 1000000 and next 500, the shift would be -999500 and 1000003 would
        // become 503. next then moves on by as many handles as the piece has used, before
        // applications take theirs.
        piece.shift = double(next) - double(Writing::firstNew);
        next += w.next - Writing::firstNew;
        // Lower handles were fixed before the piece began and stay.
        const auto numbered = [&](Handle handle) {
            return handle >= Writing::firstNew ? Handle(double(handle) + piece.shift) : handle;
        };
        // An application gets a handle the first time any piece names it; later pieces find it
        // there.
        for (const QByteArray &name : w.applications)
            if (applications.try_emplace(name, next).second) ++next;
        for (Writing::DimensionBlock &block : w.dimensionBlocks) {
            block.record.handle = numbered(block.record.handle);
            dimensionBlocks.push_back(std::move(block));
        }
        for (const auto &[image, handle, entity] : w.reactors)
            reactors.push_back({image, numbered(handle), numbered(entity)});
        for (const Handle entity : w.order)
            order.push_back(numbered(entity));
        for (const Loaded::Message &note : w.messages.all())
            messages.add(note.problem, note.detail, note.count);
    }
    void renumber(Object &object, double shift) const {
        for (Group &g : object.groups) {
            const Value value = valueOf(g.code); // names of records have their handles beside them
            // A large number under any other code is a plain value, such as a coordinate, and must
            // not be shifted.
            if (g.number >= double(Writing::firstNew) && (value == Value::Handle || value == Value::Text))
                g.number += shift;
        }
        // at() throws for an unknown name, so collectNotes must have entered the piece's
        // applications before.
        for (Group &g : object.data)
            if (g.code == 1001) g.number = double(applications.at(g.text));
    }
    void report(double share) const {
        // The one more stands for what follows the spaces: with 3 of 9 done and half of the next,
        // 3.5 / 10 is reported.
        if (onProgress && !onProgress((done + share) / (spaces + 1))) throw Stopped{};
    }

    const Document &document;
    const FileRecords records;
    Output &to;
    const Progress &onProgress;
    // Declared after records, whose free handle it starts from: members are initialised in this
    // order.
    Handle next;
    std::vector<BlockRecord> blocks;
    std::map<QByteArray, Handle> applications;
    std::vector<Writing::DimensionBlock> dimensionBlocks;
    std::vector<Writing::Reactor> reactors;
    std::vector<Handle> order; // of the space's entities
    std::vector<Order> orders;
    int done = 0, spaces = 1;
};

} // namespace

// False means that the caller stopped it through progress; other exceptions pass through. What
// `to` has received by then stays there, and `lost` is filled only after a complete run.
bool writeDrawing(const Document &document, Output &to, const Progress &progress, std::vector<Loaded::Message> *lost) {
    try {
        DrawingWriter writer(document, to, progress);
        writer.run();
        if (lost) *lost = writer.messages.all();
        return true;
    } catch (const Stopped &) {
        return false;
    }
}

} // namespace engine::files::dxf
