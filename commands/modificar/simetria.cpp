// SIMETRIA: a mirrored copy of what is selected.
#include "ordenes.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void ReflejaSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<Id> ids = SeleccionaEntidades(vista);
    if (ids.empty()) return;
    const auto eje = PideBase(vista, ids, Traduce("Primer punto del eje de simetría"));
    while (eje && dibujo.sigue())
        if (!tools::mirror(vista, ids, *eje, Traduce("Segundo punto del eje de simetría")).empty()) return;
}
