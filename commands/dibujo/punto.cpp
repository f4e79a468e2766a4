// PUNTO: points, one at each click.
#include "ordenes.h"
#include "textos.h"
#include "ventana_dibujo.h"

void DibujaPunto(TForm1 &dibujo) {
    while (dibujo.sigue())
        if (const auto punto = dibujo.MotorDibujo->askPoint({.prompt = textos::IndiquePunto}))
            dibujo.documento().add(engine::PointMark{*punto});
}
