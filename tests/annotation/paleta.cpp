// The palette: its grid, gradients and files.
#include "estilos/paleta.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Paleta, GradientsWalkAlongTheLongerSide) {
    EXPECT_EQ(IndiceCelda({0, 4}), 10);
    EXPECT_EQ(IndiceCelda({23, 9}), 249);
    Palette palette = defaultPalette();
    const auto reds = [&](std::initializer_list<int> indexes) {
        std::vector<int> all;
        for (const int index : indexes)
            all.push_back(palette[index] >> 16);
        return all;
    };
    Degrada(palette, {0, 0}, {3, 0}, 0, 0xFF0000);
    EXPECT_EQ(reds({18, 28, 38, 48}), (std::vector{0, 85, 170, 255}));
    Degrada(palette, {0, 0}, {1, 2}, 0, 0xFA0000);
    EXPECT_EQ(reds({18, 16, 14, 28, 26, 24}), (std::vector{0, 50, 100, 150, 200, 250}));
    Degrada(palette, {1, 0}, {0, 0}, 0, 0xFF0000);
    EXPECT_EQ(reds({28, 18}), (std::vector{0, 255}));
}

TEST(Paleta, FilesComeBack) {
    Palette palette = defaultPalette();
    palette[28] = 0x550000;
    const QByteArray file = FicheroDePaleta(palette);
    ASSERT_EQ(file.size(), 3072);
    EXPECT_EQ(file.mid(336, 12).toHex(), "550000000000000000000000");
    EXPECT_EQ(ListaDePaleta(palette).split('\n')[28], "28 - #550000\r");
    Palette read{};
    LeeFicheroPaleta(file, read);
    EXPECT_EQ(read, palette);
    // Cut short, and with a value that is none.
    Palette rest = defaultPalette();
    LeeFicheroPaleta(QByteArray(12, '\xFF') + QByteArray(5, '\0'), rest);
    EXPECT_EQ(rest[0], 0xFFFFFFu);
    EXPECT_EQ(rest[1], defaultPalette()[1]);
}
