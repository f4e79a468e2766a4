// A room of the drawing, and what it becomes in the measurement.
#pragma once

#include "piezas.h"
#include "toma.h"

namespace medicion {

struct RecintoMedido { // in metres, whatever the drawing's unit
    engine::Polyline contorno{};
    bool sinLados = false;             // the outline is that of a hatch
    double area = 0, perimetro = 0;    // two decimals
    std::vector<Pieza> carpinterias{}; // in its walls
    std::vector<Pieza> objetos{};      // inside
};
RecintoMedido LeeRecinto(const engine::Document &documento, engine::Polyline contorno, const Referencias &referencias);

struct OpcionesRecinto {
    bool nuevo = true;
    QString nombre{};
    bool perimetro = true, agrupa = true, suelo = true, techo = true;
    bool carpinterias = true, cuenta = false, objetos = true; // openings are counted, not deducted
    QString calidadV = "IV-TIPO", calidadS = "IS-TIPO", calidadT = "IT-TIPO";
};
// Into a new room or the current one. Inside EnTransaccion.
Tomado AnadeRecinto(Modulo &modulo, const RecintoMedido &medido, const OpcionesRecinto &opciones);

} // namespace medicion
