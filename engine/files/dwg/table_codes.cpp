/*
 * Converts between line weights in hundredths and their five-bit numbers, which are places in
 * lineWeights, except that 29 to 31 stand for -1 to -3; a width not in the table becomes 31.
 */
#include "files/dwg/table_codes.h"

#include "files/exchange/codes.h"

namespace engine::files::dwg {

int hundredthsOf(int weight) {
    weight &= 31;
    if (weight < int(std::size(lineWeights))) return lineWeights[weight];
    return weight < 29 ? -3 : 28 - weight;
}

int weightNumber(int hundredths) {
    if (hundredths < 0) return 28 - std::max(hundredths, -3);
    const auto *found = std::find(std::begin(lineWeights), std::end(lineWeights), hundredths);
    return found == std::end(lineWeights) ? 31 : static_cast<int>(found - std::begin(lineWeights));
}

} // namespace engine::files::dwg
