/*
 * Sets Precio2 of each item from its share of the difference, then uses single cents to make up
 * for what rounding the prices left over. The caller's vector is left in another order, so items
 * must be found by IdPartida afterwards.
 */
#include "ajuste_precios.h"

#include <algorithm>
#include <numeric>

namespace medicion {

void AjustaPresup(std::vector<PartidaAjuste> &partidas, double objetivo) {
    const auto total = [&](auto budget) {
        return std::accumulate(partidas.begin(), partidas.end(), 0.0,
                               [&](double sum, const PartidaAjuste &item) { return sum + (item.*budget)(); });
    };
    const double before = total(&PartidaAjuste::Ppto1);
    // The shares are divided by this sum.
    if (Redondeados(before) == 0) return;
    // Large quantities come first: their cents are the coarse steps, and small ones can fill what
    // remains.
    std::ranges::stable_sort(partidas, std::greater(),
                             [](const PartidaAjuste &item) { return std::pair(item.TotalMedicion, item.Ppto1()); });
    for (PartidaAjuste &item : partidas) {
        const double more =
            item.TotalMedicion != 0 ? (objetivo - before) * item.Ppto1() / before / item.TotalMedicion : 0;
        item.Precio2 = Redondeados(item.Precio1 + more);
    }

    const auto rest = [&] { return Redondeados(objetivo - total(&PartidaAjuste::Ppto2)); };
    double missing = rest();
    for (int pass = 0; pass < 50 && !SameFloat(missing, 0); ++pass)
        for (PartidaAjuste &item : partidas) {
            if (item.TotalMedicion == 0 || item.Precio1 == 0) continue;
            // With 0.07 missing, a cent on 10 units would move 0.10 and is skipped; on 5 units it
            // moves 0.05 and leaves 0.02.
            if (SameFloat(missing, 0) || std::abs(missing) < Redondeados(std::abs(item.TotalMedicion) * 0.01)) continue;
            const double step = std::copysign(0.01, missing * item.TotalMedicion); // a dearer credit lowers the budget
            if (step < 0 && item.Precio2 <= 1) continue;                           // no price sinks to nothing
            item.Precio2 = Redondeados(item.Precio2 + step);
            missing = rest();
        }
}

} // namespace medicion
