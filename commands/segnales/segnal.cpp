// SEÑAL: a mark at each click.
#include "ordenes.h"
#include "segnales.h"
#include "textos.h"
#include "ventana_dibujo.h"

void ColocaSegnal(TForm1 &dibujo) {
    // An answer without a point places nothing; sigue() alone decides whether the question comes
    // again.
    while (dibujo.sigue())
        if (const auto punto = dibujo.MotorDibujo->askPoint({.prompt = textos::IndiquePunto}))
            ColocaSegnales(dibujo.documento(), std::array{*punto});
}
