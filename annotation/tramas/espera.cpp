#include "tramas/espera.h"

using namespace engine;

static const QString espera = "ESPERA";

bool Espera(const Entity &entidad) {
    return entidad.properties().has(espera);
}

void PonEspera(Document &documento, Id id, bool esperando) {
    if (Espera(documento[id]) == esperando || documento.layers()[documento[id].layer].locked) return;
    documento.change(id, [&](Entity &entidad) {
        entidad.editProperties([&](Properties &p) {
            if (esperando)
                p.add(espera, QString(" "));
            else
                p.removeAll(espera);
        });
    });
}
