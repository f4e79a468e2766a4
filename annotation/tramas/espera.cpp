/*
 * Keeps a waiting mark on an entity as a property under the key `espera`: none means that it does
 * not wait, a blank that it waits, the text of `fuera` that it was set aside. PonEspera writes the
 * mark; QueEsperan lists the waiting ones before a step, and YaNoEsperan counts those without it
 * afterwards.
 */
#include "tramas/espera.h"

using namespace engine;

static const QString espera = "ESPERA", fuera = "APARTE";

bool Espera(const Entity &entidad) {
    return entidad.properties().has(espera);
}

bool EsperaAparte(const Entity &entidad) {
    const Property *suya = entidad.properties().find(espera);
    return suya && suya->text() == fuera;
}

void PonEspera(Document &documento, Id id, bool esperando, bool aparte) {
    const Entity &una = documento[id];
    if (Espera(una) == esperando && EsperaAparte(una) == aparte) return;
    // What lies on a locked layer keeps the mark it has.
    if (documento.layers()[una.layer].locked) return;
    documento.change(id, [&](Entity &entidad) {
        entidad.editProperties([&](Properties &p) {
            p.removeAll(espera);
            if (esperando) p.add(espera, aparte ? fuera : QString(" "));
        });
    });
}

std::vector<Id> QueEsperan(const Document &documento, std::vector<Kind> clases) {
    std::vector<Id> suyas =
        documento.all({.kinds = std::move(clases), .tags = {espera}, .unseen = true}, documento.model());
    std::erase_if(suyas, [&](Id id) { return EsperaAparte(documento[id]); });
    return suyas;
}

int YaNoEsperan(const Document &documento, const std::vector<Id> &esperaban) {
    return int(std::ranges::count_if(esperaban, [&](Id id) {
        // One that was erased in between does not count.
        const EntityPtr una = documento.find(id);
        return una && !Espera(*una);
    }));
}
