// DIST: the distance between two points.
#include "consulta/medida.h"
#include "document/paper.h"
#include "longitud.h"
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

// Measured as dimensions do: between two points in a sheet's window that is the distance in the model.
QString distanciaEntre(const Document &documento, Point desde, Point hasta) {
    const double recta = distance(desde, hasta);
    const Viewport *ventana = viewportUnder(documento, documento.space(), desde, hasta);
    if (!ventana) return TextoMedida(documento, recta);
    const SegunModelo medidas;
    return TextoMedida(documento, recta / ventana->scale);
}

} // namespace

void MideDistancia(TForm1 &dibujo) {
    while (dibujo.sigue())
        if (const auto puntos = PideDosPuntos(*dibujo.MotorDibujo))
            AnotaMedida(dibujo, textos::Distancia, distanciaEntre(dibujo.documento(), puntos->first, puntos->second));
}
