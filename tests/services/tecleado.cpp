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
    const Caso everywhere[] = {{"1,5", 1.5},           {"1.5", 1.5},
                               {" 1.5 ", 1.5},         {"1,05", 1.05},
                               {"-0,5", -0.5},         {"+12", 12},
                               {".5", 0.5},            {"0.125", 0.125},
                               {"99999999999", 99999999999.0},
                               {"1.234,56", 1234.56},  {"1,234.56", 1234.56},
                               {"4.470.003,20", 4470003.2},
                               {"4.470.003", 4470003}, {"1 250,50", 1250.5},
                               {"1 250.50", 1250.5},   {"12 500", 12500},
                               {"1,234", 1.234},       {"1\u00a0250", 1250},
                               {"", none},             {"abc", none},
                               {",", none},            {"3,5,2", none},
                               {"1.23,45", none},      {"1 25", none},
                               {"0.125,5", none},      {"1.234.56", none},
                               {"1234.567,8", none},   {"5 m", none},
                               {"1e5", none},          {"--5", none},
                               {"5 1/2", none}};
    reads([](const QString &text) { return LeeNumeroDecimal(text); }, everywhere);
    reads(LeeDinero, everywhere);
    reads([](const QString &text) { return LeeNumeroDecimal(text); }, {{"1.100", 1.1}, {"12.345", 12.345}});
    reads(LeeDinero, {{"1.100", 1100}, {"12.345", 12345}, {"-1.050 €", -1050}, {"1.1", 1.1}, {"1250.125", 1250.125}});
    reads([](const QString &text) { return Leido(LeeEntero(text)); },
          {{"12", 12}, {"2,0", 2}, {"1 250", 1250}, {"2,5", none}, {"1.234", none}, {"99999999999", none}});
}

TEST_F(Tecleado, Lengths) {
    const Caso feet[] = {{"12' 6\"", 150},   {"12'-6\"", 150},    {"12'6-1/2\"", 150.5}, {"12'6-1/2", 150.5},
                         {"-5'3 1/2\"", -63.5}, {"5'3", 63},      {"6''", 6},            {"5 1/2'", 66},
                         {"0.5'", 6},        {"3,5\"", 3.5},      {"3-1/2\"", 3.5},      {"1/2\"", 0.5},
                         {"12", none},       {"5 1/2", none},     {"5'3-1/0\"", none},   {"'", none},
                         {"5.5'6\"", none},  {"12'-", none},      {"6\"5'", none},       {"5' x", none}};
    reads(LeePiesPulgadas, feet);
    for (const int shown : {0, 1, 3, 5}) {
        ajustes.UnidadesDibujo = shown;
        reads(LeeLongitud, {{"10'", 3.048}, {"6\"", 0.1524}, {"5 1/2", none}, {"", none}});
    }
    ajustes.UnidadesDibujo = 0;
    reads(LeeLongitud, {{"4.250 m", 4.25}, {"4,25m", 4.25}, {"425 cm", none}, {"m", none}, {"1.100", 1.1}});
    ajustes.UnidadesDibujo = 1;
    reads(LeeLongitud, {{"425 cm", 4.25}, {"425", 4.25}, {"4.25 m", none}});
    ajustes.UnidadesDibujo = 4; // inches
    reads(LeeLongitud, {{"10", 0.254}});
}

TEST_F(Tecleado, Angles) {
    reads([](const QString &text) { return LeeAngulo(text); }, {{"80,5", 80.5},
                                                                {"17.25°", 17.25},
                                                                {"-90º", -90},
                                                                {"17°18'", 17.3},
                                                                {"-17° 18'", -17.3},
                                                                {"17°18'30", 17 + 18.5 / 60},
                                                                {"17°18'30,6\"", 17 + 18.51 / 60},
                                                                {"17°60'", none},
                                                                {"17°18'60\"", none},
                                                                {"17.5°18'", none},
                                                                {"12'6\"", none},
                                                                {"17 18", none},
                                                                {"5 m", none}});
    EXPECT_DOUBLE_EQ(*LeeAngulo("100", 0.9), 90);
    EXPECT_DOUBLE_EQ(*LeeAngulo("100°", 0.9), 100) << "whatever the user's unit is";
}

TEST_F(Tecleado, Scales) {
    reads(
        [](const QString &text) {
            const std::optional<Razon> ratio = LeeRazon(text);
            return ratio ? Leido(ratio->real / ratio->papel) : std::nullopt;
        },
        {{"1/2", 2},
         {"1:50", 50},
         {"2/100", 50},
         {"1/2.000", 2000},
         {"1/12.50", 12.5},
         {"1/2,5", 2.5},
         {"1/4\"=1'", 48},
         {"1/0", none},
         {"1/2/3", none},
         {"1/", none},
         {"50", none},
         {"1/x", none}});
    reads(LeeFactor, {{"0,5", 0.5}, {"1/2", 0.5}, {"-1", -1}, {"1.500", 1.5}, {"1/2.000", 0.0005}, {"2x", none}});
}

TEST_F(Tecleado, Points) {
    using engine::Point;
    ajustes.UnidadesDibujo = 1; // shown in centimetres, drawn in metres
    const std::pair<const char *, std::optional<Point>> cases[] = {
        {"3;4", Point{3, 4}},
        {"12;15;3", Point{12, 15, 3}},
        {"-1,5; 2.25", Point{-1.5, 2.25}},
        {"430.032,45;4.470.003,20", Point{430032.45, 4470003.2}},
        {"430.032;4.470.003", Point{430032, 4470003}},
        {"430.032;4.470", Point{430.032, 4.47}},
        {"10';12'6\"", Point{3.048, 3.81}},
        {"300 cm;4", Point{3, 4}},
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
