// Page frame and title block as entities of a layout.
#pragma once

#include "hoja.h"

#include "document/document.h"

struct Puestos {
    engine::Id marco, cajetin;
};
Puestos LeePuestos(const engine::Document &documento, engine::LayoutId presentacion); // none in the model

// Stores the print settings and brings frame and title block to their places, with the texts that belong to it. Changes
// only what differs.
void AplicaPlano(engine::Document &documento, engine::LayoutId presentacion, const Plano &plano, Puestos &puestos);
