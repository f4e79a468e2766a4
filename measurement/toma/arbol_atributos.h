// The tree in which the user picks kinds of elements, layers, colours, line types and weights.
#pragma once

#include "atributos.h"

class QTreeWidget;

// `asignables`: only kinds that get references of the measurement.
void LlenaAtributos(QTreeWidget &arbol, const engine::Document &documento, bool asignables);
Atributos AtributosElegidos(const QTreeWidget &arbol);
