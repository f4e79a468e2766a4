// TGCIREXT and TGCIRINT: the two lines that touch two circles, beside them or crossing between them.
#include "dibujo/tangentes.h"
#include "ordenes.h"
#include "segunda_entidad.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

// Each round takes two circles and adds their tangents; without a first or a second circle it
// starts over with the first.
void rectaTangenteCirculos(TForm1 &dibujo, Tangentes cuales) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    while (dibujo.sigue()) {
        const Filter circulos{.kinds = {Kind::Circle}};
        const auto a = PideEntidad(vista, Traduce("Indique el primer círculo "), circulos);
        if (!a) continue;
        // The first circle is copied into the lambda, while the second is looked up at each call.
        // The same lambda feeds the preview, the test and the final lines, so they agree.
        const auto tangentes = [&, primero = *documento[a->id].as<Circle>()](const Picked &b) {
            return TangentesDosCirculos(primero, *documento[b.id].as<Circle>(), cuales);
        };
        const auto b = PideSegundaEntidad(
            dibujo, a->id,
            {.prompt = Traduce("Indique el segundo círculo "), .filter = circulos, .preview = tangentes});
        if (!b) continue;
        // After a refusal the code runs on: the loop below finds no lines and adds nothing.
        if (tangentes(*b).empty()) vista.refuse(Traduce("Esos círculos no tienen esas tangentes"));
        // Both tangents go into one step, so a single undo takes them back together.
        Undo paso(documento);
        for (const Line &linea : tangentes(*b))
            documento.add(linea);
        paso.commit();
    }
}

} // namespace

void DibujaTangenteExterior(TForm1 &dibujo) {
    rectaTangenteCirculos(dibujo, Tangentes::Exteriores);
}

void DibujaTangenteInterior(TForm1 &dibujo) {
    rectaTangenteCirculos(dibujo, Tangentes::Interiores);
}
