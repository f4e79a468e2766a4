// Elements by what they are and how they are drawn.
#pragma once

#include "elementos_activos.h"

struct ClaseElegida {
    Clase clase;        // Ninguna: any joinery
    QString variante{}; // as Variante has it; empty: all of that kind
};
// A list that is empty admits everything.
struct Atributos {
    std::vector<ClaseElegida> clases{};
    std::vector<engine::LayerId> capas{};
    std::vector<engine::Color> colores{};
    std::vector<engine::LinetypeCode> tiposLinea{};
    std::vector<float> grosores{};
};

int MilimetrosGrueso(double dibujado); // of a wall: whole ones, the same for all that were drawn alike
QString TextoGrueso(double dibujado);  // in metres
// What tells elements of one kind apart: a wall's thickness, an opening's sizes, a block's or a style's name. Those of
// openings are a block's name; TamanosCarpinteria has them in words.
QString Variante(const engine::Document &documento, const engine::Entity &entidad);
bool Cumple(const engine::Document &documento, const engine::Entity &entidad, const Atributos &atributos);
