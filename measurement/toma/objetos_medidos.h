// Figures and blocks that the user selects, and what they become in the measurement.
#pragma once

#include "piezas.h"
#include "toma.h"

namespace medicion {

struct FiguraMedida { // metres, two decimals
    double largo = 0, area = 0;
};
struct ObjetosMedidos {
    std::vector<FiguraMedida> figuras{};
    double perimetro = 0, area = 0;
    std::vector<Pieza> objetos{};
    std::vector<engine::Id> marcas{}; // all that was measured, blocks first
};
// Walls, points, dimensions and the program's own blocks don't count.
ObjetosMedidos LeeObjetos(const engine::Document &documento, std::span<const engine::Id> elegidos);

struct OpcionesObjetos {
    bool nuevo = true;
    QString nombre{};
    bool perimetro = true, agrupaPerimetro = true, superficie = true, agrupaSuperficie = true, objetos = true;
    QString calidadV = "IV-TIPO", calidadS = "IS-TIPO";
};
// Into a new room or the current one. Inside EnTransaccion.
Tomado AnadeObjetosMedidos(Modulo &modulo, const ObjetosMedidos &medido, const OpcionesObjetos &opciones);

} // namespace medicion
