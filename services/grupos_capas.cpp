#include "grupos_capas.h"

#include "capa_oculta.h"

#include <algorithm>

using namespace engine;

// A record is a run of items: "{NAME", frozen, colour (below 0: locked), "Continuous", on the current layer a 1, then
// three that mean nothing, and "NAME}".
namespace {

const QString tag = "RAK";
const QString ofModel = "Modelo"; // no sheet's: those are in capitals
using Items = std::vector<Property>;

bool isText(const Property &item, QStringView text) {
    return item.tag == tag && item.type == Property::Text && item.text() == text;
}

auto opening(const auto &items, const QString &group) {
    return std::ranges::find_if(items, [&](const Property &item) { return isText(item, '{' + group); });
}

Items record(const Layer &layer, const QString &group, const EstadoCapa &state) {
    Properties p;
    p.add(tag, '{' + group);
    p.add(tag, std::int32_t(state.congelada));
    p.add(tag, std::int32_t(state.bloqueada ? -layer.color : layer.color));
    p.add(tag, QString("Continuous"));
    if (state.actual) p.add(tag, 1);
    p.add(tag, -3, Property::Int32);
    p.add(tag, 1, Property::Int32);
    p.add(tag, Id{0xF});
    p.add(tag, group + '}');
    return {p.items.begin(), p.items.end()};
}

template <class Change>
void eachLayer(Document &document, Change change) {
    std::vector<Layer> changed;
    for (Layer layer : document.layers())
        if (change(layer)) changed.push_back(std::move(layer));
    Undo step(document, "Capas");
    for (const Layer &layer : changed)
        document.change(layer.id, [&](Layer &l) { l = layer; });
    step.commit();
}

bool inModel(const Document &document) {
    return document.activeLayout() == document.layouts().at(0).id;
}

// As its layers are now; those of which it knows nothing, on a sheet. Older drawings don't tell what the model showed:
// whatever the sheet in front hides by itself.
void keepModel(Document &document) {
    const LayerId current = document.current().layer;
    const bool here = inModel(document);
    const QString sheet = here ? QString() : GrupoDe(document, document.activeLayout());
    eachLayer(document, [&](Layer &layer) {
        const bool hidden = EstaOculta(layer) && (here || !LeeEstado(layer, sheet).value_or(EstadoCapa()).congelada);
        const EstadoCapa now{hidden, layer.locked, here && layer.id == current};
        if (const auto before = LeeEstado(layer, ofModel); before && (!here || before == now)) return false;
        QuitaEstado(layer, ofModel);
        PonEstado(layer, ofModel, now);
        return true;
    });
}

void apply(Document &document, const QString &group) {
    LayerId current = document.current().layer;
    eachLayer(document, [&](Layer &layer) {
        const EstadoCapa state = EstadoEn(document, layer, group);
        if (state.actual) current = layer.id;
        const bool changes = EstaOculta(layer) != state.congelada || layer.locked != state.bloqueada;
        PonOculta(layer, state.congelada);
        layer.locked = state.bloqueada;
        return changes;
    });
    // A locked one would be opened by being the current one.
    const auto usable = [](const Layer &layer) { return !EstaOculta(layer) && !layer.locked; };
    if (!usable(document.layers()[current])) {
        const auto end = document.layers().end(), other = std::find_if(document.layers().begin(), end, usable);
        current = (other != end ? *other : document.layers().at(0)).id;
    }
    document.changeCurrent([&](Current &now) { now.layer = current; });
}

} // namespace

QString GrupoDe(const Document &document, LayoutId layout) {
    const Layout &sheet = document.layouts()[layout];
    return sheet.space == document.model() ? ofModel : sheet.name.toUpper();
}

QStringList GruposCapas(const Document &document) {
    QStringList groups;
    for (const Property &item : document.layers().at(0).properties.items)
        if (item.tag == tag && item.type == Property::Text && item.text().startsWith('{')) groups += item.text().mid(1);
    groups.removeAll(ofModel);
    groups.sort();
    return groups;
}

std::optional<EstadoCapa> LeeEstado(const Layer &layer, const QString &group) {
    const auto &items = layer.properties.items;
    const auto first = opening(items, group);
    if (first == items.end()) return {};
    const auto number = [&](int place) {
        return items.end() - first > place && first[place].type == Property::Int16 ? first[place].integer() : 0;
    };
    return EstadoCapa{number(1) != 0, number(2) < 0, number(4) != 0};
}

EstadoCapa EstadoEn(const Document &document, const Layer &layer, const QString &group) {
    for (const QString &one : {group, ofModel})
        if (const auto state = LeeEstado(layer, one); state && !(one == ofModel && inModel(document)))
            return {state->congelada, state->bloqueada, state->actual && one == group};
    return {EstaOculta(layer), layer.locked};
}

bool OcultaEn(const Document &document, LayoutId layout, LayerId layer) {
    const Layer *there = document.layers().find(layer);
    return there && EstadoEn(document, *there, GrupoDe(document, layout)).congelada;
}

Document ComoEnHoja(const Document &document, const Layout &sheet) {
    Document there(document);
    const WithoutUndo silent(there);
    for (const Layer &layer : document.layers())
        there.change(layer.id, [&](Layer &own) { own.frozen = OcultaEn(document, sheet.id, layer.id); });
    return there;
}

bool SeVeCon(const Document &document, LayerId one, LayerId other) {
    bool seen = false;
    for (const Layout &sheet : document.layouts()) {
        if (sheet.space == document.model() || OcultaEn(document, sheet.id, one)) continue;
        if (!OcultaEn(document, sheet.id, other)) return true;
        seen = true;
    }
    return !seen;
}

bool SeVenJuntas(const Document &document, LayerId one, LayerId other) {
    return SeVeCon(document, one, other) || SeVeCon(document, other, one);
}

void PonEstado(Layer &layer, const QString &group, const EstadoCapa &state) {
    EstadoCapa next = state;
    if (const auto before = LeeEstado(layer, group)) next.actual = before->actual;
    const auto place = opening(layer.properties.items, group) - layer.properties.items.begin();
    QuitaEstado(layer, group);
    const Items added = record(layer, group, next);
    layer.properties.items.edit([&](Items &items) { items.insert(items.begin() + place, added.begin(), added.end()); });
}

bool QuitaEstado(Layer &layer, const QString &group) {
    if (opening(layer.properties.items, group) == layer.properties.items.end()) return false;
    layer.properties.items.edit([&](Items &items) {
        const auto first = opening(items, group);
        const auto last =
            std::find_if(first, items.cend(), [&](const Property &item) { return isText(item, group + '}'); });
        items.erase(first, last == items.end() ? last : last + 1);
    });
    return true;
}

void CreaGrupo(Document &document, const QString &group, const QString &like) {
    if (LeeEstado(document.layers().at(0), group)) return;
    if (document.layouts().count() > 1) keepModel(document); // in the same step: a redo brings both
    const LayerId current = document.current().layer;
    eachLayer(document, [&](Layer &layer) {
        QuitaEstado(layer, group); // came with a block from another drawing
        EstadoCapa state{EstaOculta(layer), layer.locked};
        if (!like.isEmpty()) state = EstadoEn(document, layer, like);
        state.actual = layer.id == current;
        PonEstado(layer, group, state);
        return true;
    });
}

void RenombraGrupo(Document &document, const QString &from, const QString &to) {
    if (from == to || !LeeEstado(document.layers().at(0), from)) return;
    eachLayer(document, [&](Layer &layer) {
        const bool gone = QuitaEstado(layer, to);
        const auto state = LeeEstado(layer, from);
        if (!state) return gone;
        QuitaEstado(layer, from);
        PonEstado(layer, to, *state);
        return true;
    });
}

void OlvidaGrupos(Document &document) {
    eachLayer(document, [](Layer &layer) {
        const bool had = layer.properties.has(tag);
        layer.properties.removeAll(tag);
        return had;
    });
}

void BorraGrupo(Document &document, const QString &group) {
    eachLayer(document, [&](Layer &layer) { return QuitaEstado(layer, group); });
}

void ActivaPresentacion(Document &document, LayoutId layout) {
    if (layout == document.activeLayout()) return;
    const WithoutUndo quiet(document);
    keepModel(document);
    apply(document, GrupoDe(document, layout));
    document.activate(layout);
}

void CambiaEstado(Document &document, LayerId id, bool hidden, bool locked) {
    const QString group = GrupoDe(document, document.activeLayout());
    const Layer &now = document.layers()[id];
    const EstadoCapa kept = LeeEstado(now, group).value_or(EstadoCapa{hidden, locked});
    if (EstaOculta(now) == hidden && now.locked == locked && kept.congelada == hidden && kept.bloqueada == locked)
        return;
    Undo step(document, "Capas");
    const bool hasSheets = document.layouts().count() > 1;
    if (hasSheets) {
        keepModel(document);
        CreaGrupo(document, group);
    }
    document.change(id, [&](Layer &layer) {
        PonOculta(layer, hidden);
        layer.locked = locked;
        if (hasSheets) PonEstado(layer, group, {hidden, locked});
    });
    step.commit();
}

void ActualizaGruposCapas(const Document &document, Layer &layer) {
    const QString here = GrupoDe(document, document.activeLayout());
    for (const QString &group : GruposCapas(document))
        if (!LeeEstado(layer, group)) PonEstado(layer, group, {group != here || EstaOculta(layer), layer.locked});
}
