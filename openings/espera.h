// What tells about walls, as a dimension, a hatch or the text of an area, waits while they have left it behind. The
// user is told of it, and that it is over.
#pragma once

#include "document/document.h"

// `aparte`: the user has taken it out of all rooms, and it stays as it is until he takes it into one.
void PonEspera(engine::Document &documento, engine::Id id, bool esperando, bool aparte = false);
bool Espera(const engine::Entity &entidad);
bool EsperaAparte(const engine::Entity &entidad);
// The same for what waits with a part of it, on a locked layer too. Empty: with none.
void PonEspera(engine::Document &documento, engine::Id id, const QString &parte);
QString ParteEnEspera(const engine::Entity &entidad);
engine::Filter QueEsperan(std::vector<engine::Kind> clases);

// What the step has done to all of these kinds, with `%1` for how many there are.
struct AvisoEspera {
    std::vector<engine::Kind> clases;
    QString bien, quedan;
};
// Where some are right again, all that wait are told: the user would take those for right, too.
void AvisaDeEspera(const engine::Document &documento, const AvisoEspera &aviso, int quedan, int bien = 0);
