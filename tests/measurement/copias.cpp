// Copies, moves and order in the tree: budgets and lines follow by themselves.
#include "copias.h"
#include "casa.h"
#include "recintos_tipo.h"

#include <gmock/gmock.h>

using namespace medicion;

namespace {

// Collects the first column of each row in the order the query yields it, so a comparison with a
// list also checks the ORDER BY.
QStringList textos(Base &base, const char *sql) {
    QStringList found;
    for (Consulta query(base, Lado::Proyecto, sql); query.siguienteFila();)
        found += query.valor<QString>(0);
    return found;
}
double importe(Base &base) {
    return Dato<double>(base, Lado::Proyecto, "SELECT Ppto1 FROM @DatosGeneralesV");
}

struct Copias : testing::Test {
    Base base;
    const Casa casa{base};
};

TEST_F(Copias, CopyBringsEverythingBelowAndItsLines) {
    EnTransaccion(base, [&] { Copia(base, Nivel::Edificio, casa.edificio); });
    EXPECT_NEAR(Presupuesto(base), 2 * 583.92, 1e-9);
    EXPECT_NEAR(importe(base), 2 * 583.56, 1e-9);
    // With a target given, the copy goes below it. The floor now holds the room twice, so the
    // first building counts double and its copy once: three times 583.92.
    EnTransaccion(base, [&] { Copia(base, Nivel::Recinto, casa.recinto, casa.planta); });
    EXPECT_NEAR(Presupuesto(base), 3 * 583.92, 1e-9);
    // Only the copied building is left, which shows that it shares nothing with its source. Its
    // wall and its door account for the two lines counted below.
    EnTransaccion(base, [&] { Borra<Edificio>(base, Lado::Proyecto, casa.edificio); });
    EXPECT_NEAR(Presupuesto(base), 583.92, 1e-9);
    EXPECT_EQ(Dato<int>(base, Lado::Proyecto, "SELECT count(*) FROM @PartidasMedi"), 2);
}

TEST_F(Copias, OrderChangesAndNothingElse) {
    // Ids in order of creation: ids[0] is Ed.1 and ids[3] is Ed.4. They stay the same while Orden
    // changes.
    std::vector<qint64> ids{casa.edificio};
    EnTransaccion(base, [&] {
        for (const char *name : {"Ed.2", "Ed.3", "Ed.4"})
            ids.push_back(GuardaEdificio(base, {.TextoCorto = name}));
    });
    constexpr char nombres[] = "SELECT TextoCorto FROM @Edificios ORDER BY Orden";
    // Moved up, Ed.3 takes the place before its target Ed.1. Moved down, as Ed.1 is next, it comes
    // to stand after its target Ed.4.
    EnTransaccion(base, [&] { Reordena(base, Nivel::Edificio, ids[2], ids[0]); });
    EXPECT_EQ(textos(base, nombres), QStringList({"Ed.3", "Ed.1", "Ed.2", "Ed.4"}));
    EnTransaccion(base, [&] { Reordena(base, Nivel::Edificio, ids[0], ids[3]); });
    EXPECT_EQ(textos(base, nombres), QStringList({"Ed.3", "Ed.2", "Ed.4", "Ed.1"}));
    EXPECT_NEAR(Presupuesto(base), 583.92, 1e-9);
    EXPECT_EQ(textos(base, "SELECT Texto FROM @Lineas")[0], "Ed.1 Pl.1 Rec.1 Norte");
}

TEST_F(Copias, WhatMovesTakesItsBudgetAlong) {
    qint64 other = 0;
    EnTransaccion(base, [&] {
        other = GuardaEdificio(base, {.TextoCorto = "Ed.2"});
        Mueve(base, Nivel::Planta, casa.planta, other);
    });
    EXPECT_NEAR(Presupuesto(base), 583.92 / 2, 1e-9); // that one stands once
    // The text of a line is made of the names above it, so it has to be written anew after a move.
    EXPECT_EQ(textos(base, "SELECT Texto FROM @Lineas")[0], "Ed.2 Pl.1 Rec.1 Norte");

    // The door leaves the wall, which is whole then; by itself it costs nothing.
    EnTransaccion(base, [&] { MueveObjeto(base, casa.hueco, Nivel::Planta, casa.planta); });
    // The whole wall is 10.63 m2 at 12, that is 127.56, in three rooms of one building.
    EXPECT_NEAR(Presupuesto(base), 3 * 127.56, 1e-9);
    EnTransaccion(base, [&] { CopiaObjeto(base, casa.hueco, Nivel::Paramento, casa.norte); });
    EXPECT_NEAR(Presupuesto(base), 583.92 / 2, 1e-9);
}

TEST_F(Copias, TypeOfRoomBecomesARoom) {
    qint64 type = 0, room = 0;
    EnTransaccion(base, [&] {
        type = GuardaRecintoTipo(base, {.TextoCorto = "Baño", .CalidadV = "IV-BAN", .CalidadS = "is-tipo"});
        // Neither object nor room has its qualities in the price base yet. Saving them adds the
        // three listed below, and the object without a quality adds none.
        GuardaObjetoTipo(base, {.IdRecinto = type, .Unidades = 2, .Calidad = "LAV"});
        GuardaObjetoTipo(base, {.IdRecinto = type, .Texto = "sin referencia"});
    });
    QStringList qualities;
    for (const Calidad &quality : LeeTodo<Calidad>(base, Lado::General))
        qualities += quality.Codigo + '=' + quality.Texto;
    EXPECT_EQ(qualities, QStringList({"IV-BAN=Paramento vertical Baño", "is-tipo=Suelo Tipo", "LAV="}));

    EnTransaccion(base, [&] { room = CopiaRecintoTipo(base, type, casa.planta); });
    // The type gives no height, and the room made from it gets 3.
    EXPECT_EQ(Lee<Recinto>(base, Lado::Proyecto, room)->Al, 3);
    // The room of the house has id 1, so the condition leaves just the new one. A dash stands for
    // null: the vertical face has a height and no Ax, the floor the reverse.
    EXPECT_EQ(textos(base, "SELECT TextoCorto||' '||Calidad||' '||coalesce(Al,'-')||' '||coalesce(Ax,'-') FROM "
                           "@Paramentos WHERE IdRecinto>1"),
              QStringList({"Vert. IV-BAN 3.0 -", "Suelo is-tipo - 0.0"}));
    // One row only: the object that had a text but no quality isn't taken into the room.
    EXPECT_EQ(textos(base, "SELECT Unidades||Calidad FROM @Objetos WHERE IdRecinto>1"), QStringList("2.0LAV"));
    EnTransaccion(base, [&] {
        // The type has to go first, since its qualities count as used as long as it stands.
        Borra<Recinto>(base, Lado::General, type);
        Borracalidadvacia_G(base);
    });
    EXPECT_EQ(LeeTodo<Calidad>(base, Lado::General).size(), 0);
}

} // namespace
