// Blocks and openings of the drawing as the measurement counts them.
#pragma once

#include "referencias.h"

namespace medicion {

struct Pieza { // equal ones count together
    QString nombre, texto;
    QString referencia{};
    double ancho = 0, alto = 0; // metres, of an opening; 0: nobody knows
    friend bool operator<(const Pieza &a, const Pieza &b) {
        const int orden = a.nombre.compare(b.nombre, Qt::CaseInsensitive);
        return orden ? orden < 0
                     : std::tie(a.nombre, a.referencia, a.ancho) < std::tie(b.nombre, b.referencia, b.ancho);
    }
};

Pieza LeeBloque(const engine::Document &documento, const engine::Insert &bloque);
// An insert, or a jamb where there is none.
Pieza LeeAbertura(const engine::Document &documento, const engine::Entity &abertura, const Referencias &referencias);

// One object for those that are equal, with as many units, at the place that `donde` names. Inside EnTransaccion.
void AnadePiezas(Base &base, const std::vector<Pieza> &piezas, const Objeto &donde, int signo = 1);

} // namespace medicion
