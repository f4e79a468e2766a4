// The rules of the measurement on plain values.
#include "ajuste_precios.h"
#include "figuras.h"
#include "lados.h"
#include "lineas.h"

#include <gmock/gmock.h>

using namespace medicion;
using testing::ElementsAre;

namespace {

TEST(Numeros, RoundToHundredths) {
    // Redondeados takes halves away from zero, Redondeo takes them upwards, so they differ at
    // -2.345. Both let a value count as a half if it lacks next to nothing: 1.0049999 goes up to
    // 1.01, but 1.0049995 stays at 1.00.
    for (const auto &[x, rounded, floored] : {std::tuple{2.345, 2.35, 2.35},
                                              {-2.345, -2.35, -2.34},
                                              {1.0049999, 1.01, 1.01},
                                              {1.0049995, 1.0, 1.0},
                                              {0.0, 0.0, 0.0},
                                              {10.625, 10.63, 10.63}}) {
        EXPECT_DOUBLE_EQ(Redondeados(x), rounded) << x;
        EXPECT_DOUBLE_EQ(Redondeo(x), floored) << x;
    }
    // Empty sizes are left out of the product: -6 × 1.2 × 2.1 = -15.12. Without a count there is
    // no result at all, which is not the same as 0.
    EXPECT_EQ(Parcial(-6, 1.2, {}, 2.1, {}), -15.12);
    EXPECT_EQ(Parcial({}, 1.2, {}, 2.1, {}), Medida());
}

TEST(Numeros, ReadWithCommaOrPoint) {
    // Unlike bc3::Numero, this reader gives 0 for an empty text and does not know points for
    // thousands. The sign has to survive a whole part that is 0 or missing, as in -0,5 and -,25.
    for (const auto &[text, number] : {std::pair{"3,25", 3.25},
                                       {"3.05", 3.05},
                                       {"-0,5", -0.5},
                                       {"-3,5", -3.5},
                                       {"12", 12.0},
                                       {" 7,5", 7.5},
                                       {"", 0.0},
                                       {"1.234,5", 1.5},
                                       {"2,007", 2.007},
                                       {"5,", 5.0},
                                       {",5", 0.5},
                                       {"-,25", -0.25},
                                       {"0.003", 0.003},
                                       {"-", 0.0},
                                       {"  ", 0.0},
                                       {"4 m", 4.0}})
        EXPECT_DOUBLE_EQ(TextToFloat(QString(text)), number) << text;
}

// A wall of 4.25 × 2.50 at a price of 12, measured by one line
Medicion pared(const LineaClave &key, std::vector<Hueco> openings = {}) {
    return CalculaCalidad(1, {.Lo = 4.25, .Al = 2.5}, std::span(&key, 1), openings);
}

TEST(Lineas, OperatorsMakeTheFactors) {
    // 4.25 × 2.5 = 10.625 is rounded to 10.63 before the price is applied: 10.63 × 12 = 127.56.
    // Rounding only the amount would give 127.50.
    const LineaClave plain{.IdPartida = 1, .Precio1 = 12, .La = {u'*', {}}};
    EXPECT_NEAR(pared(plain).Presup, 127.56, 1e-9);
    struct Caso {
        Factor alto;
        Medida al;
        double presup;
    };
    // K in either case sets the height, + adds to it and * multiplies it. K 0.3 gives 4.25 × 0.3 =
    // 1.275, rounded 1.28, and so 15.36. A * without a number drops the height from the product,
    // and an unknown operator makes it 0.
    for (const Caso &c : {Caso{{u'K', 0.3}, 0.3, 15.36},
                          {{u'k', 0.3}, 0.3, 15.36},
                          {{u'+', 0.5}, 3.0, 153},
                          {{u'*', 2}, 5.0, 255},
                          {{u'*', {}}, {}, 51},
                          {{u'?', 1}, 0.0, 0}}) {
        LineaClave key = plain;
        key.Al = c.alto;
        const Medicion result = pared(key);
        EXPECT_EQ(result.lineas.at(0).Al, c.al);
        EXPECT_NEAR(result.Presup, c.presup, 1e-9);
    }
    LineaClave lacking = plain;
    // A key line without an item adds nothing to the amount.
    lacking.IdPartida = 0;
    EXPECT_EQ(pared(lacking).Presup, 0);
}

TEST(Lineas, OpeningsAreDeductedFromTheBandThatIsMeasured) {
    // The last value is how high the opening begins: the door reaches from 0 to 2.1, the windows
    // from 1.0 to 2.0. The counts are negative, so the openings lower the total.
    const Hueco door{7, -1, {.Lo = 1.2, .Al = 2.1}, 0}, window{8, -2, {.Lo = 1.5, .Al = 1.0}, 1.0};
    struct Caso {
        const char *what;
        LineaClave key;
        std::vector<Hueco> openings;
        double presup;
        std::size_t lines;
    };
    // An opening is deducted whole from the area HuecosTotal on, or by HuecosPtje percent if that
    // is given. With both at 0 nothing is deducted. The door has 2.52, so a limit of 2 takes it
    // off and a limit of 3 does not.
    const auto key = [](double from, double smallest, double percent, Factor height = {}) {
        return LineaClave{.IdPartida = 1,
                          .Precio1 = 12,
                          .Al = height,
                          .Inferior = from,
                          .HuecosTotal = smallest,
                          .HuecosPtje = percent};
    };
    // Only the part of an opening inside the measured band counts. From 1.5 to 2.0 the wall has
    // 2.125, rounded 2.13, and the door takes 1.2 × 0.5 = 0.60 of it, which leaves 1.53 × 12 =
    // 18.36.
    for (const Caso &c :
         {Caso{"none", key(0, 0, 0), {door}, 127.56, 1},
          {"large enough", key(0, 2, 0), {door}, 97.32, 2},
          {"too small", key(0, 3, 0), {door}, 127.56, 1},
          {"half of it", key(0, 2, 50), {door}, 112.44, 2},
          {"two at once", key(0, 0, 100), {door, window}, 61.32, 3},
          {"a skirting of one metre ends below the window", key(0, 0, 100, {u'K', 1}), {door, window}, 36.6, 2},
          {"above the door", key(2.2, 0, 100, {u'K', 0.3}), {door}, 15.36, 1},
          {"half a metre from 1.5 on", key(1.5, 0, 100, {u'K', 0.5}), {door}, 18.36, 2}}) {
        const Medicion result = pared(c.key, c.openings);
        EXPECT_NEAR(result.Presup, c.presup, 1e-9) << c.what;
        EXPECT_EQ(result.lineas.size(), c.lines) << c.what;
    }
    // The wall's own line comes first and the openings follow, each with its own number and its
    // negative count.
    const LineaMedicion line = pared(key(0, 2, 0), {door}).lineas.at(1);
    EXPECT_EQ(line.IdObjeto, 7);
    EXPECT_EQ(line.Ud, -1);
    EXPECT_EQ(line.Lo, 1.2);
    EXPECT_EQ(line.Al, 2.1);
}

TEST(AjustaPresup, SpreadsAndThenGoesByCents) {
    struct Caso {
        std::vector<PartidaAjuste> items;
        double wanted;
        std::vector<double> prices;
        double total;
    };
    const std::vector<PartidaAjuste> one{{1, 10, 90, 90}}, two{{1, 20, 20, 20}, {2, 10, 60, 60}};
    // Prices are first scaled by the same factor, then moved by cents. With a quantity of 10 a
    // cent is worth 0.10, so 1000.05 cannot be met and 1000.1 is reached. A negative quantity
    // works the other way round: the price falls to 59.97 to raise the total by 0.03.
    for (const Caso &c : {Caso{one, 1000, {100}, 1000},
                          {one, 1000.05, {100.01}, 1000.1},
                          {two, 1100, {22, 66}, 1100},
                          {two, 1100.3, {22.01, 66.01}, 1100.3},
                          {{{1, 20, 20, 20}, {2, -1, 60, 60}}, 340.03, {20, 59.97}, 340.03}, // a credit
                          {{{1, 0, 5, 5}}, 100, {5}, 0},
                          {{{1, 4, 0, 0}}, 100, {0}, 0}}) {
        // AjustaPresup changes the prices in place, so it works on a copy.
        std::vector<PartidaAjuste> items = c.items;
        AjustaPresup(items, c.wanted);
        double total = 0;
        for (std::size_t i = 0; i < items.size(); ++i) {
            EXPECT_DOUBLE_EQ(items[i].Precio2, c.prices[i]) << c.wanted;
            total += items[i].Ppto2();
        }
        EXPECT_NEAR(total, c.total, 1e-9);
    }
}

engine::Polyline polilinea(std::initializer_list<engine::Vertex> vertices, bool closed = false) {
    engine::Polyline line;
    line.vertices = vertices;
    line.closed = closed;
    return line;
}
// The bulge belongs to the stretch that starts at this vertex, and 0 makes it straight.
engine::Vertex v(double x, double y, double bulge = 0) {
    return {{x, y}, bulge};
}

TEST(LadosRecinto, EachWallIsOneSide) {
    using engine::Shape;
    QStringList sides = LadosRecinto(polilinea({v(0, 0), v(4, 0), v(4, 3), v(0, 3), v(0, 0)}));
    EXPECT_EQ(sides, QStringList({"4.00", "3.00", "4.00", "3.00"}));
    EXPECT_EQ(LadosRecinto(polilinea({v(0, 0), v(4, 0), v(4, 3), v(0, 3)}, true)),
              sides); // closed without the last vertex
    // The first and the last stretch lie on the same wall and have to be joined into 4.00. The
    // order depends on where the line begins, hence the sorting.
    sides =
        LadosRecinto(polilinea({v(1, 0), v(2, 0), v(4, 0), v(4, 3), v(0, 3), v(0, 0), v(1, 0)})); // begins in a side
    sides.sort();
    EXPECT_EQ(sides, QStringList({"3.00", "3.00", "4.00", "4.00"}));
    // A bulge of 1 is a half circle: over a chord of 2 its length is pi, 3.14.
    EXPECT_EQ(LadosRecinto(polilinea({v(0, 0), v(2, 0, 1), v(0, 0)})), QStringList({"2.00", "3.14"}));
    // A bulge is the tangent of a quarter of the arc's angle, so pi / 8 gives a quarter circle.
    const double quarter = std::tan(engine::pi / 8); // each arc counts by itself
    EXPECT_EQ(LadosRecinto(polilinea({v(0, 0), v(2, 0, quarter), v(1, 1, quarter), v(0, 0)})),
              QStringList({"2.00", "1.57", "1.57"}));
    EXPECT_EQ(LadosRecinto(engine::Circle{{0, 0}, 1}), QStringList({"6.28"}));
    EXPECT_EQ(LadosRecinto(*ContornoDeFigura(engine::Circle{{0, 0}, 1})), QStringList({"6.28"})); // as it is picked
    EXPECT_EQ(LadosRecinto(*ContornoDeFigura(engine::Ellipse{{0, 0}, 3, 1})).size(), 1);
    // The second argument asks for the whole outline as one length: 4 + 3 + 4 + 3 = 14.
    EXPECT_EQ(LadosRecinto(polilinea({v(0, 0), v(4, 0), v(4, 3), v(0, 3)}, true), true), QStringList({"14.00"}));
    EXPECT_EQ(LadosRecinto(polilinea({v(0, 0), v(1, 0), v(2, 0), v(0, 0)})).size(), 2); // all in one line: it ends
    EXPECT_EQ(LadosRecinto(engine::Hatch()), QStringList());
}

TEST(Repeticiones, CountsEqualTexts) {
    QStringList groups;
    // Mesa and mesa are counted apart but listed side by side. Lengths are ordered as texts, which
    // puts 10.00 before 3.00.
    for (const Repeticion &r : RepeticionesLista({"Silla", "mesa", "10.00", "Mesa", "3.00", "Silla", "mesa"}))
        groups += r.texto + u'=' + QString::number(r.veces);
    EXPECT_EQ(groups, QStringList({"10.00=1", "3.00=1", "Mesa=1", "mesa=2", "Silla=2"}));
}

} // namespace
