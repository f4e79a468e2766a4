// ESTIRA: moves the ends and corners that lie in a window; what crosses its edge is stretched.
#include "ordenes.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

using namespace engine;

void EstiraSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto esquinas = PideEsquinas(vista);
    if (!esquinas) return;
    const auto &[una, otra] = *esquinas;
    const std::vector<Id> ids = vista.in(una, otra, Reach::Crossing, SelectionPrompt::unlocked());
    if (ids.empty()) return FIni->AnadeHistorial(Traduce("En esa ventana no hay nada"));
    if (const auto base = PideBase(vista, ids)) tools::stretch(vista, ids, una, otra, *base, textos::AlPunto);
}
