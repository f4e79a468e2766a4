// The lists as a user works with them: cell by cell.
#include "listas.h"
#include "casa.h"
#include "partidas.h"
#include "recalculo.h"

#include <gmock/gmock.h>

using namespace medicion;

namespace {

// Types into the current row, or with `nueva` into a new one.
void teclea(Registros &list, std::initializer_list<std::pair<const char *, QVariant>> cells, bool nueva = true) {
    int row = list.filaActual();
    if (nueva) {
        row = list.rowCount();
        ASSERT_TRUE(list.insertRow(row)) << list.definicion().nombre;
        // The new row has to be the current one, since the lists below show and add what belongs
        // to it.
        list.irAFila(row);
    }
    // In the order given, each cell saved before the next. A field that is filled in from another,
    // as by Clave or Calidad, depends on that order.
    for (const auto &[field, value] : cells)
        ASSERT_TRUE(list.ponValor(row, field, value)) << list.definicion().nombre << ' ' << field;
}

struct Listado : testing::Test {
    // Must stay before the lists, which refer to it and so have to be built later and destroyed
    // earlier.
    Base base;
    Listas l{base};
    QStringList errores;
    Listado() {
        QObject::connect(&base, &Base::error, [this](const QString &text) { errores += text; });
    }
    // No test of this fixture may cause an error message. Where a list refuses something, it does
    // so by returning false alone.
    ~Listado() override { EXPECT_EQ(errores, QStringList()); }
};

TEST_F(Listado, WholeProjectIsTyped) {
    EXPECT_FALSE(l.T_Plantas.insertRow(0)); // below nothing
    // Row 0 shows all the keys and not those of one letter, so the new one is in view whatever it
    // begins with.
    l.P_T_ClavesI.irAFila(0);
    teclea(l.P_T_Capitulos, {{"Referencia", "01"}, {"Texto", "Albañilería"}});
    teclea(l.P_T_Partidas, {{"Referencia", "E01"}, {"Unidad", "m2"}, {"TextoResumido", "Enfoscado"}, {"Precio1", 12}});
    teclea(l.P_T_Claves, {{"Clave", "ENF"}});
    teclea(l.P_T_ClavesDesc, {{"HuecosTotal", 2}, {"Referencia", "E01"}});
    teclea(l.P_T_Calidades, {{"Texto", "Muro"}, {"Calidad", "MUR"}, {"Clave", "ENF"}});
    teclea(l.P_T_Calidades, {{"Calidad", "P1"}, {"Texto", "Puerta"}, {"Lo", 1.2}, {"Al", 2.1}});
    // The rows follow the alphabet behind row 0: 'P' - '@' is 16.
    l.P_T_CalidadesI.irAFila(16);
    ASSERT_EQ(l.P_T_CalidadesI.valor("Letra"), "P");
    teclea(l.P_T_CalidadesI, {{"Huecos", true}}, false);
    teclea(l.T_Edificios, {{"TextoCorto", "Ed.1"}, {"Unidades", 2}});
    teclea(l.T_Plantas, {{"TextoCorto", "Pl.1"}});
    teclea(l.T_Recintos, {{"TextoCorto", "Rec.1"}, {"Unidades", 3}, {"Al", 2.5}});
    teclea(l.T_Paramentos, {{"TextoCorto", "Norte"}, {"Calidad", "MUR"}, {"Lo", 4.25}});
    // Minus one door in the wall: it is taken off the surface and appears as a line of its own.
    teclea(l.T_ObjetosPa, {{"Unidades", -1}, {"Calidad", "P1"}});

    // The wall was given no height and has that of its room.
    EXPECT_EQ(l.T_Paramentos.valor("Al"), 2.5);
    EXPECT_TRUE(l.T_Paramentos.valor("Ax").isNull());
    EXPECT_EQ(l.T_ObjetosPa.valor("Texto"), "Puerta");
    // 4.25 x 2.5 is rounded to 10.63, less 1.2 x 2.1 = 2.52 makes 8.11; at 12, in 2 x 3 rooms,
    // that is 583.92. The lines below are not rounded before they are multiplied, and give 583.56.
    EXPECT_NEAR(l.T_Edificios.valor("Presup").toDouble(), 583.92, 1e-9);
    EXPECT_NEAR(l.P_T_Partidas.valor("Ppto1").toDouble(), 583.56, 1e-9);
    EXPECT_NEAR(l.T_Datos_Generales.valor("Ppto2").toDouble(), 583.56, 1e-9);
    EXPECT_EQ(l.P_T_Capitulos.valor("Ptje1"), 100.0);
    ASSERT_EQ(l.T_PartidasMedi.rowCount(), 2);
    EXPECT_EQ(l.T_PartidasMedi.valor(1, "Texto"), "Ed.1 Pl.1 Rec.1 Norte P1");
    l.P_T_CalidadesI.irAFila(0);
    EXPECT_EQ(l.P_T_Calidades.rowCount(), 2); // no private one is left over
    l.P_T_Calidades.irAFila(0);
    EXPECT_EQ(l.UbicacionCal.valor("Ubicacion"), "Ed.1 Pl.1 Rec.1 Norte");
    // Refused while the wall uses this quality, and next while the chapter holds an item.
    EXPECT_FALSE(l.P_T_Calidades.removeRow(0));
    EXPECT_FALSE(l.P_T_Capitulos.removeRow(0));
}

TEST_F(Listado, AnotherLetterKeepsTheCurrentKey) {
    for (const char *code : {"KA", "KB", "L"})
        EnTransaccion(base, [&] { GuardaClave(base, Lado::Proyecto, {.Codigo = code}); });
    l.P_T_Claves.irAFila(1);
    // KB is among the keys with K and stays current, though KA comes first there. Below L it isn't
    // found, so the list goes to its first row.
    l.P_T_ClavesI.irAFila('K' - '@');
    EXPECT_EQ(l.P_T_Claves.valor("Clave"), "KB");
    l.P_T_ClavesI.irAFila('L' - '@');
    EXPECT_EQ(l.P_T_Claves.valor("Clave"), "L");
}

TEST_F(Listado, RowsKeepTheirPlaceWhileOthersChange) {
    const Casa casa(base);
    EnTransaccion(base, [&] {
        for (const char *name : {"a", "b", "c"})
            GuardaEdificio(base, {.TextoCorto = name});
    });
    l.T_Edificios.irAFila(2);
    const qint64 current = l.T_Edificios.actual();
    // A persistent index follows its row only if the model announces exactly which rows come and
    // go. A reset would make it invalid.
    const QPersistentModelIndex cell = l.T_Edificios.index(2, 0);
    int resets = 0;
    QObject::connect(&l.T_Edificios, &QAbstractItemModel::modelReset, [&] { ++resets; });
    // One row before the current one goes and another comes at the end, so b moves from row 2 to
    // row 1.
    EnTransaccion(base, [&] {
        Borra<Edificio>(base, Lado::Proyecto, casa.edificio);
        GuardaEdificio(base, {.TextoCorto = "d"});
    });
    EXPECT_EQ(l.T_Edificios.actual(), current);
    EXPECT_EQ(l.T_Edificios.filaActual(), 1);
    EXPECT_EQ(cell.row(), 1);
    EXPECT_EQ(resets, 0);
    EXPECT_EQ(l.T_Plantas.rowCount(), 0);
    // With the current row removed, the one that takes its place becomes current.
    ASSERT_TRUE(l.T_Edificios.removeRow(1));
    EXPECT_EQ(l.T_Edificios.valor("TextoCorto"), "c");
}

TEST_F(Listado, WantedBudgetsChangeTheSecondPrices) {
    EnTransaccion(base, [&] {
        const qint64 chapter = Escribe(base, Lado::Proyecto, Capitulo{.Referencia = "01"});
        // 20 x 20 and 10 x 60: a budget of 1000 at first prices. The lines are written directly
        // and belong to no object of the tree.
        for (const auto &[code, price, amount] : {std::tuple{"A", 20.0, 20.0}, {"B", 60.0, 10.0}}) {
            const qint64 item =
                GuardaPartida(base, Lado::Proyecto, {.IdCapitulo = chapter, .Referencia = code, .Precio1 = price});
            Escribe(base, Lado::Proyecto, PartidaMedi{.IdPartida = item, .UdCal = amount});
        }
    });
    const auto prices = [&] {
        return std::pair(l.P_T_Partidas.valor(0, "Precio2").toDouble(), l.P_T_Partidas.valor(1, "Precio2").toDouble());
    };
    // 1100 is 1.1 times 1000, which makes 22 and 66.
    teclea(l.T_Datos_Generales, {{"Ppto2", 1100}}, false);
    EXPECT_EQ(prices(), std::pair(22.0, 66.0));
    // The missing 0.3 is one cent on each price: 20 x 22.01 + 10 x 66.01 = 1100.3.
    teclea(l.P_T_Capitulos, {{"Ppto2", 1100.3}}, false);
    EXPECT_EQ(prices(), std::pair(22.01, 66.01));
    EXPECT_NEAR(l.T_Datos_Generales.valor("Ppto2").toDouble(), 1100.3, 1e-9);
    // Wanted for this item alone: 440 / 20 = 22, and the other keeps its price.
    teclea(l.P_T_Partidas, {{"Ppto2", 440}}, false);
    EXPECT_EQ(prices(), std::pair(22.0, 66.01));
    // An empty cell gives up the wanted budget, and the second prices are the first ones again.
    teclea(l.T_Datos_Generales, {{"Ppto2", QVariant()}}, false);
    EXPECT_EQ(prices(), std::pair(20.0, 60.0));
    teclea(l.P_T_Partidas, {{"Precio1", 21.005}}, false); // not given, the second price follows the first
    EXPECT_EQ(prices(), std::pair(21.01, 60.0));
    // Makes the lines of the tree anew. Were the typed ones lost, the total would not be 20 x
    // 21.01 + 10 x 60 = 1020.2.
    Presupuesto_Completo(base); // typed lines stay
    EXPECT_NEAR(l.T_Datos_Generales.valor("Ppto1").toDouble(), 1020.2, 1e-9);
}

TEST_F(Listado, KeyOfThePriceBaseComesWithItsItemsAndAsksBefore) {
    EnTransaccion(base, [&] {
        constexpr Lado general = Lado::General;
        // Marked as a chapter for projects: the items lie in EF below it, but in the project they
        // come under E.
        const qint64 top =
            Escribe(base, general, Capitulo{.Referencia = "E", .Texto = "Albañilería", .CapituloProyecto = true});
        const qint64 below = Escribe(base, general, Capitulo{.IdPadre = top, .Referencia = "EF"});
        const qint64 key = GuardaClave(base, general, {.Codigo = "ENF", .Texto = "Enfoscado"});
        for (const auto &[code, price] : {std::pair{"E01", Medida(12.345)}, {"E02", Medida()}, {"E03", Medida(3)}}) {
            GuardaPartida(base, general,
                          {.IdCapitulo = below, .Referencia = code, .TextoResumido = "nueva", .Precio1 = price});
            GuardaClaveDesc(base, general, {.IdClave = key, .Referencia = code});
        }
        // Two of the three items exist already, so only these can raise a question.
        GuardaPartida(base, Lado::Proyecto, {.Referencia = "E01", .TextoResumido = "vieja"});
        GuardaPartida(base, Lado::Proyecto, {.Referencia = "E03", .TextoResumido = "vieja"});
    });
    QStringList questions;
    // Writes down whether "all" and "none" were offered, as S and N, and agrees to E01 only.
    l.pregunta = [&](const QString &text, bool all, bool none) {
        questions += text + (all ? " S" : "") + (none ? " N" : "");
        return text.contains("E01") ? Respuesta::Si : Respuesta::No;
    };
    // Typed in small letters, and still found as ENF.
    teclea(l.P_T_Calidades, {{"Clave", "enf"}});
    // E02 is new and needs no question. The last one doesn't offer "all" or "none", as nothing
    // would follow.
    EXPECT_EQ(questions, QStringList({"La partida E01(vieja)\nya está en el proyecto, ¿Reemplazar? S N",
                                      "La partida E03(vieja)\nya está en el proyecto, ¿Reemplazar?"}));
    QStringList items;
    for (const Partida &item : LeeTodo<Partida>(base, Lado::Proyecto))
        items += item.Referencia + ' ' + item.TextoResumido + ' ' + QString::number(item.Precio1.value_or(-1));
    // E01 was replaced in its place, with 12.345 rounded to 12.35. E03 was kept and has no price,
    // shown as -1, and E02 came with 0 for the price it lacked.
    EXPECT_EQ(items, QStringList({"E01 nueva 12.35", "E03 vieja -1", "E02 nueva 0"}));
    ASSERT_EQ(l.P_T_Capitulos.rowCount(), 1);
    EXPECT_EQ(l.P_T_Capitulos.valor("Referencia"), "E");
    // The key is tied to all three items of the project, the kept E03 included.
    EXPECT_EQ(Dato<int>(base, Lado::Proyecto, "SELECT count(*) FROM @ClavesDesc WHERE IdPartida<>0"), 3);

    // Now the key is in the project as well, and is asked about first. A No there ends it without
    // a result or further questions.
    EXPECT_EQ(
        PreguntaClave(base, "ENF", [&](const QString &text, bool, bool) { return questions = {text}, Respuesta::No; }),
        std::nullopt);
    EXPECT_EQ(questions, QStringList("La calidad ENF(Enfoscado)\nya está en el proyecto, ¿Reemplazar?"));
    // One "yes to all" covers the key and its three items.
    const auto all = PreguntaClave(base, "ENF", [&](const QString &, bool, bool) { return Respuesta::SiATodo; });
    EXPECT_EQ(all->partidas.size(), 3);
}

} // namespace
