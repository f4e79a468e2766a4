// What rows of the tree and their qualities get by themselves.
#include "casa.h"

#include <gmock/gmock.h>

using namespace medicion;

namespace {

constexpr Lado proyecto = Lado::Proyecto;

struct Arbol : testing::Test {
    Base base;
    const Casa casa{base};
    template <class T>
    T lee(qint64 id) {
        return Lee<T>(base, proyecto, id).value();
    }
    template <class T>
    qint64 guarda(qint64 (*save)(Base &, T), T row) {
        qint64 id = 0;
        EXPECT_TRUE(Haz(base, [&] { id = save(base, row); }));
        return id;
    }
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

    // A height that was typed stays, though the room's was the same for a while, or none.
    for (const Medida &height : {Medida(1), Medida(), Medida(3.1)}) {
        Recinto changed = lee<Recinto>(room);
        changed.Al = height;
        guarda(GuardaRecinto, changed);
    }
    EXPECT_EQ(lee<Paramento>(face).Al, 3.1);
    EXPECT_EQ(lee<Paramento>(own).Al, 1);

    Recinto changed = lee<Recinto>(room);
    changed.Superficie = -3;
    guarda(GuardaRecinto, changed);
    EXPECT_EQ(lee<Recinto>(room).Superficie, 0);
    AlturaPlantaDefecto = 3;
}

TEST_F(Arbol, FloorsHaveAnAreaAndWallsAHeight) {
    const qint64 room = guarda<Recinto>(GuardaRecinto, {.IdPlanta = casa.planta, .Superficie = 12.5, .Al = 2.7});
    for (const auto &[name, Al, Ax] : {std::tuple{"Suelo", Medida(), Medida(12.5)},
                                       {"TECHO", Medida(), Medida(12.5)},
                                       {"Sur", Medida(2.7), Medida()}}) {
        const Paramento face =
            lee<Paramento>(guarda<Paramento>(GuardaParamento, {.IdRecinto = room, .TextoCorto = name}));
        EXPECT_EQ(face.Al, Al) << name;
        EXPECT_EQ(face.Ax, Ax) << name;
    }
    EXPECT_EQ(lee<Paramento>(guarda<Paramento>(GuardaParamento, {.IdRecinto = room, .Al = 1})).Ax, 12.5);

    for (const auto &[name, area] :
         {std::pair{"Suelo", Medida(12.5)}, {"Solado", Medida()}}) { // two sides are an area, whatever it is called
        Paramento face = lee<Paramento>(guarda<Paramento>(GuardaParamento, {.IdRecinto = room, .TextoCorto = name}));
        for (const auto side : {&Paramento::Lo, &Paramento::La}) {
            face.*side = 5;
            guarda(GuardaParamento, face);
            face = lee<Paramento>(face.IdParamento);
        }
        EXPECT_EQ(std::pair(face.Al, face.Ax), std::pair(Medida(), Medida()));
        face.La = {};
        guarda(GuardaParamento, face);
        EXPECT_EQ(lee<Paramento>(face.IdParamento).Ax, area);
    }
}

TEST_F(Arbol, CodesOfFacesMakeAndNameQualities) {
    Paramento face = lee<Paramento>(casa.norte);
    const auto pone = [&](const char *code) {
        face.Calidad = code;
        guarda(GuardaParamento, face);
        face = lee<Paramento>(casa.norte);
    };
    pone("MUR9"); // nobody else has MUR: it gets the new name and keeps its key
    EXPECT_EQ(codigos(), QStringList({"MUR9", "P1"}));
    EXPECT_NEAR(Presupuesto(base), 583.92, 1e-9);

    const qint64 south =
        guarda<Paramento>(GuardaParamento, {.IdRecinto = casa.recinto, .TextoCorto = "Sur", .Calidad = "mur9"});
    pone("NUEVA"); // now somebody has
    EXPECT_EQ(codigos(), QStringList({"MUR9", "P1", "NUEVA"}));
    EXPECT_EQ(lee<Paramento>(south).Calidad, "MUR9");

    pone(""); // a private one, which goes when there is another
    EXPECT_EQ(codigos(), QStringList({"MUR9", "P1", "NUEVA", "(Ed.1 Pl.1 Rec.1 Norte)"}));
    pone("p1");
    EXPECT_EQ(codigos(), QStringList({"MUR9", "P1", "NUEVA"}));
    EXPECT_EQ(face.Calidad, "P1");
    EXPECT_EQ(face.Texto, "Puerta");
}

TEST_F(Arbol, QualityWithTheCodeOfAnotherBecomesThatOne) {
    Calidad door = lee<Calidad>(casa.puerta);
    door.Codigo = "mur";
    Haz(base, [&] { EXPECT_EQ(GuardaCalidad(base, door), casa.muro); });
    EXPECT_EQ(codigos(), QStringList("MUR"));
    EXPECT_EQ(lee<Objeto>(casa.hueco).Calidad, "MUR");
    EXPECT_NEAR(Presupuesto(base), 127.56 * 6, 1e-9); // the door is deducted no more

    Clave key = lee<Clave>(casa.clave);
    key.Codigo = "ENFO";
    Haz(base, [&] { GuardaClave(base, proyecto, key); });
    EXPECT_EQ(lee<Calidad>(casa.muro).Clave, "ENFO");
    EXPECT_FALSE(SePuedeBorrarClave(base, proyecto, casa.clave));
    Haz(base, [&] { EXPECT_EQ(lee<Clave>(GuardaClave(base, proyecto, {}, u'M')).Codigo, "M2"); });
}

TEST_F(Arbol, ObjectsOfABlockShareWhatTheLastOneHas) {
    const auto nuevo = [&](const char *code) {
        return lee<Objeto>(
            guarda<Objeto>(GuardaObjeto, {.IdRecinto = casa.recinto, .NombreBloque = "Mesa", .Calidad = code}));
    };
    EXPECT_TRUE(nuevo("").Calidad.isNull());
    EXPECT_EQ(CalidadBloque(base, "Silla").IdCalidad, Enlace());
    nuevo("A");
    nuevo("B");
    EXPECT_EQ(CalidadBloque(base, "Mesa").Calidad, "B");
    EXPECT_EQ(nuevo("").Calidad, "B");
    EXPECT_EQ(lee<Calidad>(*nuevo("C").IdCalidad).Lo, Medida());

    const Objeto door = lee<Objeto>(
        guarda<Objeto>(GuardaObjeto, {.IdRecinto = casa.recinto, .NombreBloque = "VARKO_PU_12_70_30_725_90"}));
    EXPECT_EQ(lee<Calidad>(*door.IdCalidad).Al, 2.1);
    EXPECT_NEAR(lee<Calidad>(*door.IdCalidad).Lo.value_or(0), 0.785, 1e-9);

    // Older projects name a block as its plan in centimetres did.
    guarda<Objeto>(GuardaObjeto,
                   {.IdRecinto = casa.recinto, .NombreBloque = "VARKO_PU_11_70_30_62500_90", .Calidad = "D"});
    EXPECT_EQ(CalidadBloque(base, "VARKO_PU_11_70_30_625_90").Calidad, "D");
    EXPECT_NEAR(lee<Calidad>(CalidadDe(base, proyecto, "D")).Lo.value_or(0), 0.685, 1e-9);
}

TEST_F(Arbol, OpeningsOfOneReferenceKeepTheirSizes) {
    const auto cost = [&](qint64 id) {
        return Dato<double>(base, proyecto, "SELECT Presup FROM @Objetos WHERE IdObjeto=?1", id);
    };
    qint64 doors[2];
    for (int i : {0, 1})
        doors[i] =
            guarda<Objeto>(GuardaObjeto, {.IdRecinto = casa.recinto,
                                          .NombreBloque = i ? "VARKO_PU_12_70_30_925_90" : "VARKO_PU_12_70_30_725_90"});
    const auto refer = [&](int i, const char *code) {
        Objeto door = lee<Objeto>(doors[i]);
        door.Calidad = code;
        guarda<Objeto>(GuardaObjeto, door);
    };
    refer(0, "PA");
    Calidad quality = lee<Calidad>(*lee<Objeto>(doors[0]).IdCalidad);
    quality.Clave = "ENF";
    Haz(base, [&] { GuardaCalidad(base, quality); });
    refer(1, "PA");
    EXPECT_NEAR(cost(doors[0]), 12 * 1.66, 1e-9);
    EXPECT_NEAR(cost(doors[1]), 12 * 2.08, 1e-9);

    const qint64 typed = guarda<Objeto>(GuardaObjeto, {.IdRecinto = casa.recinto, .Calidad = "PA"});
    EXPECT_EQ(cost(typed), 0);
    EXPECT_EQ(Dato<QString>(base, proyecto, "SELECT FaltaMedida FROM @ObjetosV WHERE IdObjeto=?1", typed), "Long.");

    // Also when two references become one, but not when the user says how large they all are.
    refer(1, "PB");
    quality = lee<Calidad>(*lee<Objeto>(doors[1]).IdCalidad);
    quality.Codigo = "PA";
    Haz(base, [&] { GuardaCalidad(base, quality); });
    EXPECT_NEAR(cost(doors[0]) + cost(doors[1]), 12 * (1.66 + 2.08), 1e-9);
    quality = lee<Calidad>(*lee<Objeto>(doors[1]).IdCalidad);
    quality.Lo = 1;
    Haz(base, [&] { GuardaCalidad(base, quality); });
    refer(1, "PA");
    EXPECT_NEAR(cost(doors[1]), 12 * 2.1, 1e-9);
    quality.Lo = {};
    Haz(base, [&] { GuardaCalidad(base, quality); });
    EXPECT_NEAR(cost(doors[1]), 12 * 2.08, 1e-9);

    // Measured anew, they are as they are drawn now.
    Haz(base, [&] {
        for (const qint64 door : doors)
            Borra<Objeto>(base, proyecto, door);
    });
    const auto drawn = [&](const char *code) {
        return guarda<Objeto>(GuardaObjeto, {.IdRecinto = casa.recinto, .Calidad = code, .Lo = 0.9, .Al = 2.1});
    };
    EXPECT_NEAR(cost(drawn("PA")), 12 * 1.89, 1e-9);

    // A reference that was there before without a size: as drawn, unless the item is counted.
    Haz(base, [&] { GuardaCalidad(base, {.Codigo = "PC", .Clave = "ENF"}); });
    const qint64 prepared = drawn("PC");
    EXPECT_NEAR(cost(prepared), 12 * 1.89, 1e-9);
    Partida item = lee<Partida>(casa.partida);
    item.Unidad = "ud";
    Haz(base, [&] { Escribe(base, proyecto, item); });
    EXPECT_NEAR(cost(prepared), 12, 1e-9);
}

} // namespace
