// Drawings as DWG and back.
#include "../describe.h"
#include "../sample_document.h"
#include "strict.h"

#include <QBuffer>
#include <gtest/gtest.h>

namespace engine::files {
namespace {

QByteArray written(const Document &document, auto write) {
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    EXPECT_TRUE(write(document, file, {}));
    return file.data();
}

void expectSame(const Document &a, const Document &b) {
    const QStringList expected = sample::describe(a), read = sample::describe(b);
    ASSERT_EQ(expected.size(), read.size());
    for (qsizetype i = 0; i < expected.size(); ++i)
        EXPECT_EQ(expected[i].toStdString(), read[i].toStdString());
}

TEST(DwgWriting, ReadsTheSameAsDxf) {
    sample::Drawing drawing;
    drawing.document.sendToBack(drawing.entities["hatch"]);
    drawing.document.activate(drawing.document.layouts().id(u"Alzados"));
    const QByteArray file = written(drawing.document, dwg::write);

    const Loaded loaded = readSound(file);
    EXPECT_TRUE(loaded.messages.empty());

    expectSame(*dxf::read(written(drawing.document, dxf::write)).document, *loaded.document);
    expectSame(*loaded.document, *dwg::read(written(*loaded.document, dwg::write)).document);
}

TEST(DwgWriting, DamagedFilesGiveWhatCanBeReadAndAMessage) {
    const sample::Drawing drawing;
    const QByteArray whole = written(drawing.document, dwg::write);
    const auto entities = [](const Loaded &loaded) {
        return loaded ? loaded.document->entities(loaded.document->model()).size() : 0;
    };
    const std::size_t all = entities(dwg::read(whole));

    QByteArray damaged = whole;
    for (qsizetype at = 0x2000; at < 0x2040; ++at)
        damaged[at] = static_cast<char>(damaged[at] ^ 0x55);
    const Loaded mostly = dwg::read(damaged);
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
        const Loaded loaded = dwg::read(QByteArray(c.begin).leftJustified(20, '\0'));
        EXPECT_FALSE(loaded);
        ASSERT_EQ(loaded.messages.size(), 1u);
        EXPECT_EQ(loaded.messages[0].problem, c.problem) << c.begin;
        EXPECT_EQ(loaded.messages[0].detail, c.detail);
    }
}

} // namespace
} // namespace engine::files
