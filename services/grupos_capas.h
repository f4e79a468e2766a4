// Layer groups: named states of all layers, kept on the layers themselves. A layout has the group of its own name in
// capitals, and shows what that one shows.
#pragma once

#include "document/document.h"

struct EstadoCapa {
    bool congelada = false, bloqueada = false;
    bool actual = false; // the one that new entities go to, when the group is applied
    friend bool operator==(const EstadoCapa &, const EstadoCapa &) = default;
};

QStringList GruposCapas(const engine::Document &document); // in alphabetical order
std::optional<EstadoCapa> LeeEstado(const engine::Layer &layer, const QString &group); // none: it is not in the group
// Into the record that is there, whose mark of the current layer stays as it was, or into a new one.
void PonEstado(engine::Layer &layer, const QString &group, const EstadoCapa &state);
bool QuitaEstado(engine::Layer &layer, const QString &group); // false: it was not in the group

// With the layers as they are now. A group of that name stays as it is.
void CreaGrupo(engine::Document &document, const QString &group);
void RenombraGrupo(engine::Document &document, const QString &from, const QString &to); // in the place of one so named
void BorraGrupo(engine::Document &document, const QString &group);
void AplicaGrupo(engine::Document &document, const QString &group); // no undo step; layers without a record stay
// What the user shows, hides and locks on a sheet is so whenever that sheet is shown.
void CambiaEstado(engine::Document &document, engine::LayerId layer, bool hidden, bool locked);
// Layers that come later are hidden in every group, until the user shows them there.
void ActualizaGruposCapas(const engine::Document &document, engine::Layer &layer);
