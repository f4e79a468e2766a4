/*
 * Checks how a window of the drawing is laid on paper, then what preview and PDF make of it. The
 * first tests give settings to sheetOf and compare places and scale of the Sheet that comes back,
 * in millimetres with y growing down from the upper edge. The Printed fixture stores such settings
 * in the document's active layout, which preview and writePdf are then given.
 */
#include "render/printing.h"

#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace engine;
using namespace engine::printing;

namespace {

PrintSettings a4(double left, double top, double right, double bottom) {
    PrintSettings settings;
    settings.left = left, settings.top = top, settings.right = right, settings.bottom = bottom;
    settings.paperMm = 10; // 1/100 in metres
    // With 10 mm for a unit, 15 × 20 units become 150 × 200 mm.
    settings.windowTo = {15, 20};
    return settings;
}
void expectAt(const Sheet &sheet, Point drawing, double x, double y) {
    EXPECT_NEAR(sheet.toPaper(drawing).x, x, 1e-9);
    EXPECT_NEAR(sheet.toPaper(drawing).y, y, 1e-9);
}

TEST(Printing, PlacesTheWindowAtTheMargins) {
    const Sheet sheet = sheetOf(a4(10.5, 20, 10, 10), {});
    expectAt(sheet, {0, 20}, 10.5, 20);
    expectAt(sheet, {15, 0}, 160.5, 220);
    EXPECT_EQ(sheet.printed, QRectF(10.5, 20, 150, 200));
}

TEST(Printing, FitsCentresAndTurns) {
    PrintSettings settings = a4(10, 10, 10, 10);
    settings.landscape = settings.fit = settings.centred = true;
    // The height decides: 190 / 20 = 9.5 mm for a unit, while 277 / 15 would be about 18.5.
    Sheet sheet = sheetOf(settings, {}); // 277 × 190 mm are free
    EXPECT_EQ(sheet.paper, QSizeF(297, 210));
    EXPECT_NEAR(sheet.paperMm / sheet.drawingUnits, 9.5, 1e-9);
    expectAt(sheet, {7.5, 10}, 148.5, 105);

    settings.extents = true;
    // 277 units fill the width at 1 mm each; the height of 1 mm is centred in 190, so it begins at
    // 10 + 94.5.
    sheet = sheetOf(settings, Box({100, 100}, {377, 101}));
    EXPECT_NEAR(sheet.paperMm / sheet.drawingUnits, 1, 1e-9);
    expectAt(sheet, {100, 101}, 10, 104.5);
}

TEST(Printing, MarginsAtTheRightCutNothingOff) { // they may be larger than the paper, to push the print there
    EXPECT_EQ(sheetOf(a4(50, 10, 300, 300), {}).printed, QRectF(50, 10, 150, 200));
    // From 100 on, 150 mm would end at 250; the paper ends at 210, so 110 remain.
    EXPECT_EQ(sheetOf(a4(100, 10, 0, 0), {}).printed, QRectF(100, 10, 110, 200));
}

struct Printed : testing::Test {
    Document document;
    LayoutId layout = document.activeLayout();
    Printed() {
        document.add(Line{{1, 10}, {14, 10}});
        document.add(Line{{-5, 5}, {20, 5}}); // goes on beyond the window
        document.change(layout, [](Layout &l) {
            l.print = a4(10, 10, 10, 10);
            l.print.landscape = true;
        });
    }
};

TEST_F(Printed, PreviewShowsTheSheet) {
    // Two pixels for a millimetre and a border of 8 around the sheet, which ink() allows for.
    const QImage image = preview(document, layout, {297 * 2 + 16, 210 * 2 + 16});
    const auto ink = [&](double x, double y) { // mm on the sheet
        for (int near = -1; near <= 1; ++near)
            if (qGray(image.pixel(int(8 + 2 * x), int(8 + 2 * y) + near)) < 100) return true;
        return false;
    };
    EXPECT_TRUE(ink(30, 110));
    EXPECT_TRUE(ink(150, 160));
    // The window ends at 10 + 15 × 10 = 160 mm, so the long line is cut there.
    EXPECT_FALSE(ink(170, 160));
    EXPECT_EQ(image.pixel(200, 20), 0xFFFFFFFF);
    EXPECT_NE(image.pixel(2, 2), 0xFFFFFFFF);
}

TEST_F(Printed, PdfHasThePaperAndLeavesNothingWhenItFails) {
    const QTemporaryDir folder;
    const QString name = folder.filePath(QStringLiteral("plano.pdf"));
    ASSERT_TRUE(writePdf(document, layout, name));
    QFile file(name);
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QByteArray pdf = file.readAll();
    EXPECT_TRUE(pdf.startsWith("%PDF"));
    const QRegularExpressionMatch paper =
        QRegularExpression(R"(/MediaBox \[\S+ \S+ (\S+) (\S+)\])").match(QString::fromLatin1(pdf));
    // PDF measures in points, 72 to an inch of 25.4 mm: 297 mm are about 841.9.
    EXPECT_NEAR(paper.captured(1).toDouble(), 297 / 25.4 * 72, 0.5);
    EXPECT_NEAR(paper.captured(2).toDouble(), 210 / 25.4 * 72, 0.5);
    QString error;
    EXPECT_FALSE(writePdf(document, layout, folder.filePath(QStringLiteral("none/plano.pdf")), &error));
    EXPECT_FALSE(error.isEmpty());
}

} // namespace
