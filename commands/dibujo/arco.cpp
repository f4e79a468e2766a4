// ARCO: through three points (P), or by centre, start and end (R). The horizontal and vertical mode rests meanwhile.
#include "comandos.h"
#include "interprete.h"
#include "opciones_trazado.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

namespace {

void dibujaArco(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const SinOrto libre(dibujo.documento());
    while (dibujo.sigue())
        if (formaArco == "P")
            tools::arc(vista, tools::ArcBy::ThreePoints, textos::IndiquePrimerPunto, textos::IndiqueSegundoPunto,
                       textos::IndiqueUltimoPunto);
        else
            tools::arc(vista, tools::ArcBy::CentreStartEnd, textos::IndiqueCentro, textos::IndiquePrimerPunto,
                       textos::IndiqueUltimoPunto);
}

} // namespace

void RegistraArco(Registro &registro) {
    registro.orden(comando::Arco, dibujaArco);
    registro.opcion(comando::Arco, OpcionPalabra(formaArco, {"P", "R"}), textos::FormasArco);
}
