/*
 * Stores named layer states as runs of properties on each layer, and reads, renames, removes and
 * applies them. LeeEstado, PonEstado and QuitaEstado work on one Layer value; the functions for
 * whole groups pass them to eachLayer, which writes the altered layers back to the document. The
 * first layer serves as the index: the list of groups and the tests for an existing name look only
 * there, so a group has to have a record on it.
 */
#include "grupos_capas.h"

#include "capa_oculta.h"

#include <algorithm>

using namespace engine;

// A record is a run of items: "{NAME", frozen, colour (below 0: locked), "Continuous", on the current layer a 1, then
// three that mean nothing, and "NAME}".
namespace {

const QString tag = "RAK";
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
    // The sign carries the lock, so colour 7 is written as −7 on a locked layer. LeeEstado reads
    // back only the sign, not the colour.
    p.add(tag, std::int32_t(state.bloqueada ? -layer.color : layer.color));
    p.add(tag, QString("Continuous"));
    if (state.actual) p.add(tag, 1);
    p.add(tag, -3, Property::Int32);
    p.add(tag, 1, Property::Int32);
    p.add(tag, Id{0xF});
    p.add(tag, group + '}');
    return {p.items.begin(), p.items.end()};
}

// Change gets a copy of each layer and returns whether to keep it; what it did to a copy is
// dropped on false. The copies are written only after the walk, so the layers don't change under
// the loop, and all of them go into one undo step.
template <class Change>
void eachLayer(Document &document, Change change) {
    std::vector<Layer> changed;
    for (Layer layer : document.layers())
        if (change(layer)) changed.push_back(std::move(layer));
    Undo step(document);
    for (const Layer &layer : changed)
        document.change(layer.id, [&](Layer &l) { l = layer; });
    step.commit();
}

} // namespace

QStringList GruposCapas(const Document &document) {
    QStringList groups;
    for (const Property &item : document.layers().at(0).properties.items)
        if (item.tag == tag && item.type == Property::Text && item.text().startsWith('{')) groups += item.text().mid(1);
    groups.sort();
    return groups;
}

std::optional<EstadoCapa> LeeEstado(const Layer &layer, const QString &group) {
    const auto &items = layer.properties.items;
    const auto first = opening(items, group);
    if (first == items.end()) return {};
    const auto number = [&](int place) {
        // Checks length and type, so a record cut short reads as zeros. The type matters at place
        // 4: without the mark of the current layer, the −3 stands there, and being Int32 it reads
        // as 0.
        return items.end() - first > place && first[place].type == Property::Int16 ? first[place].integer() : 0;
    };
    return EstadoCapa{number(1) != 0, number(2) < 0, number(4) != 0};
}

void PonEstado(Layer &layer, const QString &group, const EstadoCapa &state) {
    EstadoCapa next = state;
    if (const auto before = LeeEstado(layer, group)) next.actual = before->actual;
    // Taken before the old record goes, as an index, since editing the items may make iterators
    // invalid. Removal starts at this very place, so the index still fits; without an old record
    // it is the end, and the new one is appended.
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
        // Without a closing item everything from the opening one to the end goes, including
        // records of other groups behind it.
        items.erase(first, last == items.end() ? last : last + 1);
    });
    return true;
}

void CreaGrupo(Document &document, const QString &group) {
    if (LeeEstado(document.layers().at(0), group)) return;
    const LayerId current = document.current().layer;
    eachLayer(document, [&](Layer &layer) {
        PonEstado(layer, group, {EstaOculta(layer), layer.locked, layer.id == current});
        return true;
    });
}

void RenombraGrupo(Document &document, const QString &from, const QString &to) {
    if (from == to || !LeeEstado(document.layers().at(0), from)) return;
    eachLayer(document, [&](Layer &layer) {
        // The record under the new name goes first; otherwise PonEstado would keep its mark of the
        // current layer instead of the one being moved. A layer that had only that record still
        // has to be stored, hence the return of gone.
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
        // Asked before the removal, as afterwards the answer would be false for every layer and
        // nothing would be stored.
        const bool had = layer.properties.has(tag);
        layer.properties.removeAll(tag);
        return had;
    });
}

void BorraGrupo(Document &document, const QString &group) {
    eachLayer(document, [&](Layer &layer) { return QuitaEstado(layer, group); });
}

void AplicaGrupo(Document &document, const QString &group) {
    const WithoutUndo quiet(document);
    LayerId current = document.current().layer;
    eachLayer(document, [&](Layer &layer) {
        const auto state = LeeEstado(layer, group);
        if (!state) return false;
        if (state->actual) current = layer.id;
        // Compared before the two assignments below, so that layers already in the wanted state
        // are not written again.
        const bool changes = EstaOculta(layer) != state->congelada || layer.locked != state->bloqueada;
        PonOculta(layer, state->congelada);
        layer.locked = state->bloqueada;
        return changes;
    });
    // Looked up after eachLayer has stored the new states. If the group hides or locks the layer
    // that would be current, the first layer takes its place.
    if (const Layer &layer = document.layers()[current]; EstaOculta(layer) || layer.locked)
        current = document.layers().at(0).id;
    document.changeCurrent([&](Current &now) { now.layer = current; });
}

void AnadeAGrupos(const Document &document, Layer &layer) {
    // Groups that the layer already has a record for are left alone, so a state set earlier is not
    // overwritten.
    for (const QString &group : GruposCapas(document))
        if (!LeeEstado(layer, group)) PonEstado(layer, group, {.congelada = true});
}
