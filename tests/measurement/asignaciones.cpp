// References that things of the drawing get by what they are and how they are drawn.
#include "asignaciones.h"

#include "cambios.h"

#include <gtest/gtest.h>

using namespace medicion;

namespace {

// The names come as one string and must have three parts between slashes, as each is taken by its
// place. A colour, layer or weight left out stays empty, and the row then fits any.
Asignacion row(const QString &names, const QString &reference, Enlace color = {}, const QString &layer = {},
               Medida weight = {}) {
    const QStringList n = names.split('/');
    return {.Nombre1 = n[0],
            .Nombre2 = n[1],
            .Elemento = n[2],
            .Capa = layer,
            .Color = color,
            .Grueso = weight,
            .Calidad = reference};
}

TEST(Asignaciones, TheRowThatFitsBestGivesTheReference) {
    // The order decides between rows that fit equally well by name but by different attributes.
    constexpr OrdenAtributos usual{Atributo::Color, Atributo::Capa, Atributo::TipoLinea, Atributo::Grosor},
        layerFirst{Atributo::Capa, Atributo::Color, Atributo::TipoLinea, Atributo::Grosor};
    const QString doors = "Carpinterias/Puertas/Puertas", door = "Carpinterias/Puertas/1 hoja";
    const Trazo green{3, 0, 0.25};
    // The order comes last and has a default, so only the case that moves the layer to the front
    // has to give one.
    const struct {
        const char *what;
        std::vector<Asignacion> rows;
        Asignable thing;
        const char *reference;
        OrdenAtributos order = usual;
    } cases[] = {
        {"itself before its kind", {row(doors, "K"), row(door, "D")}, {"Carpinterias", "Puertas", "1 hoja"}, "D"},
        {"its kind", {row(door, "D"), row(doors, "K")}, {"Carpinterias", "Puertas", "2 hojas"}, "K"},
        {"everything", {row("Todos/Todos/Todos", "T")}, {"Carpinterias", "Ventanas", "1.000"}, "T"},
        {"nothing", {row(door, "D")}, {"Carpinterias", "Ventanas", "1.000"}, ""},
        {"a wall's thickness", {}, {"Particiones rectas", "Particiones rectas", "0.115"}, "T-115"},
        {"a colour before any",
         {row(doors, "A"), row(doors, "G", 3)},
         {"Carpinterias", "Puertas", "x", "L", green},
         "G"},
        {"not another colour",
         {row(doors, "R", 1), row(doors, "A")},
         {"Carpinterias", "Puertas", "x", "L", green},
         "A"},
        {"colour before layer",
         {row(doors, "L", {}, "L"), row(doors, "G", 3)},
         {"Carpinterias", "Puertas", "x", "L", green},
         "G"},
        {"unless the user moves it",
         {row(doors, "G", 3), row(doors, "L", {}, "L")},
         {"Carpinterias", "Puertas", "x", "L", green},
         "L",
         layerFirst},
        {"the layer's colour", {row(doors, "G", 3)}, {"Carpinterias", "Puertas", "x", "L", {0, 999, -1}, green}, "G"},
        {"by layer before that",
         {row(doors, "G", 3), row(doors, "B", 0)},
         {"Carpinterias", "Puertas", "x", "L", {0, 999, -1}, green},
         "B"},
        // One that fits in colour but not in layer hides none that fits.
        {"a row that fits in all",
         {row(doors, "M", 3, "M"), row(doors, "L", {}, "L")},
         {"Carpinterias", "Puertas", "x", "L", green},
         "L"},
        {"no reference yet", {row(doors, "", 3), row(doors, "A")}, {"Carpinterias", "Puertas", "x", "L", green}, "A"},
        {"a weight", {row(doors, "W", {}, {}, 0.13)}, {"Carpinterias", "Puertas", "x", "L", {3, 0, 0.13F}}, "W"},
    };
    // An object with colour 0 and a green layer takes a row for 0 first, and one for 3 only if
    // there is none for 0. A row must fit in all it asks for: colour 3 on layer M doesn't fit
    // something on layer L, though its colour does. A row without a reference is passed over for
    // the next. The weight 0.13 is a double in the row and a float in the drawing, so they must
    // match although not exactly equal.
    for (const auto &one : cases)
        EXPECT_EQ(LookupAssignedReference(one.rows, one.order, one.thing), QString(one.reference)) << one.what;
}

TEST(Asignaciones, OneSideGetsThoseOfTheOther) {
    Base base;
    EnTransaccion(base, [&] {
        Escribe(base, Lado::Proyecto, Asignacion{.Elemento = "Puertas", .Color = 3, .Calidad = "P1"});
        Escribe(base, Lado::General, Asignacion{.Calidad = "old"});
        // The side passed is the one that receives. What it had is replaced and not added to,
        // which the size of 1 checks.
        CopiaAsignaciones(base, Lado::General);
    });
    const std::vector<Asignacion> copied = LeeTodo<Asignacion>(base, Lado::General);
    ASSERT_EQ(copied.size(), 1);
    EXPECT_EQ(copied[0].Color, 3);
    // An empty attribute must stay null in the copy and not become an empty text, since null is
    // how a row leaves the layer open.
    EXPECT_TRUE(copied[0].Capa.isNull());
}

} // namespace
