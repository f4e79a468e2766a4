// DIST: the distance between two points.
#include "consulta/medida.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"

void MideDistancia(TForm1 &dibujo) {
    while (dibujo.sigue())
        if (const auto puntos = PideDosPuntos(*dibujo.MotorDibujo))
            AnotaMedida(dibujo, textos::Distancia, distance(puntos->first, puntos->second));
}
