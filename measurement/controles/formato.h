// How values of the measurement are shown and typed: "1.234,50 €".
#pragma once

#include "registros.h"

namespace medicion {

inline bool EsNumero(Formato formato) {
    return formato >= Formato::Entero;
}
QString TextoDe(const QVariant &valor, Formato formato);
QString TextoParaEditar(const QVariant &valor, Formato formato); // without thousands and units
// Nothing typed: Null. What is not wholly such a number: as it was.
QVariant ValorDe(const QString &tecleado, Formato formato, const QVariant &antes);

} // namespace medicion
