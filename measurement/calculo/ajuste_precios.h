// Second prices that make a budget come out as the user wants it.
#pragma once

#include "numeros.h"

#include <vector>

namespace medicion {

struct PartidaAjuste {
    qint64 IdPartida = 0;
    double TotalMedicion = 0, Precio1 = 0, Precio2 = 0;
    double Ppto1() const { return Redondeo(TotalMedicion * Precio1); }
    double Ppto2() const { return Redondeo(TotalMedicion * Precio2); }
};

// Spreads the difference over all items in proportion to their first budgets, then cent by cent while that comes
// nearer. Nothing changes where the first budget is 0.
void AjustaPresup(std::vector<PartidaAjuste> &partidas, double objetivo);

} // namespace medicion
