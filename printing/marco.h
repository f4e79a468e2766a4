// Page frame and title block as entities of a layout.
#pragma once

#include "hoja.h"

#include "document/document.h"

// What the user fills in a title block. Its name is the text that stands there until he does.
struct Campo {
    QString nombre;
    engine::Text texto; // in the block
};
std::vector<Campo> CamposDe(const engine::Document &documento, engine::BlockId bloque);
void LeeEscritos(const engine::Document &documento, engine::LayoutId presentacion, Escritos &escritos); // on a sheet

struct Puestos {
    engine::Id marco, cajetin;
    std::vector<engine::Id> campos{}; // texts of the title block in the model; on a sheet they stay
};
Puestos LeePuestos(const engine::Document &documento, engine::LayoutId presentacion); // none in the model

// Stores the print settings and brings frame and title block to their places, with the texts that stand in it. Changes
// only what differs.
void AplicaPlano(engine::Document &documento, engine::LayoutId presentacion, const Plano &plano, Puestos &puestos);
void QuitaMarco(engine::Document &documento, Puestos &puestos);
