// The settings of the print window that a layout keeps, as its extended items.
#pragma once

#include "hoja.h"
#include "marco.h"

// `antes`: what the window showed last. A layout without items takes printer, scale, margins and title-block size from
// there.
AjustesImpresion LeeAjustes(const engine::Document &documento, engine::LayoutId presentacion,
                            const AjustesImpresion &antes);
void GuardaAjustes(engine::Document &documento, engine::LayoutId presentacion, const AjustesImpresion &ajustes,
                   const Puestos &puestos);
