// PIVOTA: turns a line about its far end until the other one lies where the user says. A wall is built anew there, and
// those that it met close again. With Shift one face goes alone.
#include "atraccion.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "muros.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"

#include <QScopeGuard>

using namespace engine;

namespace {

// A new wall like the one with that face.
void levantaMuro(Document &documento, const Entity &cara, const Trazo &trazo) {
    const Current antes = documento.current();
    const auto repone = qScopeGuard([&] { documento.setCurrent(antes); });
    documento.changeCurrent([&](Current &actual) {
        actual.layer = cara.layer;
        actual.color = cara.color;
        actual.linetype = cara.linetype;
        actual.weight = cara.weight;
    });
    RehaceExtremosMuro(documento, cara.id);
    EjecutaAccionEnMuro(documento, trazo);
}

} // namespace

void PivotaEntidad(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        const auto elegida = PideEntidad(vista, textos::SeleccioneEntidad, {.kinds = {Kind::Line}, .locked = false});
        if (!elegida) continue;
        const Entity cara = documento[elegida->id];
        const Line linea = *cara.as<Line>();
        const bool final = distance(elegida->at, linea.end) < distance(elegida->at, linea.start);
        const Point eje = final ? linea.start : linea.end, movil = final ? linea.end : linea.start;
        const EntityPtr pareja =
            EsCaraMuro(cara) && !ConTecla(vista, Qt::ShiftModifier) ? EntidadEnlazada(documento, cara) : nullptr;
        Trazo trazo;
        if (pareja) {
            trazo.grueso = GruesoMuro(cara, *pareja);
            trazo.lado = LadoDeRecta(eje, movil, midpoint(PrimerExtremoCara(*pareja), SegundoExtremoCara(*pareja))) < 0
                             ? Lado::Derecha
                             : Lado::Izquierda;
        }
        const auto vistaPrevia = [&](Point aqui) -> std::vector<Entity> {
            if (!pareja || MismoPunto(eje, aqui)) return {{.shape = Line{eje, aqui}}};
            const auto [una, otra] = MuroSobre({eje, aqui}, trazo.grueso, trazo.lado).caras;
            return {{.shape = Line(una)}, {.shape = Line(otra)}};
        };
        std::optional<Atraccion> atraccion;
        if (pareja) atraccion.emplace(vista).desde = eje;
        const auto punto = vista.askPoint({.prompt = textos::AlPunto, .from = eje, .preview = vistaPrevia});
        if (!punto || MismoPunto(eje, *punto) || !documento.find(cara.id)) continue;
        trazo.linea = {eje, *punto};
        Undo paso(documento, "Pivotar");
        if (pareja)
            levantaMuro(documento, cara, trazo);
        else
            documento.change(cara.id, [&](Entity &e) { e.shape = final ? Line{eje, *punto} : Line{*punto, eje}; });
        paso.commit();
    }
}
