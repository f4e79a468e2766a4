// COPIA: copies what is selected, again and again from the same point. The last copy may be repeated.
#include "ordenes.h"
#include "repeticion.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void CopiaSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<Id> ids = SeleccionaEntidades(vista);
    if (ids.empty()) return;
    const auto base = PideBase(vista, ids);
    while (base && dibujo.sigue()) {
        const QString indicacion = ConTecla(vista, Qt::ControlModifier) ? textos::IndiqueUltimoPunto : textos::AlPunto;
        if (const auto copias = tools::copy(vista, ids, *base, indicacion); !copias.empty())
            RecuerdaDesplazamiento(dibujo, {ids, copias, *base, dibujo.documento().settings().lastPoint});
    }
}
