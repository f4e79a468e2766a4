#include "largos_recordados.h"

#include <vector>

namespace {

std::vector<double *> &todos() { // there before the first tool names its own
    static std::vector<double *> largos;
    return largos;
}

} // namespace

LargosRecordados::LargosRecordados(std::initializer_list<double *> largos) {
    todos().insert(todos().end(), largos);
}

void LargosRecordados::cambiaUnidad(double factor) {
    for (double *largo : todos())
        *largo *= factor;
}
