// PIVOTA: turns a line about its far end until the other one lies where the user says. A wall is built anew there, and
// those that it met close again. With Shift one face goes alone.
#include "ajustes.h"
#include "atraccion.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "muros.h"
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "vista_previa.h"

using namespace engine;

namespace {

// The wall as it is drawn anew from its pivot, with the same thickness on the same side.
Trazo trazoDe(const Entity &cara, const Entity &pareja, Point eje, Point movil) {
    const double grueso = GruesoMuro(cara, pareja);
    const Point enfrente = midpoint(PrimerExtremoCara(pareja), SegundoExtremoCara(pareja));
    return {.linea = {eje, movil},
            .grueso = grueso < cerca ? double(ajustes.GruesoParticion) : grueso, // faces in one line have none
            .lado = LadoDeRecta(eje, movil, enfrente) < 0 ? Lado::Derecha : Lado::Izquierda};
}

// Both faces get layer, colour, line type and weight of the old wall.
void copiaAspecto(Document &documento, Id cara, const Entity &modelo) {
    const EntityPtr nueva = documento.find(cara);
    if (!nueva) return;
    for (const Id id : {cara, EntidadEnlazada(documento, *nueva)->id})
        documento.change(id, [&](Entity &e) {
            e.layer = modelo.layer;
            e.color = modelo.color;
            e.linetype = modelo.linetype;
            e.weight = modelo.weight;
        });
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
        if (pareja) trazo = trazoDe(cara, *pareja, eje, movil);

        Undo paso(documento); // without a point for it, the wall stays as it was
        if (pareja) SueltaParaGirar(documento, cara.id, !final);
        VistaPrevia previa(vista);
        const auto muestra = [&](Point aqui) -> Shown {
            trazo.linea.end = aqui;
            return pareja ? previa.muestra(trazo) : Shown(Line{eje, aqui});
        };
        std::optional<Atraccion> atraccion;
        if (pareja) atraccion.emplace(vista).desde = eje;
        const auto punto = vista.askPoint({.prompt = textos::AlPunto, .from = eje, .preview = muestra});
        if (!punto || MismoPunto(eje, *punto)) continue;
        trazo.linea.end = *punto;
        if (pareja)
            copiaAspecto(documento, EjecutaAccionEnMuro(documento, trazo), cara);
        else
            documento.change(cara.id, [&](Entity &e) { e.shape = final ? Line{eje, *punto} : Line{*punto, eje}; });
        paso.commit();
    }
}
