// Layer groups: named states of all layers, kept on the layers themselves. Each layout has one of its own, and shows
// what that one shows.
#pragma once

#include "document/document.h"

struct EstadoCapa {
    bool congelada = false, bloqueada = false;
    bool actual = false; // the one that new entities go to, when the group is applied
    friend bool operator==(const EstadoCapa &, const EstadoCapa &) = default;
};

QString GrupoDe(const engine::Document &document, engine::LayoutId layout); // a sheet's: its name in capitals
QStringList GruposCapas(const engine::Document &document); // in alphabetical order, without the model's
std::optional<EstadoCapa> LeeEstado(const engine::Layer &layer, const QString &group); // none: it is not in the group
// How the group shows the layer: where it has no part in it, as the model does.
EstadoCapa EstadoEn(const engine::Document &document, const engine::Layer &layer, const QString &group);
// Not one that has gone.
bool OcultaEn(const engine::Document &document, engine::LayoutId layout, engine::LayerId layer);
engine::Document ComoEnHoja(const engine::Document &document, const engine::Layout &sheet); // with its layers
// Whether some sheet shows both. While none shows the first, nobody knows: true.
bool SeVeCon(const engine::Document &document, engine::LayerId one, engine::LayerId other);
// So in both directions: what is still on no sheet, as new walls are at first, belongs to all others.
bool SeVenJuntas(const engine::Document &document, engine::LayerId one, engine::LayerId other);
// Into the record that is there, whose mark of the current layer stays as it was, or into a new one.
void PonEstado(engine::Layer &layer, const QString &group, const EstadoCapa &state);
bool QuitaEstado(engine::Layer &layer, const QString &group); // false: it was not in the group

// With the layers as they are now, or as another group has them. A group of that name stays as it is.
void CreaGrupo(engine::Document &document, const QString &group, const QString &like = {});
void RenombraGrupo(engine::Document &document, const QString &from, const QString &to); // in the place of one so named
void OlvidaGrupos(engine::Document &document); // what goes into another drawing has no part in its groups
void BorraGrupo(engine::Document &document, const QString &group);
// Shows that layout with its own layers; the model gets back those that it had. No undo step.
void ActivaPresentacion(engine::Document &document, engine::LayoutId layout);
// What the user shows, hides and locks on a layout is so whenever that one is shown.
void CambiaEstado(engine::Document &document, engine::LayerId layer, bool hidden, bool locked);
// Layers that come later are hidden in every group but that of the sheet in front, until the user shows them there.
void ActualizaGruposCapas(const engine::Document &document, engine::Layer &layer);
