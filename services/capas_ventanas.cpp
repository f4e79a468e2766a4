#include "capas_ventanas.h"

#include "capa_oculta.h"
#include "files/exchange/portable.h"
#include "grupos_capas.h"

#include <algorithm>

using namespace engine;

namespace {

const QString ownTag = "CONGELADA"; // of a window that hides the layer whatever its sheet does

bool hides(const Viewport &window, LayerId layer) {
    return std::ranges::count(*window.frozen, layer) > 0;
}
Property own(const Layer &layer) {
    return {ownTag, Property::Text, layer.name};
}

std::vector<Layer> layersOf(const Document &document) {
    return {document.layers().begin(), document.layers().end()};
}
std::vector<Layout> sheetsOf(const Document &document) {
    return {std::next(document.layouts().begin()), document.layouts().end()};
}

void hideOn(Document &document, const Layout &sheet, const Layer &layer) {
    for (const Id id : document.ids(sheet.space)) {
        const Entity &entity = document[id];
        if (entity.as<Viewport>())
            document.change(id, [&](Entity &e) {
                Viewport &window = *e.as<Viewport>();
                if (hides(window, layer.id))
                    e.editProperties([&](Properties &p) { p.add(own(layer)); });
                else
                    window.frozen.edit([&](std::vector<LayerId> &all) { all.push_back(layer.id); });
            });
        else if (entity.layer == layer.id)
            document.change(id, [](Entity &e) {
                e.editProperties([](Properties &p) { p.add(files::invisibleElsewhere, 1); });
            });
    }
}

// False when others show the layer in one of the windows: then each goes on as it came.
bool takeBack(Document &document, const Layout &sheet, const Layer &layer) {
    const std::vector<Id> windows = document.all({.kinds = {Kind::Viewport}}, sheet.space);
    if (!std::ranges::all_of(windows, [&](Id id) { return hides(*document[id].as<Viewport>(), layer.id); }))
        return false;
    for (const Id id : windows)
        document.change(id, [&](Entity &e) {
            if (std::ranges::count(e.properties().items, own(layer)) > 0)
                e.extras.items.edit([&](std::vector<Property> &items) { std::erase(items, own(layer)); });
            else
                e.as<Viewport>()->frozen.edit([&](std::vector<LayerId> &all) { std::erase(all, layer.id); });
        });
    return true;
}

} // namespace

void RepartePorVentanas(Document &document) {
    if (GruposCapas(document).isEmpty()) return;
    const WithoutUndo quiet(document);
    const LayoutId model = document.layouts().at(0).id, front = document.activeLayout();
    ActivaPresentacion(document, model);
    const std::vector<Layout> sheets = sheetsOf(document);
    for (const Layer &layer : layersOf(document)) {
        std::vector<Layout> hiding;
        std::ranges::copy_if(sheets, std::back_inserter(hiding), [&](const Layout &sheet) {
            return EstadoEn(document, layer, GrupoDe(document, sheet.id)).congelada;
        });
        const bool hidden = EstaOculta(layer), everywhere = hidden && hiding.size() == sheets.size();
        document.change(layer.id, [&](Layer &l) {
            const QString group = GrupoDe(document, model);
            const EstadoCapa now{hidden, l.locked, l.id == document.current().layer};
            if (LeeEstado(l, group) != now) {
                QuitaEstado(l, group);
                PonEstado(l, group, now);
            }
            PonOculta(l, everywhere);
        });
        if (!everywhere)
            for (const Layout &sheet : hiding)
                hideOn(document, sheet, layer);
    }
    document.activate(front);
}

void RecogeDeVentanas(Document &document) {
    if (GruposCapas(document).isEmpty()) return;
    const WithoutUndo quiet(document);
    const QString ofModel = GrupoDe(document, document.layouts().at(0).id);
    const std::vector<Layout> sheets = sheetsOf(document);
    for (Layer layer : layersOf(document)) {
        const auto model = LeeEstado(layer, ofModel);
        if (!model) continue; // not from here
        std::vector<Layout> hiding;
        std::ranges::copy_if(sheets, std::back_inserter(hiding), [&](const Layout &sheet) {
            return LeeEstado(layer, GrupoDe(document, sheet.id)).value_or(*model).congelada;
        });
        const bool hidden = EstaOculta(layer), everywhere = model->congelada && hiding.size() == sheets.size();
        if (hidden != everywhere) { // others have changed it for the whole drawing
            for (const Layout &sheet : sheets)
                PonEstado(layer, GrupoDe(document, sheet.id), {hidden, layer.locked});
            PonEstado(layer, ofModel, {hidden, layer.locked});
        } else if (!everywhere) {
            PonOculta(layer, model->congelada);
            for (const Layout &sheet : hiding)
                if (!takeBack(document, sheet, layer))
                    PonEstado(layer, GrupoDe(document, sheet.id), {false, layer.locked});
        }
        document.change(layer.id, [&](Layer &l) { l = layer; });
    }
}
