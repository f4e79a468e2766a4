/*
 * Builds a new document with the background, palette and entity colour of the user's drawing, for
 * samples to be drawn in.
 */
#include "estilos/hoja_muestra.h"

using namespace engine;

HojaMuestra::HojaMuestra(const Document &documento) {
    hoja.change(hoja.activeLayout(),
                [&](Layout &modelo) { modelo.background = documento.layouts()[documento.activeLayout()].background; });
    hoja.changeSettings([&](Settings &valores) { valores.palette = documento.settings().palette; });
    const Current &nuevas = documento.current();
    // The sheet lacks the drawing's layers, so colour by layer is resolved here.
    color = nuevas.color == colorByLayer ? documento.layers()[nuevas.layer].color : nuevas.color;
}
