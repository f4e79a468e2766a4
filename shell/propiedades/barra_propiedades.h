// The property bar: layer, colour, line type, weight and styles of what is selected, else of what is drawn next.
// A choice changes the selected entities in one undo step, or the drawing's current values.
#pragma once

#include "document/document.h"

#include <QComboBox>
#include <functional>
#include <span>

struct Registro;
class TForm1;

void registraBarraPropiedades(Registro &registro);
void creaBarraPropiedades();      // once, when the main window is there
void actualizaBarraPropiedades(); // soon, from the drawing in front

void EligeTipoLinea(TForm1 &ventana); // in the dialog; for the selection, or for what is drawn next

// ---- For the controls of the bars
// The selected entities with their linked ones, or else the current values. The drawing gets the keys back.
void cambiaSeleccionOActual(const std::function<void(engine::Document &, std::span<const engine::Id>)> &seleccion,
                            const std::function<void(engine::Document &)> &actual);
// A list into which the user may type too. `elegido` is told what he chose or typed.
QComboBox *creaListaLibre(const QString &consejo, std::function<void(const QString &)> elegido);
void muestraTexto(QComboBox &lista, const QString &texto); // unless he is typing there
