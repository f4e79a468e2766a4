// Layer groups, and figures in blocks that hide what lies below.
#include "grupos_capas.h"
#include "ajustes.h"
#include "capas_ventanas.h"
#include "caras_muro.h"
#include "mascaras.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(GruposCapas, KeepTheStatesOfAllLayers) {
    Document d;
    const LayerId walls = d.add(Layer{.name = "MUROS", .color = 3, .locked = true}),
                  texts = d.add(Layer{.name = "TEXTOS", .frozen = true});
    d.changeCurrent([&](Current &now) { now.layer = walls; });
    CreaGrupo(d, "PLANTA");
    EXPECT_EQ(LeeEstado(d.layers()[walls], "PLANTA"), (EstadoCapa{.bloqueada = true, .actual = true}));
    EXPECT_EQ(d.layers()[walls].properties.items.size(), 9u);
    EXPECT_EQ(d.layers()[texts].properties.items.size(), 8u);

    const auto show = [&](LayerId id, bool frozen) {
        d.change(id, [&](Layer &layer) {
            layer.frozen = frozen;
            layer.locked = false;
        });
    };
    show(walls, false);
    show(texts, false);
    d.changeCurrent([&](Current &now) { now.layer = texts; });
    CreaGrupo(d, "ALZADO");
    EXPECT_EQ(GruposCapas(d), (QStringList{"ALZADO", "PLANTA"}));

    const auto before = d.version();
    AplicaGrupo(d, "PLANTA");
    EXPECT_TRUE(d.layers()[texts].frozen && d.layers()[walls].locked);
    EXPECT_EQ(d.current().layer, d.layers().at(0).id) << "a locked layer takes nothing new";
    EXPECT_EQ(d.version(), before) << "no step";
    const LayerId late = d.add(Layer{.name = "MUEBLES", .frozen = true}); // in no group
    d.change(texts, [](Layer &layer) { layer.color = 5; });
    AplicaGrupo(d, "ALZADO");
    EXPECT_FALSE(d.layers()[texts].frozen || d.layers()[walls].locked);
    EXPECT_TRUE(d.layers()[late].frozen);
    EXPECT_EQ(d.current().layer, texts);
    d.undo();
    EXPECT_FALSE(d.layers()[texts].frozen) << "done on another sheet";

    Layer later{.name = "COTAS"};
    AnadeAGrupos(d, later);
    EXPECT_TRUE(LeeEstado(later, "PLANTA")->congelada && LeeEstado(later, "ALZADO")->congelada);

    // Under the name of a group that is there already, and with a record that has lost its end.
    RenombraGrupo(d, "PLANTA", "ALZADO");
    EXPECT_EQ(GruposCapas(d), QStringList{"ALZADO"});
    EXPECT_TRUE(LeeEstado(d.layers()[texts], "ALZADO")->congelada);
    d.change(texts, [](Layer &layer) { layer.properties.items.edit([](auto &items) { items.pop_back(); }); });
    BorraGrupo(d, "ALZADO");
    EXPECT_TRUE(GruposCapas(d).isEmpty());
    EXPECT_TRUE(d.layers()[texts].properties.items.empty());
}

TEST(CapasVentanas, OthersHideInASheetsWindowsWhatItHides) {
    Document d;
    const LayerId work = d.add(Layer{.name = "OBRA"}), notes = d.add(Layer{.name = "NOTAS", .frozen = true});
    const std::array sheets{d.add(Layout{.name = "Actual"}), d.add(Layout{.name = "Reformado"})};
    std::vector<Id> windows;
    for (const LayoutId sheet : sheets)
        windows.push_back(d.add(Viewport{{}, 10, 10}, d.layouts()[sheet].space));
    CreaGrupo(d, "REFORMADO");
    d.change(work, [](Layer &layer) { layer.frozen = true; });
    CreaGrupo(d, "ACTUAL");
    const Id title = d.add(Text{"Obra"}, d.layouts()[sheets[0]].space);
    d.change(title, [&](Entity &e) { e.layer = work; });
    const Document before(d);
    const auto frozen = [&](std::size_t window) { return *d[windows[window]].as<Viewport>()->frozen; };

    RepartePorVentanas(d);
    EXPECT_TRUE(!d.layers()[work].frozen && d.layers()[notes].frozen);
    EXPECT_EQ(frozen(0), std::vector{work});
    EXPECT_TRUE(frozen(1).empty());
    EXPECT_FALSE(d[title].properties().items.empty()) << "invisible there";

    RecogeDeVentanas(d);
    EXPECT_TRUE(frozen(0).empty());
    EXPECT_EQ(d.layers()[work], before.layers()[work]);
}

TEST(Mascaras, AreMadeOfWhatOlderBlocksHold) {
    Document d;
    const auto masks = [&](const QString &name, std::vector<Entity> entities) {
        const BlockId block = d.defineBlock(name, {}, std::move(entities));
        PreparaMascaras(d, block);
        std::vector<bool> all;
        for (const EntityPtr &entity : d.entities(d.blocks()[block].space)) {
            const Rare<Fill> *fill = fillOf(entity->shape);
            all.push_back(fill && (*fill)->mask);
        }
        return all;
    };
    const auto marked = [](Shape shape, std::vector<Point> corners = {}) {
        Entity entity{.shape = std::move(shape)};
        entity.editProperties([&](Properties &p) {
            p.add(etiqueta::ZonaBorrado, QString(" "));
            for (const Point &corner : corners)
                p.add("Pborrado", corner);
        });
        return entity;
    };
    const std::vector<Vertex> square{{{0, 0}}, {{1, 0}}, {{1, 1}}, {{0, 1}}};
    using All = std::vector<bool>;
    const Entity plain{.shape = Polyline{square, true}}, line{.shape = Line{{}, {1, 1}}};
    EXPECT_EQ(masks("VARKO_PI_400_000", {{.shape = Circle{{}, 0.2}}, plain}), (All{true, false}));
    EXPECT_EQ(masks("VARKO_PU_1", {line, plain, {.shape = Rectangle{{}, 1, 1}}}), (All{false, true, true}));
    EXPECT_EQ(masks("MESA", {plain, marked(Circle{{}, 1})}), (All{false, true}));
    // Corners on the first entity, or a hatch, become a figure below all others.
    EXPECT_EQ(masks("SILLA", {marked(Line{{}, {}}, {{0, 0}, {1, 0}, {1, 1}}), plain}), (All{true, false, false}));
    EXPECT_EQ(masks("CAMA", {line, marked(Hatch{{{square}}})}), (All{true, false}));
    ajustes.RellenarPilar = 1;
    EXPECT_EQ(masks("VARKO_PI_400_300", {plain}), All{false});
    ajustes = {};
}
