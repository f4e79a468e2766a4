// PARTE: takes out what lies between two points of a line or curve; of a wall on both faces.
#include "parte.h"
#include "caras_muro.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void EnlazaRestos(Document &documento, Id cara, Id resto, Id otroResto) {
    if (resto && otroResto)
        (EsMocheta(documento[cara]) ? EnlazaMochetas : EnlazaCarasMuro)(documento, resto, otroResto);
    else
        documento.change(resto ? resto : otroResto,
                         [](Entity &pieza) { pieza.editProperties([](Properties &p) { p.items.clear(); }); });
}

void ParteEntidad(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        const auto elegida =
            PideEntidad(vista, textos::SeleccioneEntidad, {.kinds = tools::curveKinds, .locked = false});
        if (!elegida) continue;
        const auto desde = vista.askPoint({.prompt = textos::IndiquePrimerPunto});
        if (!desde || !documento.find(elegida->id)) continue;
        const EntityPtr pareja = EntidadEnlazada(documento, documento[elegida->id]);
        Undo paso(documento, "Partir");
        const auto partida = tools::breakAt(vista, *elegida, *desde, textos::IndiqueSegundoPunto);
        if (!partida.done && vista.word().isEmpty() && !vista.comesBack() && dibujo.sigue())
            vista.refuse(Traduce("Entre esos puntos no hay nada que quitar"));
        if (!partida.done) continue;
        editing::Broken otra;
        if (pareja) {
            const Point hasta = documento.settings().lastPoint;
            const auto [inicio, fin] = tools::aroundPicked(pareja->shape, elegida->at, *desde, hasta);
            otra = editing::breakAt(documento, pareja->id, inicio, fin);
        }
        EnlazaRestos(documento, elegida->id, partida.rest, otra.rest);
        if (pareja) LimpiaEnlaces(documento, std::array{elegida->id, pareja->id});
        paso.commit();
    }
}
