// ESTIRA: moves the ends and corners that lie in a window; what crosses its edge is stretched.
#include "avisos.h"
#include "cara.h"
#include "caras_muro.h"
#include "en_muro.h"
#include "estirados.h"
#include "geometria_plana.h"
#include "hueco_muro.h"
#include "ordenes.h"
#include "seleccion.h"
#include "tocados.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

using namespace engine;

namespace {

// Whether a piece of a wall has gone past its other end, over the wall or the opening that follows there, or ends in one.
bool tapaLoQueSigue(const Document &documento, const std::vector<EntityPtr> &caras) {
    static const Filter lineas{.kinds = {Kind::Line}, .tags = {etiqueta::Muro, etiqueta::Mocheta}};
    return std::ranges::any_of(caras, [&](const EntityPtr &antes) {
        const Line *suya = antes->as<Line>(), *nueva = documento[antes->id].as<Line>();
        if ((!MismoPunto(suya->start, nueva->start) && EnHueco(documento, nueva->start)) ||
            (!MismoPunto(suya->end, nueva->end) && EnHueco(documento, nueva->end)))
            return true;
        const Point rumbo = suya->end - suya->start, ahora = nueva->end - nueva->start;
        const double largos = length(rumbo) * length(ahora);
        if (dot(rumbo, ahora) > -0.999 * largos || length(ahora) < cerca || length(rumbo) < cerca) return false;
        const Point fija = MismoPunto(suya->start, nueva->start) ? suya->start : suya->end;
        return MismoPunto(fija, fija == suya->start ? nueva->start : nueva->end) &&
               std::ranges::any_of(documento.at(fija, cerca, lineas), [&](Id id) {
                   const Line &otra = *documento[id].as<Line>();
                   return id != antes->id &&
                          (EsMocheta(documento[id]) || std::abs(cross(otra.end - otra.start, rumbo)) <
                                                           0.001 * length(otra.end - otra.start) * length(rumbo));
               });
    });
}

} // namespace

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
    std::vector<EntityPtr> caras;
    for (const Id id : AgrupaEnlazados(documento, ids))
        if (EsCaraMuro(documento[id]) && documento[id].kind() == Kind::Line) caras.push_back(documento.find(id));
    const auto estira = [&]() -> std::optional<Point> {
        if (!tools::stretch(vista, ids, una, otra, *base, textos::AlPunto)) return {};
        return documento.settings().lastPoint - *base;
    };
    if (!EstiraMuros(documento, dentro, *base, partidas, ids, quietas, estira)) return;
    if (tapaLoQueSigue(documento, caras)) return Avisa(Traduce("Ahí taparía otro muro o un hueco: no se ha estirado"));
    const auto sinSitio =
        std::ranges::count_if(partidas, [&](const auto &p) { return !MeteEnMuro(documento, p.first); });
    paso.commit();
    if (sinSitio)
        Avisa(Traduce("Carpinterías que no caben en su muro y quedan sin hueco: ") + QString::number(sinSitio));
}
