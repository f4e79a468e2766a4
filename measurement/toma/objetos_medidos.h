// Figures and blocks that the user selects, and what they become in the measurement.
#pragma once

#include "recinto_medido.h"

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
    QString nombre = "Rec.1";
    bool perimetro = true, agrupaPerimetro = true, superficie = true, agrupaSuperficie = true, objetos = true;
    QString calidadV = "IV-TIPO", calidadS = "IS-TIPO";
};
// Into that floor as a new room (0: the first floor), or into the room that is there. Inside Haz.
Tomado AnadeObjetosMedidos(Base &base, const ObjetosMedidos &medido, const OpcionesObjetos &opciones, qint64 planta,
                           qint64 recinto);

} // namespace medicion
