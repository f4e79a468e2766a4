// DESPLAZA: moves what is selected. With Ctrl at the first point a copy goes, and may be repeated.
#include "ordenes.h"
#include "repeticion.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void DesplazaSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<Id> ids = SeleccionaEntidades(vista);
    if (ids.empty()) return;
    const auto base = PideBase(vista, ids);
    if (!base) return;
    if (!ConTecla(vista, Qt::ControlModifier))
        tools::move(vista, ids, *base, textos::AlPunto);
    else if (const auto copias = tools::copy(vista, ids, *base, textos::AlPunto); !copias.empty())
        RecuerdaDesplazamiento(dibujo, {ids, copias, *base, dibujo.documento().settings().lastPoint});
}
