// SIMETRIA: a mirrored copy of what is selected.
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void ReflejaSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<Id> ids = SeleccionaEntidades(vista);
    if (ids.empty()) return;
    const auto eje = PideBase(vista, ids, textos::PrimerPuntoSimetria);
    while (eje && dibujo.sigue())
        if (!tools::mirror(vista, ids, *eje, textos::SegundoPuntoSimetria).empty()) return;
}
