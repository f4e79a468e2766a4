// A wall that is stretched, from corner to corner: pieces in line, with the partitions and openings between them.
#pragma once

#include "cara.h"

#include <functional>

// So far apart may be what was reckoned in two ways; more far from the origin.
inline double Redondeo(engine::Point p) {
    return cerca / 1000 + 1e-13 * (std::abs(p.x) + std::abs(p.y));
}

struct TramoEstirado {
    std::array<Cara, 2> antes{}, ahora{};
    std::array<Cara, 2> enteras{}; // as far as both faces go on
    int firme = 0;                 // the face that the other one follows
    bool gira = false;

    double giro(engine::Point desde, engine::Point hasta) const { return giro(desde, hasta, firme); }
    double giro(engine::Point desde, engine::Point hasta, int lado) const;
    engine::Transform lleva(engine::Point p, int extremo) const; // as far from that end as it was
    // Its line goes through that corner, not through the end of a step that leads on beyond.
    void pasaPor(engine::Point esquina, int lado);
    void mueve(const std::function<engine::Point(engine::Point)> &movido);
};
