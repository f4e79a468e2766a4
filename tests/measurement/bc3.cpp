// Price bases of others come in every letter set, with whatever their programs wrote.
#include "consultas.h"
#include "escritura.h"
#include "expresion.h"
#include "ficheros.h"
#include "lectura.h"
#include "registros_bc3.h"
#include "tablas.h"

#include <QDir>
#include <QTemporaryDir>
#include <gmock/gmock.h>

using namespace medicion;
using bc3::ModoLectura;

namespace {

// The letter set is judged by the bytes as well as by what ~V declares. The last ~V case declares
// 850, yet F1 and F3 make Cañón only when read as Windows letters. The case before it holds F1
// too, but beside A4 and A2, and there the declared set stands, so F1 becomes ±.
TEST(RegistrosBC3, LettersAndLines) {
    const struct {
        QByteArray bytes;
        QString summary;
    } cases[] = {
        {"~C|A||Ca\xC3\xB1\xC3\xB3n m\xC2\xB2|", "Cañón m²"},          // UTF-8
        {"\xEF\xBB\xBF~C|A||Ca\xC3\xB1\xC3\xB3n|", "Cañón"},           // and its mark
        {"~C|A||Ca\xF1\xF3n \x80|", "Cañón €"},                        // Windows
        {"~C|A||Ca\xA4\xA2n m\xB2|", "Cañón m²"},                      // DOS letters in a Windows file
        {"~V||FIEBDC-3|x||850|\r\n~C|A||\xB5RBOL m\xFD|", "ÁRBOL m²"}, // DOS
        {"~V||FIEBDC-3|x||850|\r\n~C|A||\xA4\xA2 \xF1 \xFD|", "ñó ± ²"},
        {"~V||FIEBDC-3|x||850|\r\n~C|A||Ca\xF1\xF3n|", "Cañón"}, // says so, but isn't
        {"a title\n\n~C|A||one\r\n two\n\n|\n\x1A", "one two"},  // over several lines
        {"~C|A||cut short", "cut short"},
        {"~C|A", ""},
    };
    for (const auto &[bytes, summary] : cases) {
        const auto read = bc3::Lee(bytes);
        ASSERT_FALSE(read.lista.empty()) << bytes.constData();
        // The last record is the one compared because some cases put a ~V before it. Field 1 is
        // the first one after the letter, so the summary of a ~C is field 3. A record that ends
        // earlier, such as ~C|A, gives an empty text for it.
        EXPECT_EQ(read.lista.back().letra, 'C');
        EXPECT_EQ(read.texto(read.lista.back().campo(3)), summary);
    }
    // A tilde at the very end has no letter after it and begins no record. Such input leaves the
    // list empty, so back() may only be called after a check.
    for (const QByteArray &nothing : {QByteArray(), QByteArray("\n\n"), QByteArray(9, '\0'), QByteArray("a letter~")})
        EXPECT_TRUE(bc3::Lee(nothing).lista.empty());
    const QByteArray empty = "~\n~|\n~~||\n~T|A|one\r\ntwo|";
    // Tildes followed by a line end, a bar or another tilde must not swallow the ~T behind them.
    // parrafos keeps the line break as \n, where texto joins the lines with a blank.
    const auto read = bc3::Lee(empty);
    EXPECT_EQ(read.parrafos(read.lista.back().campo(2)), "one\ntwo");
}

TEST(RegistrosBC3, BeginWhereverTheirSignStands) {
    // A tilde inside a text stays text when a digit or a bar follows it, as in "~5 cm ~|". A
    // record may begin after a tab or directly behind the closing bar of the one before, and the
    // last one needs no closing bar.
    const QByteArray file =
        "~C|A||~5 cm ~|\t\r\n note\r\n\t~C|B||one|~C|C||two|\r\n~T|D|more\r\n| left | out\r\n~C|E||cut";
    QStringList texts;
    const auto read = bc3::Lee(file);
    // A ~T carries its text in field 2 and a ~C its summary in field 3, hence the choice by
    // letter.
    for (const bc3::Registro &record : read.lista)
        texts << read.texto(record.campo(1)) + '=' + read.texto(record.campo(record.letra == 'T' ? 2 : 3));
    EXPECT_EQ(texts, QStringList({"A=~5 cm ~", "B=one", "C=two", "D=more", "E=cut"}));
    EXPECT_EQ(read.lista[0].campo(4), ""); // what stands behind a record is none of its fields
}

TEST(RegistrosBC3, Numbers) {
    // An empty or blank field gives no number, while a text that is no number gives 0. These must
    // stay apart, because an empty size and a size of 0 measure differently. A point before a
    // comma parts the thousands: 1.234,5 is 1234.5.
    const std::pair<const char *, Medida> cases[] = {
        {"", {}},  {" ", {}},     {"12.50", 12.5},  {"12,5", 12.5},  {"-2", -2.},        {"1.234,5", 1234.5},
        {"x", 0.}, {" .5 ", 0.5}, {"0.003", 0.003}, {"5E-05", 5e-5}, {"1,2E-05", 1.2e-5}};
    for (const auto &[text, number] : cases)
        EXPECT_EQ(bc3::Numero(text), number) << text;
    // 400 nines are beyond the range of a double, so the result is no number rather than infinity.
    EXPECT_EQ(bc3::Numero(QByteArray(400, '9')), Medida());
}

TEST(RegistrosBC3, Expressions) {
    // The four values stand for a, b, c and d in either case, and p is pi. Powers bind before the
    // sign and from the right: -a^2 is -(2^2) = -4, and 2^3^2 is 2^9 = 512. A division by zero, a
    // plain text or an unfinished expression has no value, which differs from a value of 0.
    const std::pair<const char *, Medida> cases[] = {{"a*b*c*d", 120.},  {"2 * (A + b) ^ 2 - 1,5", 48.5},
                                                     {"-a^2", -4.},      {"2^3^2", 512.},
                                                     {"d/0", {}},        {"p*B", 9.42477796076938},
                                                     {"Muro norte", {}}, {"a b", {}},
                                                     {"(a", {}},         {"", {}},
                                                     {"a*", {}}};
    for (const auto &[text, value] : cases) {
        const Medida found = bc3::Calcula(text, {2, 3, 4, 5});
        // The presence of a value is compared first, as value_or(0) below would make no value look
        // equal to 0.
        ASSERT_EQ(found.has_value(), value.has_value()) << text;
        EXPECT_NEAR(found.value_or(0), value.value_or(0), 1e-12) << text;
    }
    // One call per parenthesis would use up the stack here, so the depth has to be limited. The
    // answer is no value, as for other unfinished expressions.
    EXPECT_EQ(bc3::Calcula(QString(100000, u'('), {}), Medida());
}

TEST(RegistrosBC3, WhatIsWrittenReadsBack) {
    const QString text = "~Cañón | a\\b\n~½ ¿“m²”?";
    // Limpio replaces the signs that divide a file: the tilde becomes a hyphen, and the bar and
    // the backslash become slashes. Left as it was, "~C" within the text would begin a third
    // record and the bar would end the field early.
    const QByteArray file = bc3::Escribe('T', {"A", bc3::Limpio(text)}) + bc3::Escribe('C', {"B"});
    const auto read = bc3::Lee(file);
    ASSERT_EQ(read.lista.size(), 2u);
    EXPECT_EQ(read.parrafos(read.lista[0].campo(2)), "-Cañón / a/b\n-½ ¿“m²”?");
    EXPECT_EQ(read.lista[1].campo(1), "B");
}

// 01# and 02# contain each other, NADA has no ~C, E01 is written e01 in its ~T, and MORTERO is
// measured by its second name M1. The second ~M of E01 stands at the same place as the first. The
// literal is split after \xED because the "a" that follows would be read as another hexadecimal
// digit.
constexpr char Tarifa[] = "~V|Ana|FIEBDC-3/2002\\010120|Precios|\\|ANSI|\r\n"
                          "~K|\\2\\2|\r\n"
                          "~D|Obra##|01#\\\\1\\|\r\n"
                          "~D|01#|02#\\\\1\\E01\\\\3\\|\r\n"
                          "~D|02#|01#\\\\1\\|\r\n" // a ring
                          "~D|E01|MORTERO\\2\\0.003\\%AUX\\\\1\\NADA\\\\1\\|\r\n"
                          "~C|Obra##||Obra|||0|\r\n"
                          "~C| 01# ||Alba\xF1iler\xED"
                          "a|||0|\r\n"
                          "~C|02#||Muros|||0|\r\n"
                          "~C|E01|m2| Enfoscado |12.50\\13|010120|0|\r\n"
                          "~C|MORTERO\\M1|m3|Mortero|80,25||3|\r\n"
                          "~C|%AUX|%|Auxiliares|2||%|\r\n"
                          "~T|e01|Enfoscado\r\nmaestreado|\r\n"
                          "~M|01#\\E01|1\\1|10|\\Norte\\\\\\\\\\"
                          "\\Muro\\2\\3\\\\\\"
                          "\\Hueco\\-1\\1\\\\\\"
                          "\\Largo\\\\5\\\\\\|\r\n"
                          "~M|01#\\E01|1\\1|10|\\Otra vez\\1\\\\\\\\|\r\n"
                          "~M|02#\\M1|1\\2\\1|7.5||\r\n";

// Each test gets its own fixture and so its own base. Several calls of importa within one test
// work on the same base and build on what the earlier ones left there.
struct ImportaBC3 : testing::Test {
    Base base;
    bc3::Leido importa(const QByteArray &bytes, ModoLectura mode = ModoLectura::Todo) {
        return bc3::Importa(base, Lado::General, {.bc3 = bytes, .modo = mode});
    }
    template <class T>
    std::vector<T> todo() {
        return LeeTodo<T>(base, Lado::General);
    }
    // Items are numbered from 1 in the order in which their ~C records arrive, so the tests can
    // name them by plain numbers.
    double total(int item) {
        return Dato<double>(base, Lado::General, "SELECT TotalMedicion FROM @PartidasV WHERE IdPartida=?1", item);
    }
};

TEST_F(ImportaBC3, PriceBaseArrivesWhole) {
    const bc3::Leido read = importa(Tarifa);
    EXPECT_EQ(read.autor, "Ana");
    // The second ~M of E01 is counted here and its line is not added. With it the total of item 1
    // would be 11 instead of 10.
    EXPECT_EQ(read.yaMedidas, 1);
    const auto chapters = todo<Capitulo>();
    // Obra## is the root and holds only a chapter, so it makes no chapter itself and 01# stands at
    // the top.
    ASSERT_EQ(chapters.size(), 2u);
    EXPECT_EQ(chapters[0].Texto, "Albañilería");
    // 02# names 01# among its contents, but 01# already stands above it. Taking that entry too
    // would close a ring in the tree of chapters.
    EXPECT_EQ(chapters[0].IdPadre, 0);
    EXPECT_EQ(chapters[1].IdPadre, chapters[0].IdCapitulo);
    const auto items = todo<Partida>();
    ASSERT_EQ(items.size(), 3u);
    EXPECT_EQ(items[2].Referencia, "%AUX"); // a percentage of what stands before it
    EXPECT_EQ(items[0].IdCapitulo, chapters[0].IdCapitulo);
    EXPECT_EQ(items[0].Precio1, 12.5);
    EXPECT_EQ(items[0].TextoResumido, "Enfoscado");
    EXPECT_EQ(items[0].Texto, "Enfoscado\nmaestreado");
    EXPECT_EQ(items[1].Precio1, 80.25);
    // MORTERO and %AUX remain. NADA is left out because no ~C describes it.
    const auto parts = todo<PartidaDesc>();
    ASSERT_EQ(parts.size(), 2u);
    // The two numbers behind a code are multiplied: 2 × 0.003 = 0.006.
    EXPECT_NEAR(*parts[0].Coeficiente, 0.006, 1e-12);
    // Norte has no number and adds nothing. Largo has a length but no count, which then counts as
    // one and gives 5.
    EXPECT_EQ(total(1), 2 * 3 - 1 + 5);
    EXPECT_EQ(total(2), 7.5); // only a total, for an item by its second name
}

TEST_F(ImportaBC3, SubtotalsAndExpressions) {
    importa(
        "~C|E|m2|x|1|\n~M|E||9|\\Muro 2#2O2Fr$t4X7Zf8NOew3FLOH\\2\\3\\\\\\1\\Subtotal\\6\\\\\\\\3\\a*b/2\\2\\3\\\\\\|");
    // The first line gives 2 × 3 = 6. The line of kind 1 is a subtotal and is not added again, and
    // the line of kind 3 is worked out from its expression: 2 × 3 / 2 = 3.
    EXPECT_EQ(total(1), 6 + 3);
    EXPECT_EQ(todo<PartidaMedi>().front().Texto, "Muro 2"); // without its place in a building model
}

TEST_F(ImportaBC3, SizeOf0IsNoneWhereTheTotalSaysSo) {
    importa("~C|E|m2|x|1|\n~C|F|m2|x|1|\n~M|E||10|\\Muro\\1.00\\5.00\\0.00\\2.00\\|\n"
            "~M|F||10|\\Muro\\1.00\\5.00\\\\2.00\\\\Nada\\1.00\\5.00\\0.00\\\\|");
    EXPECT_EQ(total(1), 10);
    EXPECT_EQ(total(2), 10);
}

TEST_F(ImportaBC3, QuantityMayStandInTheChapterAlone) {
    const QByteArray prices = "~C|01#||Uno|\n~C|E|m2|x|1|\n~C|F|m2|x|1|\n~D|01#|E\\\\3\\F\\2\\3.5\\|\n";
    importa(prices);
    EXPECT_EQ(total(2), 0); // a price base measures nothing
    // One ~M in the file is enough for the quantities of the ~D to count as well. E keeps the 4 of
    // its own ~M instead of the 3 from the chapter, and F, which has no ~M, gets 2 × 3.5 = 7.
    importa(prices + "~M|01#\\E||4||");
    EXPECT_EQ(total(1), 4);
    EXPECT_EQ(total(2), 7);
}

TEST_F(ImportaBC3, ItemsOutsideOfAllChaptersCountToo) {
    importa("~C|CASA##||Casa|\n~C|01#||Muros|\n~C|E|m2|x|2|\n~C|%GG|%|Gastos|13|\n~C|F|m2|y|2|\n"
            "~D|CASA##|01#\\\\1\\E\\\\3\\%GG\\\\0.13\\|\n~M|CASA##\\E|1|3||\n~M|CASA##\\F|2|3||");
    const auto chapters = todo<Capitulo>();
    // Here the root holds E directly, so it becomes a chapter of its own, after 01#. Chapters are
    // compared by position, which makes Casa the second.
    ASSERT_EQ(chapters.size(), 2u);
    EXPECT_EQ(chapters[0].IdPadre, 0);
    EXPECT_EQ(chapters[1].Texto, "Casa");
    EXPECT_EQ(todo<Partida>()[0].IdCapitulo, chapters[1].IdCapitulo);
    // %GG is named by the root as a percentage on the whole, so it arrives as an item but stands
    // in no chapter.
    EXPECT_FALSE(todo<Partida>()[1].IdCapitulo);
    EXPECT_EQ(todo<Partida>()[2].IdCapitulo, chapters[1].IdCapitulo); // only its measurement names it
    EXPECT_EQ(total(1), 3);

    importa("~C|A||x|2|\n~C|B||y|2|\n~D|##|A\\\\1\\B\\\\1\\|"); // the budget has no name
    EXPECT_EQ(todo<Capitulo>().size(), 3u);
    importa("~C|P||x|2|\n~C|Q||y|2|\n~D|P|Q\\\\1\\|\n~M|P\\Q|1|3||"); // a chapter without its mark is an item
    EXPECT_EQ(todo<Partida>().back().IdCapitulo, todo<Capitulo>().back().IdCapitulo);
}

TEST_F(ImportaBC3, RootMayBeNamedWithoutItsMark) {
    // The ~D records say Casa and 01 where the ~C records say CASA## and 01#. Both the case and
    // the missing marks have to be bridged, or E would find no chapter. The repeated ~D must not
    // put 01# below itself or below Casa.
    importa("~C|CASA##||Casa|\n~C|01#||Muros|\n~C|E|m2|x|2|\n~D|Casa|E\\\\3\\01\\\\1\\|\n~D|Casa|01\\\\1\\|");
    EXPECT_EQ(todo<Partida>()[0].IdCapitulo, todo<Capitulo>()[1].IdCapitulo);
    EXPECT_EQ(todo<Capitulo>()[0].IdPadre, 0);
}

TEST_F(ImportaBC3, WhatDoesNotArriveAsItStoodIsNamed) {
    const bc3::Leido read = importa(
        "~C|CASA##||Casa|\n~C|01#||Uno|\n~C|02#||Dos|\n~C|E|m2|x|2|\n~C|F|m2|y|2|\n~C|%GG|%|Gastos|13|\n"
        "~D|CASA##|01#\\\\1\\02#\\\\1\\03#\\\\1\\%GG\\\\0.13\\|\n~D|01#|E\\\\1\\F\\\\1\\|\n~D|02#|E\\\\2\\G\\\\1\\|\n"
        "~D|E|MORTERO\\\\1\\|\n~M|01#\\E||1||\n~M|02#\\E||2||\n~M|02#\\G||1||\n~M|CASA##\\02#||1||\n~M|CASA##\\01||1|"
        "|");
    // 03# and G are named by chapters but have no ~C. MORTERO has none either, yet only the
    // composition of E names it, so it is not reported.
    EXPECT_EQ(read.noEstan, QStringList({"03#", "G"})); // what E is composed of is in its price
    // E stands in 01# and in 02#, while F stands in one chapter only. The item exists once, so
    // both of its measurements come together in it: 1 + 2 = 3.
    ASSERT_EQ(read.enVarios.keys(), QStringList("E"));
    EXPECT_EQ(read.enVarios["E"].size(), 2);
    EXPECT_EQ(total(1), 3);
}

TEST_F(ImportaBC3, NewerFormOfContents) {
    // The newer form leaves field 2 empty and gives four values for each part in field 3, the
    // fourth naming percentages. M1 is MORTERO again, with 2 × 3 = 6. These two parts take the
    // place of the ones that Tarifa gave to E01.
    importa(Tarifa + QByteArray("~D|E01||MORTERO\\\\5\\%AUX;\\M1\\2\\3\\\\|"));
    const auto parts = todo<PartidaDesc>();
    ASSERT_EQ(parts.size(), 2u);
    EXPECT_EQ(parts[0].Coeficiente, 5);
    EXPECT_EQ(parts[1].Coeficiente, 6);
}

TEST_F(ImportaBC3, AgainOnlyWhatTheModeSays) {
    importa(Tarifa);
    const auto lines = todo<PartidaMedi>().size();
    // Reading the same file twice must not double the measuring lines or the parts.
    importa(Tarifa);
    EXPECT_EQ(todo<PartidaMedi>().size(), lines);
    EXPECT_EQ(todo<PartidaDesc>().size(), 2u);
    EXPECT_EQ(todo<Partida>()[0].Texto, "Enfoscado\nmaestreado");
    // An empty ~T counts as a text and clears the old one. The missing ~T of some other item would
    // change nothing.
    importa("~T|E01||");
    EXPECT_EQ(todo<Partida>()[0].Texto, "");

    const QByteArray changed = "~C|E01|kg|Otro|99|||\n~C|E02||Nuevo|1|||\n~C|03#||Nuevo|\n~T|E01|Otro|\n"
                               "~D|03#|E01\\\\1\\E02\\\\1\\|";
    const struct {
        ModoLectura mode;
        double price;
        std::size_t items, chapters;
        const char *summary;
        int chapter; // of the old item; the new one comes into the new one
    } cases[] = {{ModoLectura::SoloNuevos, 12.5, 4, 3, "Enfoscado", 1},
                 {ModoLectura::SoloPrecios, 99, 3, 2, "Enfoscado", 1},
                 {ModoLectura::NuevosYPrecios, 99, 4, 3, "Enfoscado", 1},
                 {ModoLectura::Todo, 99, 4, 3, "Otro", 3}};
    for (const auto &expected : cases) {
        // The change is never confirmed, so it is taken back at the end of each turn. Without it
        // the second mode would already find E02 and 03# in the base.
        const Cambio undone(base);
        importa(changed, expected.mode);
        EXPECT_EQ(todo<Partida>()[0].Precio1, expected.price);
        EXPECT_EQ(todo<Partida>()[0].TextoResumido, expected.summary);
        EXPECT_EQ(todo<Partida>().size(), expected.items);
        EXPECT_EQ(todo<Capitulo>().size(), expected.chapters);
        EXPECT_EQ(todo<Partida>()[0].IdCapitulo, expected.chapter);
        // The fourth item exists only in the modes that add new ones, so its chapter may not be
        // asked for in the others.
        if (expected.items == 4) {
            EXPECT_EQ(todo<Partida>()[3].IdCapitulo, 3);
        }
    }
    // Returning false from the progress function stops the reading. E02 would be a fourth item, so
    // whatever was done before the stop has to be undone.
    bc3::Importa(base, Lado::General, {.bc3 = changed}, [](int step, int) { return step < 1; });
    EXPECT_EQ(todo<Partida>().size(), 3u); // it was stopped
}

// Columns of the key file, from 1
QByteArray lineaBC4(std::initializer_list<std::pair<int, QByteArray>> texts) {
    // A key line has fixed columns and is filled with blanks first. Each text replaces as many
    // bytes as it has itself, so the later columns keep their places as long as no text runs past
    // column 184.
    QByteArray line(184, ' ');
    for (const auto &[column, text] : texts)
        line.replace(column - 1, text.size(), text);
    return line + "\r\n";
}

TEST_F(ImportaBC3, KeysNameTheItems) {
    // The second line has no key code and therefore continues ENF. It is cut after column 120,
    // before its number in column 154, so a short line must read as if blanks followed.
    const QByteArray old = lineaBC4(
                         {{1, "ENF"}, {9, "Enfoscados"}, {89, "e01"}, {149, "  1,5"}, {174, "*+K"}, {179, "1"}}),
                     more = lineaBC4({{89, "NADA"}, {154, "    0"}}).left(120),
                     added = lineaBC4({{1, "SUE"}, {9, "Suelos de ca\xF1\xF3n"}, {89, "MORTERO"}, {180, " 0.30"}});
    bc3::Importa(base, Lado::General, {Tarifa, old + more + "\r\n"});
    const auto keys = todo<Clave>();
    ASSERT_EQ(keys.size(), 1u);
    EXPECT_EQ(keys[0].Texto, "Enfoscados");
    const auto lines = todo<ClaveDesc>();
    // The line for NADA is kept although no such item exists.
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(lines[0].Ud, 1.5);
    EXPECT_EQ(lines[0].Lo, Medida());
    EXPECT_EQ(lines[0].OperadorLo, "+");
    EXPECT_EQ(lines[0].OperadorAl, " ");
    EXPECT_EQ(lines[0].HuecosPtje, 100);
    // The file says e01, but the line stores the reference as the item has it and is tied to that
    // item.
    EXPECT_EQ(Dato<qint64>(base, Lado::General, "SELECT IdPartida FROM @ClavesDesc WHERE Referencia='E01'"),
              todo<Partida>()[0].IdPartida);

    // Another key after an old one is only seen past an empty line, unless all is to be changed.
    const struct {
        ModoLectura mode;
        QByteArray keys;
        std::size_t count, lines;
    } cases[] = {{ModoLectura::SoloNuevos, old + added, 1, 2},
                 {ModoLectura::NuevosYPrecios, old + "\r\n" + added, 2, 3},
                 {ModoLectura::SoloPrecios, added, 1, 2},
                 {ModoLectura::Todo, old + added, 2, 2}};
    for (const auto &expected : cases) {
        const Cambio undone(base);
        bc3::Importa(base, Lado::General, {"~C|E01|", expected.keys, expected.mode});
        EXPECT_EQ(todo<Clave>().size(), expected.count);
        EXPECT_EQ(todo<Clave>()[0].IdClave, keys[0].IdClave); // qualities name it
        EXPECT_EQ(todo<ClaveDesc>().size(), expected.lines);
    }
}

TEST_F(ImportaBC3, ProjectIsWrittenAndReadsBack) {
    bc3::Importa(base, Lado::Proyecto, {Tarifa});
    // This line adds 2 × 3 = 6 to the 10 that Tarifa measured, which gives the 16.00 expected in
    // both the ~D and the ~M. The bar in its text must not end the field when it is written.
    Escribe(base, Lado::Proyecto, PartidaMedi{.IdPartida = 1, .Indice = 9, .Texto = "a|b", .UdCal = 2, .Ax = 3});
    const QByteArray file =
        bc3::Exporta(base, {.proyecto = "Casa", .costes = "3", .anade = true, .fecha = {2026, 2, 1}});
    for (const char *line :
         {"~V||FIEBDC-3/2002\\010226|Varko|\\|ANSI|\r\n", "~C|Proyecto##||Casa||010226||\r\n",
          "~D|Proyecto##|01#\\\\1\\|\r\n", "~C|E01|m2|Enfoscado|12.50||0|\r\n", "~D|01#|E01\\\\16.00\\|\r\n",
          "~M|01\\E01|1\\1\\|16.00|\\Norte\\\\\\\\\\\\Muro\\2.00\\3.00\\\\\\"})
        EXPECT_TRUE(file.contains(line)) << line << file.constData();

    // The file comes from the project and is read into the general side, still empty here, so what
    // is found there can only stem from the file.
    importa(file);
    const auto chapters = todo<Capitulo>();
    ASSERT_EQ(chapters.size(), 2u);
    EXPECT_EQ(chapters[1].IdPadre, chapters[0].IdCapitulo);
    ASSERT_EQ(todo<Partida>().size(), 3u);
    EXPECT_EQ(todo<Partida>()[1].Texto, "Enfoscado\nmaestreado");
    EXPECT_EQ(todo<PartidaDesc>().size(), 2u); // also where they don't come to the item's price
    // Two decimals would turn this coefficient into 0.01, so parts have to be written with more
    // where they need it.
    EXPECT_EQ(todo<PartidaDesc>()[0].Coeficiente, 0.006);
    EXPECT_EQ(total(2), 16);
    EXPECT_EQ(total(3), 7.5);
    EXPECT_EQ(todo<PartidaMedi>().size(), LeeTodo<PartidaMedi>(base, Lado::Proyecto).size());
}

TEST_F(ImportaBC3, ChapterOfWholeEurosKeepsTheLastOne) {
    bc3::Importa(base, Lado::Proyecto,
                 {"~C|01#||Uno|\n~C|A|ud|A|0.70|\n~C|B|ud|B|0.20|\n~C|C|ud|C|0.10|\n~D|01#|A\\\\1\\B\\\\1\\C\\\\1\\|\n"
                  "~M|01#\\A||1||\n~M|01#\\B||1||\n~M|01#\\C||1||\n"});
    // The chapter's price is the sum of its items, each with a quantity of 1. Simply cutting the
    // decimals from a sum just below 1 would write 0.
    EXPECT_TRUE(bc3::Exporta(base, {}).contains("~C|01#||Uno|1||0|")); // 0.7 + 0.2 + 0.1 is less in a computer
}

TEST_F(ImportaBC3, WhatIsWrittenComesToTheSame) {
    // Item 01 differs from chapter 01# only by the mark, and E1 consists of O1 and a percentage
    // without a ~C of its own: 0.5 × 20 = 10, plus 3 % = 10.30.
    bc3::Importa(base, Lado::Proyecto,
                 {"~C|01#||Uno|\n~C|01|m2|Como el capítulo|0.0523|\n~C|O1|h|Oficial|20||1|\n~C|E1|m2|Compuesta|10.30|\n"
                  "~D|01#|01\\\\1\\E1\\\\1\\|\n~D|E1|O1\\\\0.5\\%CI\\\\0.03\\|\n"});
    // The chapter without a code and its two items, one with an empty code, must still be told
    // apart in the file, or they would merge when read back.
    const qint64 chapter = Escribe(base, Lado::Proyecto, Capitulo{.Texto = "Sin código"});
    for (const char *code : {"", "1"})
        Escribe(base, Lado::Proyecto, Partida{.IdCapitulo = chapter, .Referencia = code, .Precio1 = 30, .Precio2 = 31});
    const std::array<Medida, 5> lines[] = {
        {1.25, 0.785, 2.555, {}, 1.05}, {0, 5, {}, {}, {}}, {-1, 0.785, {}, 2.1, {}},
        {3.33, 1.11, 2.22, 3.33, 4.44}, {1, 0, 5, {}, {}},  {6, 4.25, {}, 2.5, 12.35}};
    // O1 stands in no chapter and gets no lines. The others get all six, whose three decimals,
    // empty sizes and zero and negative counts would show a difference in rounding.
    for (const Partida &item : LeeTodo<Partida>(base, Lado::Proyecto))
        if (item.IdCapitulo)
            for (const auto &[Ud, Lo, La, Al, Ax] : lines)
                Escribe(
                    base, Lado::Proyecto,
                    PartidaMedi{
                        .IdPartida = item.IdPartida, .Indice = 1, .UdCal = Ud, .Lo = Lo, .La = La, .Al = Al, .Ax = Ax});

    const QByteArray file = bc3::Exporta(base, {});
    EXPECT_TRUE(file.contains("~C|O1|h|Oficial|20.00||1|"));
    EXPECT_TRUE(file.contains("~D|E1|O1\\\\0.50\\%CI\\\\0.03\\|"));
    EXPECT_TRUE(file.contains("~K|\\2\\2\\2\\2\\4\\4\\2\\EUR"));
    importa(file);
    // Rows are ordered by their amounts because numbers and codes may differ between the two
    // sides. The count at the end rules out that two empty lists pass as equal.
    const auto totals = [&](Lado side) {
        QStringList all;
        for (Consulta row(base, side,
                          "SELECT TotalMedicion, Ppto1 FROM @PartidasV WHERE IdCapitulo>0 ORDER BY Ppto1, 1");
             row.siguienteFila();)
            all += QStringLiteral("%1 %2").arg(row.valor<double>(0), 0, 'f', 2).arg(row.valor<double>(1), 0, 'f', 2);
        return all;
    };
    EXPECT_EQ(totals(Lado::General), totals(Lado::Proyecto));
    EXPECT_EQ(totals(Lado::General).size(), 4);
}

TEST_F(ImportaBC3, PricesAloneMeasureNothing) {
    importa("~C|01#||Uno|\n~C|E1|m2|Muro|10|\n~C|E2|m2|Suelo|20|\n~D|01#|E1\\\\5\\E2\\\\\\|\n"
            "~M|01\\E1|1\\1|5|\\\\5\\\\\\\\|");
    // With SoloPrecios only the price of E1 is taken: neither the ~N nor the ~M of E2 measures
    // anything, and the summary stays Muro.
    importa("~C|E1||Otro|11,5|\n~N|01\\E1|1\\1|7|\\\\7\\\\\\\\|\n~M|E2||3|\\\\3\\\\\\\\|", ModoLectura::SoloPrecios);
    EXPECT_EQ(total(1), 5);
    EXPECT_EQ(total(2), 0);
    EXPECT_EQ(todo<Partida>()[0].Precio1, 11.5);
    EXPECT_EQ(todo<Partida>()[0].TextoResumido, "Muro");
    importa("~C|E4||Nueva|5|\n~M|01\\E4||2|\\\\2\\\\\\\\|"); // only its measurement says where it stands
    EXPECT_EQ(todo<Partida>()[2].IdCapitulo, todo<Capitulo>()[0].IdCapitulo);
}

TEST(ImportaBC3EnFichero, MakesOrReplacesTheFileOnlyWhenThereIsSomethingToRead) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("precios.mdb");
    // A ~V alone, or a ~M for something no ~C describes, counts as nothing to read just like
    // foreign bytes. In these cases the target file must not be made.
    for (const char *nothing : {"no records", "~V|FIEBDC-3/2002|x|", "~M|A||1|", "%PDF-1.4 ~"})
        EXPECT_EQ(bc3::ImportaEnFichero({}, file, {nothing}).registros, 0);
    EXPECT_FALSE(QFile::exists(file));
    EXPECT_TRUE(bc3::ImportaEnFichero({}, file, {"~C|C01#||Only a chapter|0|"}).registros);
    // Without a source file the target is built anew, so the chapter from the line before is gone.
    // The next call starts from the existing file and changes just the price of E01.
    bc3::ImportaEnFichero({}, file, {.bc3 = Tarifa, .modo = ModoLectura::SoloPrecios}); // a new one gets all
    bc3::ImportaEnFichero(file, file, {.bc3 = "~C|E01|||99|", .modo = ModoLectura::SoloPrecios});
    // Nothing else may be left in the folder beside the finished file.
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("precios.mdb"));
    Base base(file);
    ASSERT_EQ(LeeTodo<Partida>(base, Lado::Proyecto).size(), 3u);
    EXPECT_EQ(LeeTodo<Partida>(base, Lado::Proyecto)[0].Precio1, 99);
}

} // namespace
