// CONVPOLILINEA: one polyline out of lines, arcs and polylines that touch.
#include "avisos.h"
#include "ordenes.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void ConvierteEnPolilinea(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const std::vector<Id> ids = SeleccionaEntidades(*dibujo.MotorDibujo);
    if (ids.empty()) return;
    Undo paso(documento);
    if (!editing::join(documento, ids)) return Avisa(Traduce("No se pudo construir la Polilínea"));
    for (const Id id : ids)
        documento.remove(id);
    paso.commit();
}
