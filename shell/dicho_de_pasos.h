// What the history tells of the steps of a drawing goes when they are undone, and comes back with them.
#pragma once

#include <QStringList>

#include <vector>

class DichoDePasos {
public:
    void empieza(std::uint64_t version); // of the drawing before the step
    void acaba();
    void sigue(std::uint64_t version); // after an undo or redo

private:
    struct Paso {
        std::uint64_t antes;
        int desde, hasta; // lines of the history
        QStringList callado{};
    };
    std::vector<Paso> pasos{}; // of which it has told something
    Paso ultimo{};
};
