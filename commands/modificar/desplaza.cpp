// DESPLAZA: moves what is selected. With Ctrl at the first point a copy goes, and may be repeated.
#include "acaban_en_movido.h"
#include "ocultos.h"
#include "ordenes.h"
#include "repeticion.h"
#include "seleccion.h"
#include "tocados.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void DesplazaSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const std::vector<Id> ids = ParaLlevar(vista.document(), SeleccionaEntidades(vista));
    if (ids.empty()) return;
    const auto base = PideBase(vista, ids);
    if (!base) return;
    if (!ConTecla(vista, Qt::ControlModifier)) {
        const auto hasta = tools::target(vista, ids, *base, textos::AlPunto);
        if (!hasta) return;
        std::vector<Id> van = ids;
        const auto quedan = QuedanDetras(vista.document(), ids, *hasta - *base);
        std::erase_if(van, [&](Id id) { return quedan.contains(id); });
        for (const Id id : EsquinasRedondas(vista.document(), van, *hasta - *base))
            van.push_back(id);
        tools::move(vista, van, *base, *hasta);
        return;
    }
    const Originales originales = OriginalesDe(vista.document(), ids);
    if (const auto copias = tools::copy(vista, ids, *base, textos::AlPunto); !copias.empty())
        RecuerdaDesplazamiento(dibujo, {originales, copias, *base, dibujo.documento().settings().lastPoint});
}
