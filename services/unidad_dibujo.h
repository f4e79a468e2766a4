// What a unit of a drawing is: an index of FactoresUnidad. It is kept with the drawing.
#pragma once

#include "ajustes.h"
#include "document/document.h"

// `unknown`: where the drawing doesn't tell.
inline int UnidadDe(const engine::Document &document, int unknown = ajustes.UnidadesReales) {
    const int unit = std::abs(document.settings().realUnits) - 1;
    return unit >= 0 && unit < static_cast<int>(FactoresUnidad.size()) ? unit : unknown;
}

// `sure`: somebody said so; else it is the one in which the drawing was opened.
inline void PonUnidad(engine::Document &document, int unit, bool sure) {
    document.changeSettings([&](engine::Settings &values) { values.realUnits = sure ? unit + 1 : -unit - 1; });
}
