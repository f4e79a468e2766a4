// Drawings as DWG and back.
#include "../describe.h"
#include "../sample_document.h"
#include "strict.h"

#include "files/dwg/entity_kinds.h"

#include <QBuffer>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <set>

namespace engine::files {
namespace {

// Both ways of writing get the same form here, so that written() can take either of them.
constexpr auto asDwg = [](const Document &document, QIODevice &to) { return dwg::write(document, to); };
constexpr auto asDxf = [](const Document &document, QIODevice &to) { return dxf::write(document, to); };

// A failed write makes the test fail but doesn't stop it: the bytes written so far are still
// returned.
QByteArray written(const Document &document, auto write) {
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    EXPECT_TRUE(write(document, file));
    return file.data();
}

void expectSame(const Document &a, const Document &b) {
    sample::expectSame(sample::describe(a), sample::describe(b));
}

TEST(DwgWriting, ReadsTheSameAsDxf) {
    sample::Drawing drawing;
    drawing.document.sendToBack(drawing.entities["hatch"]);
    drawing.document.activate(drawing.document.layouts().id(u"Alzados"));
    drawing.document.add(Ellipse{{50, 0}, 1, 2, 0, 0, pi / 2}); // from its long axis it ends at 0
    const QByteArray file = written(drawing.document, asDwg);

    const Loaded loaded = readSound(file);
    EXPECT_TRUE(loaded.messages.empty());

    // The sample goes through both formats and the results are compared with each other, not with
    // the sample. What neither format can hold is therefore no difference.
    expectSame(*dxf::read(written(drawing.document, asDxf)).document, *loaded.document);
    // Writing what was read and reading it again must change nothing more.
    expectSame(*loaded.document, *dwg::read(written(*loaded.document, asDwg)).document);
}

// Bodies are kept from DXF files, but these have them in another form.
TEST(DwgWriting, SaysWhatItLeavesOut) {
    const Loaded drawing = dxf::read("0\nSECTION\n2\nENTITIES\n0\nBODY\n8\n0\n100\nAcDbEntity\n100\n"
                                     "AcDbModelerGeometry\n70\n1\n1\n@xnl\n0\nENDSEC\n0\nEOF\n");
    ASSERT_TRUE(drawing);
    const QTemporaryDir folder;
    const Saved saved = save(*drawing.document, folder.filePath("a.dwg"));
    // Leaving out an entity is no failure: the file is saved, and one message names the type that
    // is missing from it.
    ASSERT_TRUE(saved);
    ASSERT_EQ(saved.messages.size(), 1U);
    EXPECT_EQ(saved.messages[0].detail, "BODY");
}

// Programs that are strict refuse a drawing in which one of these leads astray.
TEST(DwgWriting, ReferencesLeadToTheirKind) {
    using namespace dwg;
    sample::Drawing drawing;
    // A polyline of a single point, which must be written with more than one, as is checked below.
    drawing.document.add(Polyline{{{{1, 1}}}});
    const QByteArray file = written(drawing.document, asDwg);
    const Container container = openContainer(file);
    const ObjectStore store(container);
    // The objects come in the order of the store, so an entity may be read before or after its
    // block. This loop just collects owners, blocks and successors, and the chains are followed
    // when all are known.
    std::map<Handle, std::set<Handle>> owned;
    std::map<Handle, BlockObject> blocks;
    std::map<Handle, Handle> next;
    const auto leadsTo = [&](unsigned type, Handle record) { EXPECT_EQ(store.typeOf(record), type); };
    for (const ObjectStore::Entry &entry : store.entries()) {
        SCOPED_TRACE(entry.type);
        FieldReader f = store.open(entry);
        if (entry.type == BlockRecord) {
            ObjectHead head;
            fields(f, head);
            fields(f, blocks[entry.handle]);
        }
        // Types without a name are passed over, except the start and the end of a block, which
        // have the head of an entity too.
        if (nameOf(entry.type).isEmpty() && entry.type != BlockStart && entry.type != BlockEnd) continue;
        EntityHead head;
        fields(f, head);
        next[entry.handle] = head.next;
        leadsTo(LayerRecord, head.layer);
        if (head.linetypeFlag == EntityHead::Given) leadsTo(LinetypeRecord, head.linetype);
        // The owner counts only if the head says that there is one. Entities that tell their space
        // in another way don't get into this map.
        if (head.space == EntityHead::Owned) owned[head.owner].insert(entry.handle);
        // The lambda is compiled for each class of object, and if constexpr keeps the checks that
        // fit the class. Where requires asks for a member, a new class that has it is checked
        // without being named here.
        withObject(entry.type, [&]<class Object>(Object o) {
            fieldsOf(f, o, entry.type);
            if constexpr (std::is_base_of_v<TextObject, Object>) leadsTo(TextStyleRecord, o.style);
            if constexpr (std::is_same_v<DimensionObject, Object>) leadsTo(DimensionStyleRecord, o.style);
            if constexpr (std::is_same_v<ImageObject, Object>) {
                if (entry.type == ImageType) leadsTo(ImageDefinitionType, o.definition);
            }
            if constexpr (std::is_same_v<LightPolyline, Object>) {
                EXPECT_GT(o.points.size(), 1U); // also where the drawing has one
            }
            if constexpr (requires { o.block; }) leadsTo(BlockRecord, o.block);
            if constexpr (requires { o.last; }) {
                if (o.end) leadsTo(SequenceEnd, o.end);
            }
        });
    }
    for (const auto &[record, block] : blocks) {
        leadsTo(BlockStart, block.start);
        leadsTo(BlockEnd, block.end);
        // Start and end belong to the block but are not linked from its first entity, so they are
        // put in beforehand.
        std::set<Handle> chain{block.start, block.end};
        Handle last = 0;
        // insert() fails on a handle that was met before, which ends the walk if the links form a
        // circle. An empty block has first 0, so last stays 0 and must be 0 in the record too.
        for (Handle entity = block.first; entity && chain.insert(entity).second; entity = next[entity])
            last = entity;
        EXPECT_EQ(last, block.last);
        // Where entities name this block as their owner, the chain must hold exactly those: none
        // that is left out and none of another block.
        EXPECT_TRUE(!owned.contains(record) || chain == owned[record]);
    }
}

TEST(DwgWriting, DamagedFilesGiveWhatCanBeReadAndAMessage) {
    const sample::Drawing drawing;
    const QByteArray whole = written(drawing.document, asDwg);
    const auto entities = [](const Loaded &loaded) {
        return loaded ? loaded.document->entities(loaded.document->model()).size() : 0;
    };
    const std::size_t all = entities(dwg::read(whole));

    QByteArray damaged = whole;
    // Changes 64 bytes in a row. An exclusive or with a value other than 0 leaves no byte as it
    // was.
    for (qsizetype at = 0x2000; at < 0x2040; ++at)
        damaged[at] = static_cast<char>(damaged[at] ^ 0x55);
    const Loaded mostly = dwg::read(damaged);
    // A drawing that can't be read counts as 0 entities, so this also demands that there is a
    // document.
    EXPECT_GE(entities(mostly), all - 3);
    ASSERT_FALSE(mostly.messages.empty());
    EXPECT_EQ(mostly.messages[0].problem, Loaded::Problem::Damaged);

    // Cut off: what ties the objects together is at the end.
    const Loaded half = dwg::read(QByteArrayView(whole).first(whole.size() / 2));
    EXPECT_GT(entities(half), all / 4);
    EXPECT_FALSE(half.messages.empty());
}

TEST(DwgWriting, VersionsThatCannotBeReadAreNamed) {
    const struct {
        const char *begin;
        Loaded::Problem problem;
        const char *detail;
    } cases[] = {{"AC1009", Loaded::Problem::TooOld, "R12"},
                 {"AC1012", Loaded::Problem::TooOld, "R13"},
                 {"AC1040", Loaded::Problem::TooNew, "AC1040"},
                 {"%PDF-1", Loaded::Problem::UnknownFormat, "%PDF-1"},
                 {"AC1015", Loaded::Problem::Damaged, ""}};
    for (const auto &c : cases) {
        // Behind the six characters there are just zeros. The version AC1015 is accepted as such,
        // and so it is the missing content that is reported, without a detail.
        const Loaded loaded = dwg::read(QByteArray(c.begin).leftJustified(20, '\0'));
        EXPECT_FALSE(loaded);
        ASSERT_EQ(loaded.messages.size(), 1u);
        EXPECT_EQ(loaded.messages[0].problem, c.problem) << c.begin;
        EXPECT_EQ(loaded.messages[0].detail, c.detail);
    }
}

} // namespace
} // namespace engine::files
