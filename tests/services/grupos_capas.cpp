// Layer groups, and figures in blocks that hide what lies below.
#include "ajustes.h"
#include "capas_ventanas.h"
#include "caras_muro.h"
#include "grupos_capas.h"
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

    const LayoutId model = d.layouts().at(0).id, plan = d.add(Layout{.name = "Planta"}),
                   front = d.add(Layout{.name = "Alzado"});
    d.change(texts, [](Layer &layer) { layer.locked = true; });
    const QString before = d.undoName();
    ActivaPresentacion(d, plan);
    EXPECT_TRUE(d.layers()[texts].frozen && d.layers()[walls].locked);
    EXPECT_EQ(d.current().layer, d.layers().at(0).id) << "a locked layer takes nothing new";
    ActivaPresentacion(d, front);
    EXPECT_FALSE(d.layers()[texts].frozen || d.layers()[walls].locked);
    EXPECT_EQ(d.current().layer, texts);
    EXPECT_EQ(d.undoName(), before);

    // What the user hides on a layout is hidden whenever that one is shown, and on no other.
    CambiaEstado(d, walls, true, false);
    ActivaPresentacion(d, plan);
    EXPECT_FALSE(d.layers()[walls].frozen);
    const LayerId late = d.add(Layer{.name = "MUEBLES"});
    CambiaEstado(d, late, true, false);
    ActivaPresentacion(d, model);
    EXPECT_FALSE(d.layers()[walls].frozen || d.layers()[texts].frozen || d.layers()[walls].locked);
    EXPECT_TRUE(d.layers()[texts].locked);
    ActivaPresentacion(d, front);
    EXPECT_TRUE(d.layers()[walls].frozen);
    Document older(d); // doesn't tell what the model shows
    for (const LayerId id : {d.layers().at(0).id, walls, texts, late})
        older.change(id, [](Layer &layer) { QuitaEstado(layer, "Modelo"); });
    ActivaPresentacion(older, model);
    EXPECT_FALSE(older.layers()[walls].frozen);
    d.undo();
    EXPECT_TRUE(d.layers()[walls].frozen) << "done on another sheet";

    // What comes later is hidden in all of them, but for the sheet on which the user makes it.
    Layer later{.name = "COTAS"};
    ActualizaGruposCapas(d, later);
    EXPECT_TRUE(LeeEstado(later, "PLANTA")->congelada && !LeeEstado(later, "ALZADO")->congelada);

    // Under the name of a group that is there already, and with a record that has lost its end.
    RenombraGrupo(d, "PLANTA", "ALZADO");
    EXPECT_EQ(GruposCapas(d), QStringList{"ALZADO"});
    EXPECT_TRUE(LeeEstado(d.layers()[texts], "ALZADO")->congelada);
    d.change(texts, [](Layer &layer) { layer.properties.items.edit([](auto &items) { items.pop_back(); }); });
    BorraGrupo(d, "ALZADO");
    EXPECT_TRUE(GruposCapas(d).isEmpty());
    EXPECT_EQ(d.layers()[texts].properties.items.size(), 8u) << "the model's own";
}

TEST(GruposCapas, ALayerThatIsRedoneKeepsWhatLayoutsShowOfIt) {
    Document d;
    const LayoutId sheet = d.add(Layout{.name = "Planta"}), model = d.layouts().at(0).id;
    const LayerId late = d.add(Layer{.name = "COTAS"});
    ActivaPresentacion(d, sheet);
    ActivaPresentacion(d, model);
    const Properties known = d.layers()[late].properties;
    d.undo();
    d.redo();
    EXPECT_TRUE(LeeEstado(d.layers()[late], "Modelo"));
    EXPECT_EQ(d.layers()[late].properties, known);
}

TEST(CapasVentanas, OthersHideInASheetsWindowsWhatItHides) {
    Document d;
    const LayerId work = d.add(Layer{.name = "OBRA"}), axes = d.add(Layer{.name = "EJES"});
    const LayoutId before = d.add(Layout{.name = "Actual"}), after = d.add(Layout{.name = "Reformado"});
    std::vector<Id> windows;
    for (const LayoutId sheet : {before, after}) {
        Entity window{.shape = Viewport{{}, 10, 10}};
        window.as<Viewport>()->frozen = std::vector{axes};
        windows.push_back(d.add(window, d.layouts()[sheet].space));
        CreaGrupo(d, GrupoDe(d, sheet));
    }
    d.undo();
    d.redo();
    EXPECT_TRUE(LeeEstado(d.layers()[work], GrupoDe(d, d.layouts().at(0).id)));
    const auto frozen = [&](std::size_t window) { return *d[windows[window]].as<Viewport>()->frozen; };
    ActivaPresentacion(d, before);
    for (const LayerId layer : {work, axes})
        CambiaEstado(d, layer, true, false);
    const Id title = d.add(Text{"Obra"}, d.layouts()[before].space);
    d.change(title, [&](Entity &e) { e.layer = work; });

    RepartePorVentanas(d);
    EXPECT_FALSE(d.layers()[work].frozen);
    EXPECT_EQ(frozen(0), (std::vector{axes, work}));
    EXPECT_EQ(frozen(1), std::vector{axes});
    EXPECT_FALSE(d[title].properties().items.empty()) << "invisible there";
    Document changed(d);

    RecogeDeVentanas(d);
    EXPECT_EQ(frozen(0), std::vector{axes});
    EXPECT_TRUE(d[windows[0]].properties().items.empty());
    EXPECT_TRUE(LeeEstado(d.layers()[work], "ACTUAL")->congelada);
    EXPECT_FALSE(LeeEstado(d.layers()[work], "REFORMADO")->congelada);

    changed.change(windows[0], [](Entity &e) { e.as<Viewport>()->frozen.clear(); });
    RecogeDeVentanas(changed);
    EXPECT_FALSE(LeeEstado(changed.layers()[work], "ACTUAL")->congelada) << "others show it";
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
