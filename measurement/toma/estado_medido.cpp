/*
 * Records on an area's text which frozen layers held walls, and rebuilds a copy of the drawing
 * with just those hidden. The names are kept as repeated properties under one tag.
 */
#include "estado_medido.h"

#include "caras_muro.h"

#include <set>

using namespace engine;

static const QString sinMuros = "SINMUROS"; // for each layer, its name

QStringList CapasDeMurosOcultos(const Document &documento) {
    Filter suyos = CarasTodas;
    suyos.unseen = true;
    for (const Layer &capa : documento.layers())
        if (capa.frozen) suyos.layers.push_back(capa.id);
    QStringList capas;
    if (suyos.layers.empty()) return capas;
    std::set<LayerId> conMuros;
    for (const Id id : documento.all(suyos, documento.model()))
        conMuros.insert(documento[id].layer);
    for (const LayerId capa : conMuros)
        capas << documento.layers()[capa].name;
    return capas;
}

void AnotaOcultos(Properties &texto, const QStringList &capas) {
    // Old names go first, so noting again replaces them.
    texto.removeAll(sinMuros);
    for (const QString &capa : capas)
        texto.add(sinMuros, capa);
}

QStringList OcultosAlMedir(const Document &documento, const Entity &texto) {
    QStringList capas;
    bool seVe = false;
    for (const Property &dato : texto.properties().items)
        if (const Layer *capa = dato.tag == sinMuros ? documento.layers().find(dato.text()) : nullptr) {
            capas << capa->name;
            seVe |= !capa->frozen;
        }
    // One layer shown again is enough to return them all.
    return seVe ? capas : QStringList();
}

Document SinMurosDe(const Document &documento, const QStringList &capas) {
    Document suyo(documento);
    // Only the copy changes, and without undo steps.
    const WithoutUndo callado(suyo);
    const QStringList ocultas = CapasDeMurosOcultos(documento);
    // Flips only layers that differ: with A wanted and B hidden now, A is frozen and B thawed.
    for (const Layer &capa : documento.layers())
        if (capas.contains(capa.name) != ocultas.contains(capa.name))
            suyo.change(capa.id, [](Layer &suya) { suya.frozen = !suya.frozen; });
    return suyo;
}
