// Line types as the user sees them: the texts of the lists, and the dialog with a sample of each.
#pragma once

#include "document/document.h"

class QPixmap;
class QWidget;

struct TipoLinea {
    engine::LinetypeCode codigo;
    QString nombre, texto; // "Contínua", "Contínua ____"
};
// By layer, by block, the ones that every drawing has, then its own.
std::vector<TipoLinea> TiposLinea(const engine::Document &documento);

// A line of that type, about three metres long, and never too fine or too wide to be recognised. Empty where the look
// comes from elsewhere.
QPixmap MuestraTipoLinea(const engine::Document &documento, engine::LinetypeCode codigo, const QWidget &donde);

// Of those of the drawing and those that the program ships; one of the latter comes into the drawing when it is chosen.
std::optional<engine::LinetypeCode> SeleccionaTipoLinea(QWidget *encima, engine::Document &documento,
                                                        engine::LinetypeCode inicial, bool heredados = true);
