// Layer groups: named states of all layers, kept on the layers themselves. A sheet has the group of its own name in
// capitals, which its tab applies; the model has none.
#pragma once

#include "document/document.h"

struct EstadoCapa {
    bool congelada = false, bloqueada = false;
    bool actual = false; // the one that new entities go to, when the group is applied
    friend bool operator==(const EstadoCapa &, const EstadoCapa &) = default;
};

// In drawings of a few versions: what the model showed. It is applied and taken out when they are opened.
inline const QString GrupoModelo = "Modelo";

QStringList GruposCapas(const engine::Document &document);                             // in alphabetical order
std::optional<EstadoCapa> LeeEstado(const engine::Layer &layer, const QString &group); // none: it is not in the group
// Into the record that is there, whose mark of the current layer stays as it was, or into a new one.
void PonEstado(engine::Layer &layer, const QString &group, const EstadoCapa &state);
bool QuitaEstado(engine::Layer &layer, const QString &group); // false: it was not in the group

// With the layers as they are now. A group of that name stays as it is.
void CreaGrupo(engine::Document &document, const QString &group);
void RenombraGrupo(engine::Document &document, const QString &from, const QString &to); // in the place of one so named
void BorraGrupo(engine::Document &document, const QString &group);
void OlvidaGrupos(engine::Document &document); // what goes into another drawing has no part in its groups
void AplicaGrupo(engine::Document &document, const QString &group); // no undo step; layers without a record stay
// Layers that come later are hidden in every group, until the user shows them there.
void AnadeAGrupos(const engine::Document &document, engine::Layer &layer);
