/*
 * Writes drawings with the native writer, reads the bytes back and compares the two documents. A
 * drawing goes from a Document through written() or native::writeCompressed() into native::read(),
 * whose Loaded holds the document and a list of messages; expectSame() then compares tables,
 * spaces and settings one after the other. Further tests read drawings stored on disk, a file put
 * together field by field with a Writer, and bytes that were cut off or changed. An empty list of
 * messages means that nothing was lost, so the tests check it along with the contents.
 */
#include "../describe.h"
#include "../sample_document.h"

#include "files/files.h"
#include "files/native/container.h"
#include "files/native/fields.h"

#include <QBuffer>
#include <QFile>
#include <gtest/gtest.h>

namespace engine::files {
namespace {

// Records are compared by their place in the table. ASSERT_EQ leaves only this function when the
// counts differ, so at(i) cannot run past the shorter table, while the caller goes on with the
// other tables.
template <class Record>
void expectSameTable(const Table<Record> &expected, const Table<Record> &read) {
    ASSERT_EQ(expected.count(), read.count());
    for (int i = 0; i < expected.count(); ++i)
        EXPECT_TRUE(expected.at(i) == read.at(i)) << expected.at(i).name.toStdString();
}

// The lists of ids are compared first, and in order. Only when they are equal does the loop look
// up each id in the read document, so a missing entity is reported there and not by a failed
// lookup.
void expectSameSpace(const Document &expected, const Document &read, SpaceId space) {
    ASSERT_EQ(expected.ids(space), read.ids(space));
    for (const EntityPtr &entity : expected.entities(space))
        EXPECT_TRUE(*entity == read[entity->id])
            << entity->id.text().toStdString() << " kind " << entity->shape.index();
    EXPECT_TRUE(expected.view(space) == read.view(space));
}

void expectSame(const Document &expected, const Document &read) {
    expectSameTable(expected.layers(), read.layers());
    expectSameTable(expected.linetypes(), read.linetypes());
    expectSameTable(expected.textStyles(), read.textStyles());
    expectSameTable(expected.dimensionStyles(), read.dimensionStyles());
    expectSameTable(expected.patterns(), read.patterns());
    expectSameTable(expected.images(), read.images());
    expectSameTable(expected.blocks(), read.blocks());
    expectSameTable(expected.layouts(), read.layouts());
    // The space ids of the expected document are used for both documents, so a reader that
    // numbered the spaces anew would fail here even if their contents were right.
    for (const Block &block : expected.blocks())
        expectSameSpace(expected, read, block.space);
    for (const Layout &layout : expected.layouts())
        expectSameSpace(expected, read, layout.space);
    EXPECT_TRUE(expected.current() == read.current());
    EXPECT_TRUE(expected.properties() == read.properties());
    EXPECT_EQ(expected.activeLayout(), read.activeLayout());
    EXPECT_EQ(expected.activeViewport(), read.activeViewport());
    EXPECT_TRUE(expected.settings() == read.settings());
}

// A function that returns a value cannot use ASSERT, so a failed write is noted by EXPECT and the
// bytes written so far are still returned.
QByteArray written(const Document &document) {
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    EXPECT_TRUE(native::write(document, file));
    return file.data();
}

TEST(Native, BringsBackEverything) {
    sample::Drawing drawing;
    Document &document = drawing.document;
    // The order of drawing, the active layout and the active viewport are all set on purpose:
    // at(1) is the second layout, so a reader that fell back to the first one would be found out.
    document.sendToBack(drawing.entities["hatch"]);
    document.activate(document.layouts().at(1).id);
    document.activateViewport(drawing.entities["viewport"]);
    // Plain and compressed bytes go into the same native::read, which has to tell them apart by
    // itself.
    for (const QByteArray &bytes : {written(document), native::writeCompressed(document)}) {
        const Loaded loaded = native::read(bytes);
        ASSERT_TRUE(loaded);
        EXPECT_TRUE(loaded.messages.empty());
        expectSame(document, *loaded.document);
        // Loading is no edit: it must leave neither a step to undo nor a document that counts as
        // changed.
        EXPECT_FALSE(loaded.document->canUndo());
        EXPECT_FALSE(loaded.document->modified());
    }
}

// Drawings that users have stored must open for ever: these files are never written anew. If this fails, a number in
// fields.h or a place in Shape has changed its meaning. A value that the sample got later is set back here.
struct Stored {
    QString file;
    Document document;
};
std::vector<Stored> storedDrawings() {
    Document switches; // those that a drawing has once look alike in the sample
    switches.changeSettings([](Settings &s) { s.ortho = s.gridSnap = true; });
    return {{"sample.vdml", sample::Drawing().document}, {"switches.vdml", switches}};
}

TEST(Native, OpensWhatWasStoredLongAgo) {
    for (const Stored &stored : storedDrawings()) {
        // TEST_DATA has to be a macro for a string literal, since it is joined to the slash while
        // compiling.
        QFile file(QStringLiteral(TEST_DATA "/") + stored.file);
        ASSERT_TRUE(file.open(QIODevice::ReadOnly)) << stored.file.toStdString();
        const Loaded loaded = native::read(file.readAll());
        ASSERT_TRUE(loaded);
        EXPECT_TRUE(loaded.messages.empty());
        sample::expectSame(sample::describe(stored.document), sample::describe(*loaded.document));
    }
}

// Fields that are always alike could change their numbers unseen.
TEST(Native, StoredDrawingsHaveAnOwnValueInEachField) {
    // One collection takes the values of both drawings before anything is checked, so two fields
    // that look alike in the sample can still differ through the switches.
    sample::FieldsUsed used;
    for (const Stored &stored : storedDrawings())
        sample::describe(stored.document, used);
    for (const auto &[type, fields] : used) {
        // Maps a list of values to the first field that had it. emplace keeps an existing entry,
        // so if fields 3 and 5 of a type had equal lists, 5 would fail and other->second would
        // name 3.
        std::map<QStringList, std::uint32_t> seen;
        for (const auto &[number, values] : fields) {
            EXPECT_TRUE(std::ranges::any_of(values, [](const QString &value) { return !value.isNull(); }))
                << "nothing unusual in " << type << ' ' << number;
            const auto [other, isNew] = seen.emplace(values, number);
            EXPECT_TRUE(isNew) << type << ' ' << number << " is always like " << other->second;
        }
    }
}

TEST(Native, NothingIsWrittenThatTheReaderWouldNotBelieve) {
    Document document;
    // The text must come back whole however strongly it was compressed, and the line that ends at
    // infinity must not lead to a message either.
    const Id id = document.add(Text{.string = QString(5'000'000, u'a')}); // shrinks to a thousandth
    document.add(Line{{0, 0}, {std::numeric_limits<double>::infinity(), 1}});
    const Loaded loaded = native::read(native::writeCompressed(document));
    ASSERT_TRUE(loaded);
    EXPECT_TRUE(loaded.messages.empty());
    EXPECT_EQ((*loaded.document)[id], document[id]);
}

// Ids of records are not stored: references must still find theirs when the tables had gaps.
TEST(Native, KeepsReferencesWhenRecordsWereDeleted) {
    Document document;
    const LayerId gone = document.add(Layer{.name = "A"});
    const LayerId stays = document.add(Layer{.name = "B"});
    // Leaves a gap in front of B, so that its id and its place in the table no longer go together.
    document.remove(gone);
    Linetype late{.name = "Trazos"}; // its code is beyond those that say by layer and by block
    late.id = {950};
    {
        const WithoutUndo loading(document);
        // The id is taken from what add() returns, so the code computed below fits the record
        // whichever id it got.
        late.id = document.add(late);
    }
    Entity entity;
    entity.layer = stays;
    entity.linetype = linetypeOwn + LinetypeCode(late.id.value);
    entity.shape = Line{{0, 0}, {1, 0}};
    const Id id = document.add(entity);
    const Loaded loaded = native::read(written(document));
    ASSERT_TRUE(loaded);
    // The layer is followed to its name and the line type to the first one in the table, because
    // both ids may be others after loading.
    EXPECT_EQ(loaded.document->layers()[(*loaded.document)[id].layer].name, "B");
    EXPECT_EQ((*loaded.document)[id].linetype, linetypeOwn + LinetypeCode(loaded.document->linetypes().at(0).id.value));
}

// What a later version may add: fields anywhere, kinds of entities, whole parts of the drawing. And what older ones had
// in places of their own.
TEST(Native, SkipsWhatItDoesNotKnow) {
    using namespace native;
    // Empty tables are enough for the writer, as nothing written below refers to a record.
    const Tables none;
    Writer writer(none);
    writer.out = head();
    writer.nested(Layouts, [&] {
        writer(1, QString("Model"));
        writer(77, 1.5);
    });
    // Writes one entity by hand. Field 7 holds a thickness and a hyperlink in their older places,
    // 9 and 90 are unknown, and the number of the shape's field says its kind: 16 is read as a
    // Line, while 60 is no kind that the reader knows. Field 2 within the shape is the end of the
    // line.
    const auto entity = [&](Id id, std::uint32_t shape) {
        writer.nested(SpaceEntities, [&] {
            writer(1, id);
            writer.nested(7, [&] {
                writer(2, 2.5);
                writer(3, QString("https://example.org"));
            });
            writer(9, QString("new"));
            writer.nested(shape, [&] { writer(2, Point{3, 4}); });
            writer(90, std::vector<double>{1, 2});
        });
    };
    writer.nested(Spaces, [&] {
        writer(SpaceLayout, true); // place 1
        entity(Id{7}, 16);
        entity(Id{8}, 60);
    });
    writer(99, QString("a new part"));
    const Loaded loaded = native::read(compressed(writer.out));
    ASSERT_TRUE(loaded);
    const EntityPtr line = loaded.document->find(Id{7});
    ASSERT_TRUE(line);
    EXPECT_EQ(line->as<Line>()->end, (Point{3, 4}));
    EXPECT_EQ(line->thickness(), 2.5);
    EXPECT_EQ(line->hyperlink(), "https://example.org");
    EXPECT_FALSE(loaded.document->find(Id{8}));
    // Only the entity of an unknown kind, Id 8, gives a message. The unknown fields and the
    // unknown part 99 are passed over in silence.
    ASSERT_EQ(loaded.messages.size(), 1u);
    EXPECT_EQ(loaded.messages[0].problem, Loaded::Problem::Skipped);
}

TEST(Native, DamagedFilesGiveWhatCanBeReadAndAMessage) {
    const sample::Drawing drawing;
    const QByteArray whole = written(drawing.document);
    // Cuts the file after 0, 97, 194 and so on bytes; even an empty file must give a message.
    for (qsizetype size = 0; size < whole.size(); size += 97) {
        const Loaded loaded = native::read(QByteArrayView(whole).first(size));
        EXPECT_FALSE(loaded.messages.empty()) << size;
    }
    const Loaded half = native::read(QByteArrayView(whole).first(whole.size() / 2));
    ASSERT_TRUE(half);
    // Holds as long as the layers are written within the first half of the file.
    EXPECT_EQ(half.document->layers().count(), drawing.document.layers().count());

    QByteArray changed = whole;
    // A single flipped bit near the end has to be noticed.
    changed[whole.size() - 40] ^= 1;
    EXPECT_FALSE(native::read(changed).messages.empty());
    QByteArray newer = whole;
    // A byte of 100 at this place makes the reader take the file for one of a later version, and
    // that message must come before all others.
    newer[8] = 100;
    EXPECT_EQ(native::read(newer).messages.at(0).problem, Loaded::Problem::TooNew);
}

} // namespace
} // namespace engine::files
