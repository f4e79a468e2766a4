// SEÑAL: a mark at each click.
#include "ordenes.h"
#include "segnales.h"
#include "textos.h"
#include "ventana_dibujo.h"

void ColocaSegnal(TForm1 &ventana) {
    while (ventana.sigue())
        if (const auto punto = ventana.MotorDibujo->askPoint({.prompt = textos::IndiquePunto}))
            ColocaSegnales(ventana.documento(), std::array{*punto});
}
