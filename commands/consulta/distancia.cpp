// DIST: the distance between two points.
#include "consulta/medida.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"

void MideDistancia(TForm1 &ventana) {
    while (ventana.sigue())
        if (const auto puntos = PideDosPuntos(*ventana.MotorDibujo))
            AnotaMedida(ventana, textos::Distancia, distance(puntos->first, puntos->second));
}
