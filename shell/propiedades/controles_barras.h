// What the controls of the property bars have in common.
#pragma once

#include "document/document.h"

#include <functional>
#include <span>

class QComboBox;
class QLineEdit;

// The selected entities with their linked ones, or else the current values. The drawing gets the keys back.
void CambiaSeleccionOActual(const std::function<void(engine::Document &, std::span<const engine::Id>)> &seleccion,
                            const std::function<void(engine::Document &)> &actual);
// The click that enters a field selects what stands there: what is typed then takes its place.
void SeleccionaAlEntrar(QLineEdit &campo);
// Two clicks select all of it, as there, and not only what stands on one side of a number's point.
void SeleccionaConDosClics(QLineEdit &campo);
// A list into which the user may type too. `elegido` is told what he chose or typed, and says whether that is a value.
QComboBox *CreaListaLibre(const QString &consejo, std::function<bool(const QString &)> elegido);
void RechazaValor(const QString &texto);                   // in the history
void MuestraTexto(QComboBox &lista, const QString &texto); // unless he is typing there
