// Time for texts, layers and hatches in a plan.
#include "capas/capas_enteras.h"
#include "figuras.h"
#include "grupos_capas.h"
#include "propiedades/textos_barra.h"
#include "times.h"
#include "tramas/contorno_elegido.h"
#include "view/drawing_view.h"
#include "zonas_texto.h"

#include <QTimer>

using namespace engine;

// Puts one plan through text, layer and hatch work, each step on the document as the steps before
// left it. A text preview runs first, with a queued timer moving the pointer while the view asks
// for a point. After that every text clears its ground, squares are cut into hatches, and two
// groups are made from opposite frozen states and applied in turn.
void measureAnnotation(std::shared_ptr<Document> drawing) {
    Document &document = *drawing;
    // Steps of 12 by 10, the spacing of the flats in makePlan, put each point at the same spot of
    // its cell: run 73 asks at (278.5, 12).
    measure("find the room around the pointer", 200, [&](int i) {
        ContornoAlrededor(document, {2.5 + i % 50 * 12, 2 + i / 50 * 10.}, 0.01);
    });
    DrawingView view(drawing);
    view.resize(1920, 1080);
    view.show();
    view.setCamera({.centre = {20, 15}, .height = 12});
    Text hanging = TextoNuevo(document);
    hanging.string = "Dormitorio 12";
    // The timer needs an event loop, so this runs while askPoint below is asking. The interrupt at
    // its end stops the question.
    QTimer::singleShot(0, [&] {
        measure(
            "a text follows the pointer, below others too", 400,
            [&](int i) {
                view.moveTo({12 + 0.03 * (i % 400), 10 + 0.02 * i});
                view.grab();
            },
            5);
        view.interrupt();
    });
    view.askPoint({.band = Band::None, .preview = [&](Point at) -> std::vector<Entity> {
                       hanging.position = at;
                       const std::vector<Id> below = view.at(at, {.kinds = {Kind::Text}});
                       return {{.shape = below.empty()
                                             ? hanging
                                             : BajoOtro(document, hanging, *document[below.front()].as<Text>(), 1)}};
                   }});

    const std::vector<Id> texts = document.all({.kinds = {Kind::Text}});
    measure("every text hides what lies below", 1, [&](int) {
        // One step around the loop makes the change of all texts a single undo.
        Undo step(document);
        for (const Id text : texts)
            ActualizaZonaBorradoTexto(document, text, true);
        step.commit();
    });
    std::vector<Loop> holes;
    // Squares of side 0.5, 3 apart, 40 to a row: hole 85 starts at (15, 6).
    for (int i = 0; i < 1000; ++i) {
        const Point at{i % 40 * 3., i / 40 * 3.};
        holes.push_back({{{at}, {at + Point{0.5, 0}}, {at + Point{0.5, 0.5}}, {at + Point{0, 0.5}}}});
    }
    measure("1,000 holes in all hatches", 1, [&](int) { AbreHuecosTramas(document, holes); });

    for (int i = 0; i < 200; ++i)
        document.add(Layer{.name = QString("CAPA %1").arg(i)});
    CreaGrupo(document, "A");
    for (const Layer &layer : document.layers())
        if (layer.id != document.current().layer) document.change(layer.id, [](Layer &l) { l.frozen = !l.frozen; });
    CreaGrupo(document, "B");
    // Group B was made last, so run 0 starts with A and each run has layers to switch.
    measure(
        "another layout shows its layers, of 200", 20, [&](int i) { AplicaGrupo(document, i % 2 ? "B" : "A"); }, 20);
    const LayerId full = document[document.ids(document.model()).front()].layer;
    measure("a layer copied", 1, [&](int) { CopiaCapas(document, std::array{full}, "COPIA"); });
}
