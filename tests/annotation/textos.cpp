// What texts say, and where their lines stand.
#include "propiedades/textos_barra.h"
#include "textos/compone.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Textos, NumbersTakeThePlaceOfTheLastPair) {
    const struct {
        const char *text, *shown;
    } cases[] = {{"Hab. %% dormitorio", "Hab. 7 dormitorio"},
                 {"P%%", "P7"},
                 {"%%%", "%7"},
                 {"Planta %%B", "Planta 7B"},
                 {" A", "7 A"},
                 {"", "7"}};
    for (const auto &c : cases)
        EXPECT_EQ(Numerado({.texto = c.text, .numero = 7}), c.shown);
    EXPECT_EQ(Numerado({.texto = "P%%"}), "P%%");
}

TEST(Textos, CoordinatesTypedAndPicked) {
    const struct {
        const char *typed;
        bool withZ;
        const char *shown;
        Point at;
    } cases[] = {{"3,5; 2", false, "(3.5, 2)", {3.5, 2}},
                 {"3,5; 2", true, "(3.5, 2, 0.0)", {3.5, 2}},
                 {"(1,5; 2; 7)", true, "(1.5, 2, 7)", {1.5, 2, 7}}};
    for (const auto &c : cases) {
        const auto read = LeeCoordenadas(c.typed, c.withZ);
        ASSERT_TRUE(read);
        EXPECT_EQ(read->texto, c.shown);
        EXPECT_EQ(read->punto, c.at);
    }
    EXPECT_FALSE(LeeCoordenadas("3,5", false));
    EXPECT_EQ(TextoCoordenadas({1.23456, 2}, 2, false), "(1.23, 2.00)");
    EXPECT_EQ(TextoCoordenadas({1, 2, 641}, 0, true), "(1, 2, 641)");
}

TEST(Textos, LinesInARectangle) {
    Document d;
    AjustesTexto how{.formato = TextoNuevo(d), .interlineado = 1.5};
    how.formato.height = 0.2;
    const double box = AltoTexto(d, how.formato);
    const auto lines = [&](const QStringList &memo, bool wraps, double width) {
        std::vector<std::pair<QString, double>> all; // and how far below the corner
        for (const Text &text : Lineas(d, memo, wraps, {2, 1}, width, how))
            all.emplace_back(text.string, std::round((1 - text.position.y) * 1e6) / 1e6);
        return all;
    };
    const auto down = [&](double boxes, double heights) {
        return std::round((boxes * box + heights * 0.2) * 1e6) / 1e6;
    };
    using All = std::vector<std::pair<QString, double>>;
    EXPECT_EQ(lines({"A", "", "C"}, false, 9), (All{{"A", down(1, 0)}, {"C", down(1, 3)}}));
    // Paragraphs end at a full stop; each begins below the one before.
    EXPECT_EQ(lines({"Uno", "dos.", "Tres"}, true, 9), (All{{"Unodos.", down(1, 0)}, {"Tres", down(2.5, 0)}}));
    EXPECT_EQ(lines({"Uno dos", ""}, true, 0.5), (All{{"Uno", down(1, 0)}, {"dos", down(2.5, 0)}}));
    EXPECT_TRUE(lines({"", "dos"}, false, 9).empty());
    how.formato.horizontal = HAlign::Right;
    EXPECT_EQ(Lineas(d, {"A"}, false, {2, 1}, 3, how).front().position.x, 5);
}
