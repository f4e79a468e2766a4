// ESTIRA: moves the ends and corners that lie in a window; what crosses its edge is stretched.
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void EstiraSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto esquinas = PideEsquinas(vista);
    if (!esquinas) return;
    const Box caja(esquinas->first, esquinas->second);
    const std::vector<Id> ids =
        dibujo.documento().in(caja, Reach::Crossing, SelectionPrompt::unlocked(), vista.unitsPerMm());
    if (ids.empty()) return;
    if (const auto base = PideBase(vista, ids)) tools::stretch(vista, ids, caja, *base, textos::AlPunto);
}
