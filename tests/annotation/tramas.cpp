// What the dialog of the hatches shows.
#include "tramas/dialogo_tramas.h"

#include <QImage>
#include <QPixmap>
#include <gtest/gtest.h>

using namespace engine;

// The grain of wood takes many rows before it comes again; points are as rare as they are small.
TEST(HatchSample, ShowsStrokesThatCanBeToldApart) {
    HatchPattern wood{.name = "WOOD"}, dots{.name = "DOTS"};
    for (int row = 0; row < 12; ++row)
        wood.rows.push_back({0, {0, row / 12.0}, {0, 1}});
    dots.rows = {{0, {}, {0.03125, 0.0625}, {0, -0.0625}}};
    for (const HatchPattern &pattern : {wood, dots}) {
        Document document;
        document.add(pattern);
        const QImage image = MuestraPatron(document, pattern, QWidget()).toImage();
        int drawn = 0;
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x)
                drawn += qAlpha(image.pixel(x, y)) > 0;
        const double share = double(drawn) / (image.width() * image.height());
        EXPECT_GT(share, 0.01) << pattern.name.toStdString();
        EXPECT_LT(share, 0.5) << pattern.name.toStdString();
    }
}
