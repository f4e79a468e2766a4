/*
 * Adds a point entity of weight 0 at each given position, with colour and size from the settings,
 * and tags it with etiqueta::Segnal before it enters the document.
 */
#include "segnales/marca.h"

#include "ajustes.h"
#include "caras_muro.h"

using namespace engine;

void ColocaSegnales(Document &documento, std::span<const Point> puntos) {
    Undo paso(documento, "Señal");
    for (const Point punto : puntos) {
        Entity marca{.weight = 0,
                     .color = static_cast<Color>(ajustes.ColorSenales),
                     .shape = PointMark{punto, -56 * ajustes.DimensionSenales}};
        marca.editProperties([](Properties &propiedades) { propiedades.add(etiqueta::Segnal, 0); });
        documento.add(marca);
    }
    paso.commit();
}
