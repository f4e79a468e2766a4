// What rows of the tree and their qualities get by themselves.
#include "casa.h"

#include <gmock/gmock.h>

using namespace medicion;

namespace {

constexpr Lado proyecto = Lado::Proyecto;

// A new fixture is made for each test, so each starts from an unchanged house. The base must be
// declared before the house, which is built in it.
struct Arbol : testing::Test {
    Base base;
    const Casa casa{base};
    template <class T>
    T lee(qint64 id) {
        // Throws when there is no such row, which ends the test instead of going on with an empty
        // one.
        return Lee<T>(base, proyecto, id).value();
    }
    // Saves in a transaction of its own and gives the key of the row. What is stored can differ
    // from what was passed, so tests read the row again with lee().
    template <class T>
    qint64 guarda(qint64 (*save)(Base &, T), T row) {
        qint64 id = 0;
        EXPECT_TRUE(EnTransaccion(base, [&] { id = save(base, row); }));
        return id;
    }
    // A quality without a code is shown by its text in brackets, which keeps private ones apart
    // from those with a code.
    QStringList codigos() {
        QStringList all;
        for (const Calidad &quality : LeeTodo<Calidad>(base, proyecto))
            all += quality.Codigo.isNull() ? "(" + quality.Texto + ")" : quality.Codigo;
        return all;
    }
};

TEST_F(Arbol, HeightsFollowTheLevelAboveWhileTheyAreTheSame) {
    const qint64 room = guarda<Recinto>(GuardaRecinto, {.IdPlanta = casa.planta}); // as high as the floor
    const qint64 face = guarda<Paramento>(GuardaParamento, {.IdRecinto = room, .Lo = 5, .Calidad = "MUR"});
    // This height differs from the room's, so it must stay when the floor changes. The face has no
    // quality either, so it adds nothing to the budget.
    const qint64 own = guarda<Paramento>(GuardaParamento, {.IdRecinto = room, .Lo = 5, .Al = 1});
    const double before = Presupuesto(base);
    Planta floor = lee<Planta>(casa.planta);
    EXPECT_EQ(floor.Al, 3);
    floor.Al = 3.2;
    guarda(GuardaPlanta, floor);
    EXPECT_EQ(lee<Recinto>(room).Al, 3.2);
    EXPECT_EQ(lee<Paramento>(face).Al, 3.2);
    EXPECT_EQ(lee<Paramento>(own).Al, 1);
    EXPECT_EQ(lee<Recinto>(casa.recinto).Al, 2.5);
    EXPECT_NEAR(Presupuesto(base) - before, 2 * 12, 1e-9); // 5.00 × 0.20 at 12 in two houses
    EXPECT_EQ(lee<Planta>(guarda<Planta>(GuardaPlanta, {.IdEdificio = casa.edificio})).Al,
              3.2); // like the last one typed

    // What is compared is the height, to the centimetre, not where it came from.
    for (const double height : {1, 3}) {
        // At 1 the room takes along only the face that was as high as itself. Now the other face,
        // typed as 1, is equal too, so the step to 3 moves both.
        Recinto changed = lee<Recinto>(room);
        changed.Al = height;
        guarda(GuardaRecinto, changed);
    }
    EXPECT_EQ(lee<Paramento>(face).Al, 3);
    EXPECT_EQ(lee<Paramento>(own).Al, 3);
    Recinto nearly = lee<Recinto>(room);
    // 3.204 and the floor's 3.2 are the same to the centimetre, so the room follows the floor down
    // to 2.8.
    nearly.Al = 3.204;
    guarda(GuardaRecinto, nearly);
    floor.Al = 2.8;
    guarda(GuardaPlanta, floor);
    EXPECT_EQ(lee<Recinto>(room).Al, 2.8);

    Recinto changed = lee<Recinto>(room);
    changed.Superficie = -3;
    guarda(GuardaRecinto, changed);
    EXPECT_EQ(lee<Recinto>(room).Superficie, 0);
    // The height for new floors is a global that the saves above changed. It outlives this base,
    // so it is put back for the tests that come after.
    AlturaPlantaDefecto = 3;
}

TEST_F(Arbol, FloorsHaveAnAreaAndWallsAHeight) {
    const qint64 room = guarda<Recinto>(GuardaRecinto, {.IdPlanta = casa.planta, .Superficie = 12.5, .Al = 2.7});
    // Names count without regard to case: floors and ceilings take the area of the room and no
    // height, and other names the height and no area.
    for (const auto &[name, Al, Ax] : {std::tuple{"Suelo", Medida(), Medida(12.5)},
                                       {"TECHO", Medida(), Medida(12.5)},
                                       {"Sur", Medida(2.7), Medida()}}) {
        const Paramento face =
            lee<Paramento>(guarda<Paramento>(GuardaParamento, {.IdRecinto = room, .TextoCorto = name}));
        EXPECT_EQ(face.Al, Al) << name;
        EXPECT_EQ(face.Ax, Ax) << name;
    }
    // A face without a name, here with a height typed, gets the area of the room as well.
    EXPECT_EQ(lee<Paramento>(guarda<Paramento>(GuardaParamento, {.IdRecinto = room, .Al = 1})).Ax, 12.5);

    Paramento floor = lee<Paramento>(guarda<Paramento>(GuardaParamento, {.IdRecinto = room, .TextoCorto = "Suelo"}));
    floor.Lo = floor.La = 5; // what it has stays
    guarda(GuardaParamento, floor);
    EXPECT_EQ(lee<Paramento>(floor.IdParamento).Ax, 12.5);
}

TEST_F(Arbol, CodesOfFacesMakeAndNameQualities) {
    Paramento face = lee<Paramento>(casa.norte);
    // Reads the face again after saving, so that the next code is put on the row as it was stored,
    // with its new quality.
    const auto pone = [&](const char *code) {
        face.Calidad = code;
        guarda(GuardaParamento, face);
        face = lee<Paramento>(casa.norte);
    };
    pone("MUR9"); // nobody else has MUR: it gets the new name and keeps its key
    EXPECT_EQ(codigos(), QStringList({"MUR9", "P1"}));
    EXPECT_NEAR(Presupuesto(base), 583.92, 1e-9);

    // The code is found in spite of the small letters, so no quality is added and the face shows
    // it as MUR9. With two users, the next code typed can't simply rename it.
    const qint64 south =
        guarda<Paramento>(GuardaParamento, {.IdRecinto = casa.recinto, .TextoCorto = "Sur", .Calidad = "mur9"});
    pone("NUEVA"); // now somebody has
    EXPECT_EQ(codigos(), QStringList({"MUR9", "P1", "NUEVA"}));
    EXPECT_EQ(lee<Paramento>(south).Calidad, "MUR9");

    pone(""); // a private one, which goes when there is another
    EXPECT_EQ(codigos(), QStringList({"MUR9", "P1", "NUEVA", "(Ed.1 Pl.1 Rec.1 Norte)"}));
    // The private quality had only this face, so it goes, and the face takes the text of P1.
    pone("p1");
    EXPECT_EQ(codigos(), QStringList({"MUR9", "P1", "NUEVA"}));
    EXPECT_EQ(face.Calidad, "P1");
    EXPECT_EQ(face.Texto, "Puerta");
}

TEST_F(Arbol, QualityWithTheCodeOfAnotherBecomesThatOne) {
    Calidad door = lee<Calidad>(casa.puerta);
    door.Codigo = "mur";
    // Saving gives the key of the quality that already had the code, not that of the door. What
    // pointed to the door now points to the wall's, as the opening shows.
    EnTransaccion(base, [&] { EXPECT_EQ(GuardaCalidad(base, door), casa.muro); });
    EXPECT_EQ(codigos(), QStringList("MUR"));
    EXPECT_EQ(lee<Objeto>(casa.hueco).Calidad, "MUR");
    EXPECT_NEAR(Presupuesto(base), 127.56 * 6, 1e-9); // the door is deducted no more

    Clave key = lee<Clave>(casa.clave);
    // Qualities name their key by its code, so renaming it must reach them. As one still uses it,
    // it can't be deleted.
    key.Codigo = "ENFO";
    EnTransaccion(base, [&] { GuardaClave(base, proyecto, key); });
    EXPECT_EQ(lee<Calidad>(casa.muro).Clave, "ENFO");
    EXPECT_FALSE(SePuedeBorrarClave(base, proyecto, casa.clave));
    // A key saved without a code gets one made from the letter passed.
    EnTransaccion(base, [&] { EXPECT_EQ(lee<Clave>(GuardaClave(base, proyecto, {}, u'M')).Codigo, "M2"); });
}

TEST_F(Arbol, ObjectsOfABlockShareWhatTheLastOneHas) {
    const auto nuevo = [&](const char *code) {
        return lee<Objeto>(
            guarda<Objeto>(GuardaObjeto, {.IdRecinto = casa.recinto, .NombreBloque = "Mesa", .Calidad = code}));
    };
    EXPECT_TRUE(nuevo("").Calidad.isNull());
    nuevo("A");
    nuevo("B");
    EXPECT_EQ(nuevo("").Calidad, "B");
    // A code seen for the first time makes a quality, which has no length because the object had
    // none.
    EXPECT_EQ(lee<Calidad>(*nuevo("C").IdCalidad).Lo, Medida());
}

// What they cost goes by the size of their reference, which is that of the first one.
TEST_F(Arbol, OpeningsComeOffTheirWallAsTheyWereDrawn) {
    // The line needs the id that saving gives the key, and the quality needs its code, so the key
    // is saved first.
    Clave paint{.Codigo = "PIN"};
    EnTransaccion(base, [&] {
        paint.IdClave = GuardaClave(base, proyecto, paint);
        GuardaClaveDesc(base, proyecto, {.IdClave = paint.IdClave, .Referencia = "E01", .HuecosPtje = 100});
        GuardaCalidad(base, {.Codigo = "PAR", .Clave = "PIN"});
    });
    const auto cost = [&](const char *sql, qint64 id) { return Dato<double>(base, proyecto, sql, id); };
    struct Caso {
        const char *code;
        double units, deducted;
    };
    // The second one has another width than its reference; the letter of the third one is no opening's.
    for (const Caso &c : {Caso{"P7", -1, 0.785 * 2.1},
                          {"P7", -2, 2 * 0.985 * 2.1},
                          {"CP", -1, 0.785 * 2.1},
                          {"", -1, 0.785 * 2.1},
                          {"", 1, 0.785 * 2.1}}) {
        // The room is 2.5 high and the face takes that, so its full area is 10 × 2.5 = 25.
        const qint64 face = guarda<Paramento>(GuardaParamento, {.IdRecinto = casa.recinto, .Lo = 10, .Calidad = "PAR"});
        // The units may be negative or positive; both are deducted. Minus two openings of 0.985
        // take off 2 × 0.985 × 2.1, although their reference is 0.785 wide.
        guarda<Objeto>(GuardaObjeto, {.IdParamento = face,
                                      .Unidades = c.units,
                                      .Calidad = c.code,
                                      .Lo = c.units == -2 ? 0.985 : 0.785,
                                      .Al = 2.1});
        EXPECT_NEAR(cost("SELECT PresupCal FROM @Paramentos WHERE IdParamento=?1", face),
                    12 * (25 - Redondeados(c.deducted)), 1e-9)
            << c.code << c.units;
    }
    // The second opening was wider but didn't change the reference, which keeps the width of the
    // first.
    Calidad door = lee<Calidad>(CalidadDe(base, proyecto, "P7"));
    EXPECT_NEAR(door.Lo.value_or(0), 0.785, 1e-9);
    door.Clave = "PIN";
    EnTransaccion(base, [&] { GuardaCalidad(base, door); });
    // Counted by itself, an object goes by its reference: its own 0.985 is passed over, 0.785 is
    // rounded to 0.79, and 0.79 × 2.10 gives 1.66 at 12.
    const qint64 counted =
        guarda<Objeto>(GuardaObjeto, {.IdRecinto = casa.recinto, .Calidad = "P7", .Lo = 0.985, .Al = 2.1});
    EXPECT_NEAR(cost("SELECT Presup FROM @Objetos WHERE IdObjeto=?1", counted), 12 * 1.66, 1e-9); // 0.79 × 2.10
}

} // namespace
