// What is typed, in each field that asks for it. Nothing: it is refused.
#include "tecleado.h"
#include "ajustes.h"

#include <gtest/gtest.h>

namespace {

class Tecleado : public testing::Test {
protected:
    struct Caso {
        const char *typed;
        Leido value;
    };
    template <class Read, std::size_t n>
    void reads(Read read, const Caso (&cases)[n]) {
        for (const auto &[typed, value] : cases) {
            const Leido found = read(QString::fromUtf8(typed));
            ASSERT_EQ(found.has_value(), value.has_value()) << typed;
            EXPECT_NEAR(found.value_or(0), value.value_or(0), 1e-9) << typed;
        }
    }
    static constexpr std::nullopt_t none = std::nullopt;
    void TearDown() override { ajustes = {}; }
};

} // namespace

TEST_F(Tecleado, Numbers) {
    reads(LeeNumeroDecimal, {{"1,5", 1.5},
                             {"1.5", 1.5},
                             {" 1.5 ", 1.5},
                             {"1,05", 1.05},
                             {"-0,5", -0.5},
                             {"+12", 12},
                             {".5", 0.5},
                             {"5,", 5},
                             {"66.667", 66.667},
                             {"1.100", 1.1},
                             {"99999999999", 99999999999.0},
                             {"", none},
                             {"abc", none},
                             {",", none},
                             {"3,5,2", none},
                             {"1.234,56", none},
                             {"4.470.003", none},
                             {"1 250", none},
                             {"5 m", none},
                             {"1e5", none},
                             {"--5", none},
                             {"1/2", none}});
    reads([](const QString &text) { return Leido(LeeEntero(text)); },
          {{"12", 12}, {"2.7", 2}, {"-3,9", -3}, {"x", none}, {"99999999999", none}});
    reads([](const QString &text) { return LeeNumeroDecimal(SinUnidad(text, "€")); },
          {{"12,50 €", 12.5}, {"12,50", 12.5}, {"12€50", none}});
    reads(LeeAngulo, {{"80,5", 80.5}, {"-17.250°", -17.25}, {"90 º", 90}, {"17°18'", none}, {"17°18", none}});
}

TEST_F(Tecleado, Lengths) {
    reads(LeePiesPulgadas, {{"5'", 60},
                            {"5'3\"", 63},
                            {"5' 3", 63},
                            {"5'3-1/2\"", 63.5},
                            {"5' 3 1/2\"", 63.5},
                            {"-5'3-1/2\"", -63.5},
                            {"12'-6\"", 150},
                            {"5.5'", 66},
                            {"3,5\"", 3.5},
                            {"3-1/2\"", 3.5},
                            {"6''", 6},
                            {"12", none},
                            {"5 1/2", none},
                            {"5'3-1/0\"", none},
                            {"'", none},
                            {"12'-", none},
                            {"6\"5'", none},
                            {"5' x", none}});
    for (const int shown : {0, 1, 3, 5}) {
        ajustes.UnidadesDibujo = shown;
        reads(LeeLongitud, {{"10'", 3.048}, {"6\"", 0.1524}, {"5 1/2", none}, {"", none}});
    }
    ajustes.UnidadesDibujo = 1;
    reads(LeeLongitud, {{"425", 4.25}, {"425 cm", none}});
}

TEST_F(Tecleado, Scales) {
    reads(
        [](const QString &text) {
            const std::optional<Razon> ratio = LeeRazon(text);
            return ratio ? Leido(ratio->real / ratio->papel) : std::nullopt;
        },
        {{"1/50.00", 50},
         {"1:50", 50},
         {"2/100", 50},
         {"1/66.667", 66.667},
         {"1/2,5", 2.5},
         {"1/0", none},
         {"1/2/3", none},
         {"1/", none},
         {"50", none},
         {"1/x", none}});
}

TEST_F(Tecleado, Points) {
    using engine::Point;
    ajustes.UnidadesDibujo = 1; // shown in centimetres, drawn in metres
    const std::pair<const char *, std::optional<Point>> cases[] = {
        {"3;4", Point{3, 4}},
        {"12;15;3", Point{12, 15, 3}},
        {"-1,5; 2.25", Point{-1.5, 2.25}},
        {"430032,45;4470003,20", Point{430032.45, 4470003.2}},
        {"10';12'6\"", Point{3.048, 3.81}},
        {"3;", none},
        {";", none},
        {"3;b", none},
        {"1;2;3;4", none}};
    for (const auto &[typed, point] : cases) {
        const std::optional<Point> found = LeePunto(typed);
        ASSERT_EQ(found.has_value(), point.has_value()) << typed;
        const Point off = found.value_or(Point{}) - point.value_or(Point{});
        EXPECT_LT(std::abs(off.x) + std::abs(off.y) + std::abs(off.z), 1e-6) << typed;
    }
}
