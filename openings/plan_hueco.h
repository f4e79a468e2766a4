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
// One step: the cut wall, its jambs, and the block.
void CreaCarpinteria(engine::Document &documento, const PlanHueco &plan);
