// ESTIRA: moves the ends and corners that lie in a window; what crosses its edge is stretched.
#include "avisos.h"
#include "en_muro.h"
#include "estirados.h"
#include "ordenes.h"
#include "seleccion.h"
#include "tocados.h"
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
    const auto dentro = [&](Point p) { return ventana.contains(derecha(p)); };
    const auto partidas = SacaDeMuros(documento, ids, dentro);
    if (!partidas.empty()) ids = enVentana();
    std::erase_if(ids, [&](Id id) { return partidas.contains(id); });
    const std::vector<Id> quietas = SoloTocados(documento, dentro, ids);
    std::erase_if(ids, [&](Id id) { return std::ranges::count(quietas, id) > 0; });
    const auto estira = [&]() -> std::optional<Point> {
        if (!tools::stretch(vista, ids, una, otra, *base, textos::AlPunto)) return {};
        return documento.settings().lastPoint - *base;
    };
    if (!EstiraMuros(documento, dentro, *base, partidas, ids, quietas, estira)) return;
    const auto sinSitio =
        std::ranges::count_if(partidas, [&](const auto &p) { return !MeteEnMuro(documento, p.first); });
    paso.commit();
    if (sinSitio)
        Avisa(Traduce("Carpinterías que no caben en su muro y quedan sin hueco: ") + QString::number(sinSitio));
}
