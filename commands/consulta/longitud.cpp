// LONG: the length of a line or curve, which stays marked until the next one is picked.
#include "consulta/medida.h"
#include "geometry/curves.h"
#include "ordenes.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

#include <QScopeGuard>

using namespace engine;

void MideLongitud(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto sinResalte = qScopeGuard([&vista] { vista.setHighlight({}); });
    while (dibujo.sigue()) {
        const auto entidad = PideEntidad(vista, textos::IndiqueEntidad, {.kinds = tools::curveKinds});
        vista.setHighlight({});
        if (!entidad) continue;
        vista.setHighlight(std::array{entidad->id});
        const Document &documento = dibujo.documento();
        AnotaMedida(dibujo, Traduce("Longitud: "),
                    TextoMedida(documento, curves::length(documento[entidad->id].shape)));
    }
}
