// What a unit of a drawing is: an index of FactoresUnidad. It is kept with the drawing.
#pragma once

#include "ajustes.h"
#include "document/document.h"

namespace etiqueta { // of the model's print: corners of its window, its scale as typed
inline const QString VentanaImpresa = "VARKO_VENTANA", EscalaImpresa = "VARKO_ESCALA";
}

// `unknown`: where the drawing doesn't tell.
inline int UnidadDe(int realUnits, int unknown = ajustes.UnidadesReales) {
    const int unit = std::abs(realUnits) - 1;
    return unit >= 0 && unit < static_cast<int>(FactoresUnidad.size()) ? unit : unknown;
}
inline int UnidadDe(const engine::Document &document, int unknown = ajustes.UnidadesReales) {
    return UnidadDe(document.settings().realUnits, unknown);
}

// `sure`: somebody said so; else it is the one in which the drawing was opened.
inline void PonUnidad(engine::Document &document, int unit, bool sure) {
    document.changeSettings([&](engine::Settings &values) { values.realUnits = sure ? unit + 1 : -unit - 1; });
}

void PonUnidadCotas(engine::Document &document, int unit); // in which its dimensions measure

bool SoloEnPapel(const engine::Document &document, engine::BlockId block); // sheets have it, the model doesn't

// The border of a drawing: all that is in it stays as large as it is, and is measured in that unit from now on. Sheets
// are paper and stay as they are; their windows go on showing the same. No undo step; the view is left to its window.
void ConvierteUnidad(engine::Document &document, int unit);
// Of what comes from a sheet, only the windows into the model know a unit; they go on showing as much.
void ConvierteVentanas(engine::Document &document, int from, int unit);
