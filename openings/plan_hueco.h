// What a click with an opening on the pointer would do: shown at every move, written at the click.
#pragma once

#include "colocacion.h"
#include "situacion.h"

struct PlanHueco {
    Carpinteria pieza;
    std::optional<CarasMuro> muro;
    std::optional<Hueco> hueco; // none: it hangs free, or doesn't fit there
};
PlanHueco PlaneaHueco(const engine::DrawingView &vista, const AjustesCarpinteria &elegida, engine::Point aqui,
                      const Mano &mano);
Dibujo MuestraHueco(const engine::Document &documento, const PlanHueco &plan, engine::Point aqui, const Mano &mano);
// Cuts the wall, closes it with two jambs and puts the block between them, in one undo step.
void CreaCarpinteria(engine::Document &documento, const PlanHueco &plan);
