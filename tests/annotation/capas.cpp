// Whole layers, deleted and copied.
#include "capas/capas_enteras.h"
#include "caras_muro.h"
#include "zonas_texto.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(CapasEnteras, CopiesAreCompleteObjects) {
    Document d;
    const LayerId a = d.add(Layer{.name = "A"}), b = d.add(Layer{.name = "B"});
    const Id face = d.add(Entity{.layer = a, .shape = Line{{0, 0}, {4, 0}}}),
             other = d.add(Entity{.layer = b, .shape = Line{{0, 1}, {4, 1}}}),
             text = d.add(Entity{.layer = a, .shape = Text{.string = "Salón", .height = 0.2}});
    EnlazaCarasMuro(d, face, other);
    ActualizaZonaBorradoTexto(d, text, true);
    const std::size_t before = d.ids(d.model()).size();
    CopiaCapas(d, std::array{a, b}, "C");
    const std::vector<Id> copies = d.all({.layers = {d.layers().id(u"C")}});
    ASSERT_EQ(copies.size(), 4u) << "two faces, a text and its zone";
    for (const Id id : copies)
        if (d[id].kind() != Kind::Insert) {
            EXPECT_TRUE(std::ranges::count(copies, EntidadEnlazada(d, d[id])->id));
        }
    d.undo();
    EXPECT_EQ(d.ids(d.model()).size(), before);
    EXPECT_FALSE(d.layers().find(u"C"));
}

TEST(CapasEnteras, DeletedWhereverTheyAreNamed) {
    Document d;
    const LayerId gone = d.add(Layer{.name = "A"});
    const Entity line{.layer = gone, .shape = Line{{0, 0}, {4, 0}}};
    d.defineBlock("MESA", {}, {line});
    const SpaceId sheet = d.layouts()[d.add(Layout{.name = "Plano"})].space;
    d.add(line);
    d.add(line, sheet);
    const Id viewport = d.add(Viewport{.width = 1, .height = 1, .frozen = std::vector{gone}}, sheet);
    d.change(gone, [](Layer &layer) { layer.frozen = true; });
    BorraCapas(d, std::array{gone});
    EXPECT_FALSE(d.layers().find(gone));
    EXPECT_TRUE(d.ids(d.model()).empty());
    EXPECT_EQ(d.ids(sheet), std::vector{viewport});
    EXPECT_TRUE(d[viewport].as<Viewport>()->frozen->empty());
    EXPECT_EQ(d.entities(d.blocks().find(u"MESA")->space).front()->layer, d.layers().at(0).id);
}
