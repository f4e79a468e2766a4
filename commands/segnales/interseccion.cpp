// SINTERSEC: marks where two lines or curves cross, or would cross if they were longer.
#include "geometry/curves.h"
#include "ordenes.h"
#include "segnales.h"
#include "segunda_entidad.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void ColocaSegnalesInterseccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        const Filter curvas{.kinds = tools::curveKinds};
        const auto a = PideEntidad(vista, textos::PrimerElemento, curvas);
        if (!a) continue;
        // A copy, so that the first shape stays as it was picked while the second question runs.
        const Shape primera = documento[a->id].shape;
        // Without the exception the same curve could be picked twice and be crossed with itself.
        const Filter otras{.kinds = tools::curveKinds, .except = {a->id}};
        const auto b = PideSegundaEntidad(dibujo, a->id, {.prompt = textos::SegundoElemento, .filter = otras});
        if (!b) continue;
        // Both curves may be lengthened: a line from (0,0) to (1,0) and one from (3,1) to (3,2)
        // don't touch, yet give a mark at (3,0).
        const auto cortes = curves::intersections(primera, documento[b->id].shape, curves::Extend::Both);
        if (cortes.empty()) vista.refuse(Traduce("No se cortan"));
        ColocaSegnales(documento, cortes);
    }
}
