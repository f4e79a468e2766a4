// Layouts of a drawing: new ones, copies and names.
#pragma once

#include "document/document.h"

namespace etiqueta { // on a layout: handles of the inserts that frame it
inline const QString Margen = "VARKO_MARGEN", Cajetin = "VARKO_CAJETIN";
}

// With the paper, margin and title block of the layout that is open; `conTodo`: a copy of all it holds. From the model
// it begins empty. One undo step.
engine::LayoutId NuevaPresentacion(engine::Document &documento, const QString &nombre, bool conTodo);
void BorraPresentacion(engine::Document &documento, engine::LayoutId presentacion); // the model is open afterwards
// Empty ones that a file of another program brings along are not the user's.
void QuitaPresentacionesVacias(engine::Document &documento);
