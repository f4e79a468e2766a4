// Texts that hide what lies below them, and texts of fixed height.
#include "alturas_fijas.h"
#include "caras_muro.h"
#include "zonas_texto.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {
Text words(double rotation) {
    return {.string = "Salón", .position = {3, 2}, .height = 0.2, .rotation = rotation};
}
} // namespace

TEST(ZonasTexto, CoverTheTextAndFollowIt) {
    Document d;
    const Id text = d.add(words(0.5));
    ActualizaZonaBorradoTexto(d, text, true);
    const EntityPtr zone = EntidadEnlazada(d, d[text]);
    ASSERT_TRUE(zone);
    EXPECT_GT(d.box(*zone).min.x, 2);
    const Box before = d.box(*zone), drawn = d.box(d[text]);
    EXPECT_NEAR(before.min.x, drawn.min.x, 1e-6);
    EXPECT_NEAR(before.max.y, drawn.max.y, 1e-6);
    EXPECT_EQ(d.ids(d.model()), (std::vector{zone->id, text})); // the text above

    d.change(text, [](Entity &e) { e.as<Text>()->height = 0.4; });
    ActualizaZonaBorradoTexto(d, text, true);
    EXPECT_EQ(EntidadEnlazada(d, d[text])->id, zone->id);
    EXPECT_NEAR(d[zone->id].as<Insert>()->yScale, 2 * zone->as<Insert>()->yScale, 1e-6);

    ActualizaZonaBorradoTexto(d, text, false);
    EXPECT_EQ(d.ids(d.model()), std::vector{text});
    EXPECT_FALSE(d[text].properties().has(etiqueta::ZonaBorrado));
}

TEST(AlturasFijas, SwitchedOffAndOnAgain) {
    Document d;
    const Id text = d.add(words(0)), other = d.add(words(0));
    const auto state = [&] {
        const Property *kept = d[text].properties().find(etiqueta::AlturaFija);
        return std::pair(d[text].as<Text>()->fixedHeight, kept ? kept->text() : QString());
    };
    ActualizaZonaBorradoTexto(d, text, true);
    AsignaAlturaFija(d, std::array{text}, 2.5);
    EXPECT_EQ(state(), std::pair(-250, QString()));
    EXPECT_EQ(d.ids(d.model()).size(), 2u); // no zone any more
    GuardaAlturasFijas(d);
    EXPECT_EQ(state(), std::pair(-250, QString("A-250")));
    DesactivaAlturasFijas(d);
    EXPECT_EQ(state(), std::pair(0, QString("D-250")));
    RecuperaAlturasFijas(d); // as after opening
    EXPECT_EQ(state(), std::pair(0, QString("D-250")));
    d.change(other,
             [](Entity &e) { e.editProperties([](Properties &p) { p.add(etiqueta::AlturaFija, QString("D?")); }); });
    ActivaAlturasFijas(d);
    EXPECT_EQ(state(), std::pair(-250, QString("A-250")));
    AsignaAlturaFija(d, std::array{text}, 0);
    GuardaAlturasFijas(d);
    EXPECT_EQ(state(), std::pair(0, QString()));
}
