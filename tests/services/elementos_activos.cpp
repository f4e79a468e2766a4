// Kinds of elements that the user switches off.
#include "elementos_activos.h"
#include "caras_muro.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(ElementosActivos, EveryEntityHasItsKind) {
    Document d;
    const auto insert = [&](const char *block) -> Shape { return Insert{d.defineBlock(block, {}, {}), {}}; };
    const Polyline line{{{{0, 0}}, {{1, 0}}}}, curve{{{{0, 0}}, {{1, 0}}}, false, true};
    const struct {
        Shape shape;
        Clase kind;
        QString tag;
    } cases[] = {
        {Line{}, Clase::Rectas, {}},
        {Line{}, Clase::MurosRectos, etiqueta::Mocheta},
        {Arc{{}, 1, 0, 1}, Clase::MurosCurvos, etiqueta::MuroCurvo},
        {Arc{{}, 1, 0, 1}, Clase::Arcos, {}},
        {Circle{{}, 1, Fill{.kind = Fill::Solid}}, Clase::Tramas, {}},
        {line, Clase::Polilineas, {}},
        {curve, Clase::CurvasPuntos, {}},
        {line, Clase::Poligonos, etiqueta::Poligono},
        {PointMark{}, Clase::Segnales, etiqueta::Segnal},
        {insert("VARKO_PU_HUECO1"), Clase::Puertas, {}},
        {insert("VARKO_HU_1"), Clase::Bloques, {}},
        {insert("Mesa"), Clase::CarpinteriasUsuario, etiqueta::CarpinteriaUsuario},
        {insert("VARKO_ZONAB"), Clase::Textos, {}},
        {Viewport{}, Clase::Ninguna, {}},
    };
    for (const auto &c : cases) {
        Entity entity{.id = {}, .layer = {}, .shape = c.shape};
        if (!c.tag.isEmpty()) entity.editProperties([&](Properties &p) { p.add(c.tag, 0); });
        EXPECT_EQ(ClaseDe(d, entity), c.kind) << "case " << &c - cases;
    }
}

TEST(ElementosActivos, WhatIsOffIsNotFound) {
    Document d;
    const Id circle = d.add(Circle{{0, 0}, 1}), line = d.add(Line{{0, 0}, {1, 0}});
    ElementosActivos active;
    active.activa(Clase::Circulos, false);
    active.activa(Clase::ZonasBorrado, false);
    AplicaElementosActivos(d, active);
    EXPECT_EQ(d.at({1, 0}, 0.01), std::vector{line});
    EXPECT_FALSE(d.settings().masks);
    AplicaElementosActivos(d, {});
    EXPECT_EQ(d.at({0, 1}, 0.01), std::vector{circle});
}
