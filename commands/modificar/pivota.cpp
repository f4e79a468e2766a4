// PIVOTA: turns a line about its far end until the other one lies where the user says. A wall is built anew there, and
// those that it met close again. With Shift one face goes alone.
#include "ajustes.h"
#include "atraccion.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "muros.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "vista_previa.h"

using namespace engine;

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
            if (trazo.grueso < cerca) trazo.grueso = ajustes.GruesoParticion; // it closed a step
            trazo.lado = LadoDeRecta(eje, movil, midpoint(PrimerExtremoCara(*pareja), SegundoExtremoCara(*pareja))) < 0
                             ? Lado::Derecha
                             : Lado::Izquierda;
        }
        const auto giro = pareja ? std::optional<GiroMuro>(std::in_place, documento, cara.id, eje) : std::nullopt;
        const auto plan = [&](Point hasta) {
            trazo.linea = {eje, hasta};
            return giro->planea(trazo);
        };
        VistaPrevia previa(vista);
        const auto muestra = [&](Point aqui) -> std::vector<Entity> {
            if (!pareja || MismoPunto(eje, aqui)) return {{.shape = Line{eje, aqui}}};
            return previa.muestra(std::array{plan(aqui)});
        };
        std::optional<Atraccion> atraccion;
        if (pareja) atraccion.emplace(vista).desde = eje;
        const auto punto = vista.askPoint({.prompt = textos::AlPunto, .from = eje, .preview = muestra});
        if (!punto || MismoPunto(eje, *punto) || !documento.find(cara.id)) continue;
        Undo paso(documento, "Pivotar");
        if (pareja) {
            const PlanMuro hecho = plan(*punto);
            AplicaMuros(documento, hecho.antes, hecho.despues);
        } else
            documento.change(cara.id, [&](Entity &e) { e.shape = final ? Line{eje, *punto} : Line{*punto, eje}; });
        paso.commit();
    }
}
