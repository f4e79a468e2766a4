// Drawings as DWG and back.
#include "../describe.h"
#include "../sample_document.h"

#include "files/dwg/container.h"
#include "files/dwg/teller.h"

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
    const QByteArray file = written(drawing.document, dwg::write);

    // Each object ends exactly where its size says, and all check sums are right.
    const dwg::Container container = dwg::openContainer(file);
    EXPECT_EQ(container.damages, 0);
    Loading loading({});
    dwg::Teller teller(container, loading);
    teller.tellAll();
    EXPECT_EQ(teller.misread, 0);
    const Loaded loaded = loading.finish();
    EXPECT_TRUE(loaded.messages.empty());

    expectSame(*dxf::read(written(drawing.document, dxf::write)).document, *loaded.document);
    expectSame(*loaded.document, *dwg::read(written(*loaded.document, dwg::write)).document);
}

} // namespace
} // namespace engine::files
