// ACOLINEAL: dimensions along the drawing's horizontal and vertical axes.
#include "cotas/cota_lineal.h"

#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

Id ColocaCotaLineal(TForm1 &dibujo, Point desde, Point hasta) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto enPantalla = [&] { return dibujo.documento().settings().orthoAngle; };
    double angulo = 0;
    const auto cambio = [&] {
        if (enPantalla() != angulo) vista.interrupt();
    };
    Id cota;
    do {
        angulo = enPantalla();
        const auto conexion = QObject::connect(&dibujo, &TForm1::ajustesCambiados, &vista, cambio);
        cota = tools::dimension(vista, Dimension::Linear, hasta, desde, textos::IndiquePunto, angulo);
        QObject::disconnect(conexion);
    } while (!cota && dibujo.sigue() && enPantalla() != angulo);
    return cota;
}

void AcotaLineal(TForm1 &dibujo) {
    while (dibujo.sigue())
        if (const auto puntos = PideDosPuntos(*dibujo.MotorDibujo))
            ColocaCotaLineal(dibujo, puntos->first, puntos->second);
}
