// RECORTA: cuts off lines and curves where others cross them. Without a selection everything in sight cuts. A new piece
// of a wall's face is a plain line, since it has no other face.
#include "ordenes.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

using namespace engine;

void RecortaEntidades(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<Id> bordes = SeleccionaEntidades(vista);
    if (dibujo.sigue())
        tools::trim(vista, bordes, Traduce("Indique la parte a recortar"),
                    [] { FIni->AnadeHistorial(Traduce("Ahí no la corta nada")); });
}
