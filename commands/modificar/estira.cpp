// ESTIRA: moves the ends and corners that lie in a window; what crosses its edge is stretched.
#include "avisos.h"
#include "caras_muro.h"
#include "en_muro.h"
#include "ordenes.h"
#include "rectos.h"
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
    const auto enVentana = [&] { return vista.in(una, otra, Reach::Crossing, SelectionPrompt::unlocked()); };
    std::vector<Id> ids = enVentana();
    if (ids.empty()) return FIni->AnadeHistorial(Traduce("En esa ventana no hay nada"));
    const auto base = PideBase(vista, ids);
    if (!base) return;

    // A door on the window's edge moves or stays as a whole: its wall is stretched without it, and cut again.
    Document &documento = dibujo.documento();
    const Transform derecha = Transform::rotate({}, vista.camera().rotation);
    const Box ventana = Box(derecha(una), derecha(otra)).grown(1e-6);
    Undo paso(documento);
    const auto partidas = SacaDeMuros(documento, ids, [&](Point p) { return ventana.contains(derecha(p)); });
    if (!partidas.empty()) ids = enVentana();
    std::erase_if(ids, [&](Id id) { return partidas.contains(id); });
    std::vector<EntityPtr> muros;
    for (const Id id : ids)
        if (EsCaraMuro(documento[id])) muros.push_back(documento.find(id));
    if (!tools::stretch(vista, ids, una, otra, *base, textos::AlPunto)) return;
    DejaRectos(documento, muros, documento.settings().lastPoint - *base);
    int sinSitio = 0;
    for (const auto &[id, dentro] : partidas) {
        if (dentro)
            editing::transform(documento, std::array{id}, Transform::move(documento.settings().lastPoint - *base));
        sinSitio += !MeteEnMuro(documento, id);
    }
    paso.commit();
    if (sinSitio)
        Avisa(Traduce("Carpinterías que no caben en su muro y quedan sin hueco: ") + QString::number(sinSitio));
}
