// A room of the drawing, and what it becomes in the measurement.
#pragma once

#include "referencias.h"

namespace medicion {

struct Pieza { // a block or an opening; equal ones count together
    QString nombre, referencia{};
    double ancho = 0; // metres, of the user's own joinery: its name doesn't say
    friend bool operator<(const Pieza &a, const Pieza &b) {
        const int orden = a.nombre.compare(b.nombre, Qt::CaseInsensitive);
        return orden ? orden < 0
                     : std::tie(a.nombre, a.referencia, a.ancho) < std::tie(b.nombre, b.referencia, b.ancho);
    }
};
struct RecintoMedido { // in metres, whatever the drawing's unit
    engine::Polyline contorno{};
    bool sinLados = false;             // the outline is that of a hatch
    double area = 0, perimetro = 0;    // two decimals
    std::vector<Pieza> carpinterias{}; // in its walls
    std::vector<Pieza> objetos{};      // inside
};
// An insert, or a jamb where there is none.
Pieza LeeAbertura(const engine::Document &documento, const engine::Entity &abertura, const Referencias &referencias);
RecintoMedido LeeRecinto(const engine::Document &documento, engine::Polyline contorno, const Referencias &referencias);

struct OpcionesRecinto {
    bool nuevo = true;
    QString nombre{};
    bool perimetro = true, agrupa = true, suelo = true, techo = true;
    bool carpinterias = true, cuenta = false, objetos = true; // openings are counted, not deducted
    QString calidadV = "IV-TIPO", calidadS = "IS-TIPO", calidadT = "IT-TIPO";
};
struct Tomado {                        // what came into the measurement
    qint64 recinto = 0, paramento = 0; // the first one
};
// Into that floor as a new room (0: the first floor), or into the room that is there. Inside Haz.
Tomado AnadeRecinto(Base &base, const RecintoMedido &medido, const OpcionesRecinto &opciones, qint64 planta,
                    qint64 recinto);

// One object for those that are equal, with as many units, at the place that `donde` names. Inside Haz.
void AnadePiezas(Base &base, const std::vector<Pieza> &piezas, const Objeto &donde, int signo = 1);

} // namespace medicion
