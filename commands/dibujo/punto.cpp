// PUNTO: points, one at each click.
#include "ordenes.h"
#include "textos.h"
#include "ventana_dibujo.h"

void DibujaPunto(TForm1 &ventana) {
    while (ventana.sigue())
        if (const auto punto = ventana.MotorDibujo->askPoint({.prompt = textos::IndiquePunto}))
            ventana.documento().add(engine::PointMark{*punto});
}
