// How far a reading or a writing is, for the user, who may stop a reading.
#pragma once

#include <functional>

namespace medicion::bc3 {

// Is told the step and its percentage. False: the user wants to stop.
using Progreso = std::function<bool(int paso, int porcentaje)>;

class Avance { // of one step
public:
    Avance(const Progreso &to, int which, qint64 all) : dice(to), paso(which), total(all) { di(0); }
    bool sigue() { // one more is done; false: the user wants to stop
        if (const int percent = int(++hechos * 100 / total); percent > dicho) di(percent);
        return quiere;
    }

private:
    void di(int percent) {
        dicho = percent;
        if (dice) quiere = dice(paso, percent);
    }
    const Progreso &dice;
    const int paso;
    const qint64 total;
    qint64 hechos = 0;
    int dicho = 0;
    bool quiere = true;
};

} // namespace medicion::bc3
