// Numbers and lengths in the user's units.
#include "unidades.h"
#include "ajustes.h"

#include <QComboBox>
#include <QLineEdit>
#include <gtest/gtest.h>

namespace {

class Unidades : public testing::Test {
protected:
    void en(int real, int shown) { ajustes.UnidadesReales = real, ajustes.UnidadesDibujo = shown; }
    void TearDown() override { ajustes = {}; }
};

} // namespace

TEST_F(Unidades, WritesFeetAndInches) {
    const std::pair<double, const char *> cases[] = {
        {63.5, "5' 3-1/2\""},       {66, "5' 6\""},   {0.25, "0' 0-1/4\""}, {0, "0"},
        {63.999, "5' 3-255/256\""}, {-18, "-1' 6\""}, {-1e-9, "0' 0\""}};
    for (const auto &[inches, text] : cases)
        EXPECT_EQ(TextoPiesPulgadas(inches), text);
}

TEST_F(Unidades, HalvesRoundAwayFromZero) {
    for (const auto &[value, text] :
         {std::pair(3.98 - 0.125, "3.86"), {1.005, "1.01"}, {-1.005, "-1.01"}, {2.675, "2.68"}, {2.67499, "2.67"}})
        EXPECT_EQ(FormatoFijo(value, 2), text);
}

TEST_F(Unidades, LengthsComeBackAsTheyWereTyped) {
    for (int real = 0; real < 6; ++real) {
        en(real, PiesYPulgadas);
        for (int inch = 1; inch <= 600; ++inch)
            ASSERT_EQ(FormateaLongitud(LeeLongitud(TextoPiesPulgadas(inch)).value_or(0)), TextoPiesPulgadas(inch))
                << "real unit " << real;
    }
    en(1, 0);
    EXPECT_EQ(FormateaLongitud(*LeeLongitud("2,5")), "2.500");
}

TEST_F(Unidades, ControlsSayHowTheyShowTheirNumber) {
    en(0, 1);
    QLineEdit edit;
    PonValorControl(&edit, true, 2.5);
    EXPECT_EQ(edit.text(), "250.000");
    EXPECT_EQ(ValorControl(&edit), 2.5);
    edit.setProperty("decimales", 2);
    edit.setText("-3,14159");
    ReformateaNumero(&edit, true);
    EXPECT_EQ(edit.text(), "3.14");
    EXPECT_EQ(ValorControl(&edit), 3.14159) << "to the last digit";
    edit.setText("3,14x");
    ReformateaNumero(&edit);
    EXPECT_EQ(edit.text(), "3,14x") << "for the user to mend";
    EXPECT_FALSE(LeeControl(&edit));
    EXPECT_EQ(ValorControl(&edit), 3.14159) << "the last good one";
    en(0, PiesYPulgadas);
    QComboBox combo;
    combo.setEditable(true);
    combo.setProperty("longitud", true);
    PonValorControl(&combo, true, 1.6002);
    EXPECT_EQ(combo.currentText(), "5' 3\"");
    PonValorControl(&edit, true, 1.6002);
    EXPECT_EQ(edit.text(), "63.00") << "no length";
}

TEST(Angulos, DirectionOfALineWhicheverWayItRuns) {
    const std::pair<double, double> cases[] = {
        {-90, 90}, {180, 0}, {359.5, 179.5}, {179.999999, 0}, {179.99999, 179.99999}, {0, 0}};
    for (const auto &[from, to] : cases)
        EXPECT_DOUBLE_EQ(NormalizaAngulo(from), to);
}
