// New texts: how they hang on the pointer until the user says where they go, and what the text bar gives them.
#pragma once

#include "colocacion.h"

// Looks as the text bar says, also when the user changes that meanwhile. It lies along what is under the pointer, or
// below another text. Nothing: the user ends it, or takes it to the text dialog by a click with Shift and Ctrl.
engine::Id ColocaTexto(TForm1 &dibujo, const std::function<QString()> &cadena, Mano &mano = EmpiezaColocacion());

// With the mark of title blocks when the bar says so, and on request with the zone that hides what lies below.
engine::Id AnadeTexto(engine::Document &documento, engine::Shape texto, bool conZona);
