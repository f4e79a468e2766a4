/*
 * Translates the state that a layer has for each sheet into frozen lists of viewports and marks on
 * entities, and back. On the way out, a layer whose sheets disagree with its general state is
 * shown everywhere and then hidden sheet by sheet. A mark on the layer remembers that it was
 * hidden in general. The way back relies on that mark and on the states per sheet, which stay in
 * the layers.
 */
#include "capas_ventanas.h"

#include "capa_oculta.h"
#include "files/exchange/portable.h"
#include "grupos_capas.h"

using namespace engine;

static const QString hidden = "CONGELADA"; // on a layer that others have to show for the sake of some sheet

void RepartePorVentanas(Document &document) {
    const WithoutUndo quiet(document);
    // These copies keep each layer as it was: `hides` is asked again after the layer has been
    // shown.
    const std::vector<Layer> layers{document.layers().begin(), document.layers().end()};
    // Leaves out the first layout, which is not treated as a sheet.
    const std::vector<Layout> sheets{std::next(document.layouts().begin()), document.layouts().end()};
    for (const Layer &layer : layers) {
        const bool now = EstaOculta(layer);
        const auto hides = [&](const Layout &sheet) {
            const auto state = LeeEstado(layer, sheet.name.toUpper());
            return state ? state->congelada : now;
        };
        // Nothing to do where each sheet agrees with the general state, or where there are no
        // sheets.
        if (std::ranges::all_of(sheets, [&](const Layout &sheet) { return hides(sheet) == now; })) continue;
        document.change(layer.id, [&](Layer &l) {
            PonOculta(l, false);
            if (now) l.properties.add(hidden, 1);
        });
        for (const Layout &sheet : sheets)
            for (const Id id : hides(sheet) ? document.ids(sheet.space) : std::vector<Id>())
                document.change(id, [&](Entity &entity) {
                    // Each viewport of a hiding sheet gets the layer, whatever layer it lies on
                    // itself. Other entities are marked only if they are on this layer.
                    if (Viewport *window = entity.as<Viewport>())
                        window->frozen.edit([&](std::vector<LayerId> &all) { all.push_back(layer.id); });
                    else if (entity.layer == layer.id)
                        entity.editProperties([](Properties &p) { p.add(files::invisibleElsewhere, 1); });
                });
    }
}

void RecogeDeVentanas(Document &document) {
    const WithoutUndo quiet(document);
    for (const Layout &sheet : document.layouts())
        for (const Id id : document.all({.kinds = {Kind::Viewport}}, sheet.space))
            document.change(id, [&](Entity &window) {
                window.as<Viewport>()->frozen.edit([&](std::vector<LayerId> &all) {
                    // Takes out only what the stored state of this sheet hides; layers frozen in
                    // the window for another reason stay in its list.
                    std::erase_if(all, [&](LayerId layer) {
                        return LeeEstado(document.layers()[layer], sheet.name.toUpper())
                            .value_or(EstadoCapa())
                            .congelada;
                    });
                });
            });
    const std::vector<Layer> layers{document.layers().begin(), document.layers().end()};
    for (const Layer &layer : layers)
        if (layer.properties.has(hidden))
            document.change(layer.id, [](Layer &l) {
                // The layer comes back as frozen, even if it had been switched off before.
                l.frozen = true;
                l.properties.removeAll(hidden);
            });
}
