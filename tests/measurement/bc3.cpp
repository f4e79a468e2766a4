// Price bases of others come in every letter set, with whatever their programs wrote.
#include "escritura.h"
#include "ficheros.h"
#include "lectura.h"
#include "registros_bc3.h"
#include "tablas.h"

#include <QTemporaryDir>
#include <gmock/gmock.h>

using namespace medicion;
using bc3::ModoLectura;

namespace {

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
        {"~V||FIEBDC-3|x||850|\r\n~C|A||Ca\xF1\xF3n|", "Cañón"},       // says so, but isn't
        {"a title\n\n~C|A||one\r\n two\n\n|\n\x1A", "one two"},        // over several lines
        {"~C|A||cut short", "cut short"},
        {"~C|A", ""},
    };
    for (const auto &[bytes, summary] : cases) {
        const auto records = bc3::Lee(bytes);
        ASSERT_FALSE(records.empty()) << bytes.constData();
        EXPECT_EQ(records.back().letra, u'C');
        EXPECT_EQ(records.back().campo(3), summary);
    }
    for (const QByteArray &nothing : {QByteArray(), QByteArray("\n\n"), QByteArray(9, '\0'), QByteArray("a letter~")})
        EXPECT_TRUE(bc3::Lee(nothing).empty());
    EXPECT_EQ(bc3::Lee("~\n~|\n~~||\n~T|A|one\r\ntwo|").back().campo(2), "one\ntwo");
}

TEST(RegistrosBC3, Numbers) {
    const std::pair<const char *, Medida> cases[] = {{"", {}},       {" ", {}},     {"12.50", 12.5},
                                                     {"12,5", 12.5}, {"-2", -2.},   {"1.234,5", 1234.5},
                                                     {"x", 0.},      {" .5 ", 0.5}, {"0.003", 0.003}};
    for (const auto &[text, number] : cases)
        EXPECT_EQ(bc3::Numero(text), number) << text;
    EXPECT_EQ(bc3::Numero(QString(400, '9')), Medida());
}

TEST(RegistrosBC3, WhatIsWrittenReadsBack) {
    const QString text = "~Cañón | a\\b\n~½ ¿“m²”?";
    const auto records = bc3::Lee(bc3::Escribe({u'T', {"A", bc3::Limpio(text)}}) + bc3::Escribe({u'C', {"B"}}));
    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(records[0].campo(2), "-Cañón / a/b\n-½ ¿“m²”?");
    EXPECT_EQ(records[1].campo(1), "B");
}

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

struct ImportaBC3 : testing::Test {
    Base base;
    bc3::Leido importa(const QByteArray &bytes, ModoLectura mode = ModoLectura::Todo) {
        return bc3::Importa(base, Lado::General, bytes, mode);
    }
    template <class T>
    std::vector<T> todo() {
        return LeeTodo<T>(base, Lado::General);
    }
    double total(int item) {
        return Dato<double>(base, Lado::General, "SELECT TotalMedicion FROM @PartidasV WHERE IdPartida=?1", item);
    }
};

TEST_F(ImportaBC3, PriceBaseArrivesWhole) {
    const bc3::Leido read = importa(Tarifa);
    EXPECT_EQ(read.autor, "Ana");
    EXPECT_EQ(read.yaMedidas, 1);
    const auto chapters = todo<Capitulo>();
    ASSERT_EQ(chapters.size(), 2u);
    EXPECT_EQ(chapters[0].Texto, "Albañilería");
    EXPECT_EQ(chapters[0].IdPadre, 0);
    EXPECT_EQ(chapters[1].IdPadre, chapters[0].IdCapitulo);
    const auto items = todo<Partida>();
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0].IdCapitulo, chapters[0].IdCapitulo);
    EXPECT_EQ(items[0].Precio1, 12.5);
    EXPECT_EQ(items[0].TextoResumido, "Enfoscado");
    EXPECT_EQ(items[0].Texto, "Enfoscado\nmaestreado");
    EXPECT_EQ(items[1].Precio1, 80.25);
    const auto parts = todo<PartidaDesc>();
    ASSERT_EQ(parts.size(), 1u);
    EXPECT_NEAR(*parts[0].Coeficiente, 0.006, 1e-12);
    EXPECT_EQ(total(1), 2 * 3 - 1 + 5);
    EXPECT_EQ(total(2), 7.5); // only a total, for an item by its second name
}

TEST_F(ImportaBC3, AgainOnlyWhatTheModeSays) {
    importa(Tarifa);
    EXPECT_EQ(importa(Tarifa).lineas, 0);
    EXPECT_EQ(todo<PartidaDesc>().size(), 1u);

    const QByteArray changed = "~C|E01|kg|Otro|99|||\n~C|E02||Nuevo|1|||\n~C|03#||Nuevo|\n~T|E01|Otro|";
    const struct {
        ModoLectura mode;
        double price;
        std::size_t items, chapters;
        const char *summary;
    } cases[] = {{ModoLectura::SoloNuevos, 12.5, 3, 2, "Enfoscado"},
                 {ModoLectura::SoloPrecios, 99, 2, 2, "Enfoscado"},
                 {ModoLectura::NuevosYPrecios, 99, 3, 2, "Enfoscado"},
                 {ModoLectura::Todo, 99, 3, 3, "Otro"}};
    for (const auto &expected : cases) {
        const Cambio undone(base);
        importa(changed, expected.mode);
        EXPECT_EQ(todo<Partida>()[0].Precio1, expected.price);
        EXPECT_EQ(todo<Partida>()[0].TextoResumido, expected.summary);
        EXPECT_EQ(todo<Partida>().size(), expected.items);
        EXPECT_EQ(todo<Capitulo>().size(), expected.chapters);
    }
}

TEST_F(ImportaBC3, ProjectIsWrittenAndReadsBack) {
    bc3::Importa(base, Lado::Proyecto, Tarifa, ModoLectura::Todo);
    Escribe(base, Lado::Proyecto, PartidaMedi{.IdPartida = 1, .Indice = 9, .Texto = "a|b", .UdCal = 2, .Ax = 3});
    const QByteArray file =
        bc3::Exporta(base, {.proyecto = "Casa", .costes = "3", .anade = true, .fecha = {2026, 2, 1}});
    for (const char *line :
         {"~V||FIEBDC-3/2002\\010226|Varko|\\|ANSI|\r\n", "~C|Proyecto##||Casa||010226||\r\n",
          "~D|Proyecto##|01#\\\\1\\|\r\n", "~C|E01|m2|Enfoscado|12.50||0|\r\n", "~D|01#|E01\\\\16.00\\|\r\n",
          "~D|E01|MORTEROM1\\\\0.006\\|\r\n", "~M|01\\E01|1\\1\\|16.00|\\Norte\\\\\\\\\\\\Muro\\2.00\\3.00\\\\\\"})
        EXPECT_TRUE(file.contains(line)) << line << file.constData();

    importa(file);
    const auto chapters = todo<Capitulo>();
    ASSERT_EQ(chapters.size(), 2u);
    EXPECT_EQ(chapters[1].IdPadre, chapters[0].IdCapitulo);
    ASSERT_EQ(todo<Partida>().size(), 2u);
    EXPECT_EQ(todo<Partida>()[0].Texto, "Enfoscado\nmaestreado");
    EXPECT_EQ(todo<PartidaDesc>().size(), 1u);
    EXPECT_EQ(total(1), 16);
    EXPECT_EQ(total(2), 7.5);
    EXPECT_EQ(todo<PartidaMedi>().size(), LeeTodo<PartidaMedi>(base, Lado::Proyecto).size());
}

TEST(ImportaBC3EnFichero, MakesOrReplacesTheFileOnlyWhenThereIsSomethingToRead) {
    const QTemporaryDir folder;
    const QString file = folder.filePath("precios.mdb");
    EXPECT_EQ(bc3::ImportaEnFichero({}, file, "no records", ModoLectura::Todo).registros, 0);
    EXPECT_FALSE(QFile::exists(file));
    bc3::ImportaEnFichero({}, file, Tarifa, ModoLectura::SoloPrecios); // a new one gets all
    bc3::ImportaEnFichero(file, file, "~C|E01|||99|", ModoLectura::SoloPrecios);
    Base base(file);
    ASSERT_EQ(LeeTodo<Partida>(base, Lado::Proyecto).size(), 2u);
    EXPECT_EQ(LeeTodo<Partida>(base, Lado::Proyecto)[0].Precio1, 99);
}

} // namespace
