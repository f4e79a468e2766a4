// What was taken off a drawing at one go: it can be taken back, and brought again as it was.
#pragma once

#include "tablas.h"

namespace medicion {

// Made before the first row is written, and finished after the last one.
class TomaHecha {
public:
    TomaHecha() = default; // of nothing
    explicit TomaHecha(Base &base);
    void termina(Base &base);

    // With all that hangs on it, and what was typed there since then. Inside Haz, both.
    void quita(Base &base);
    void devuelve(Base &base); // but for what has lost its place

private:
    struct Tramo { // of keys
        qint64 tras = 0, hasta = 0;
        bool tiene(qint64 id) const { return id > tras && id <= hasta; }
    };
    std::array<Tramo, 3> hecho{}; // rooms, faces, objects
    std::vector<Recinto> recintos{};
    std::vector<Paramento> paramentos{};
    std::vector<Objeto> objetos{};
    std::vector<Calidad> calidades{};
};

} // namespace medicion
