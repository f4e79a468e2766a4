// What commands that work along walls ask of their faces, which are lines and arcs, and of closed figures. Nothing here
// touches a drawing: faces go in, points and changed faces come out.
#pragma once

#include "geometry/curves.h"

// Where the face meets something else, nearest to one of its own ends.
std::optional<engine::Point> InterseccionMasCercana(const engine::Shape &face, const engine::Shape &other,
                                                    engine::curves::Extend extend, bool fromSecondEnd = false);

// The point opposite p: on the face's whole line, or on its whole circle on p's side of the centre.
struct Proyeccion {
    engine::Point punto;
    bool sobreCara = false; // a line: it lies between the ends; an arc: the line from the centre to p crosses the arc
};
Proyeccion PiePerpendicularEntidad(engine::Point p, const engine::Shape &face);

// The point at a distance along the face from p: on a line in the direction `angle`, on an arc counter-clockwise; side
// −1 the other way. None when it is off the face.
std::optional<engine::Point> PuntoSobreCara(const engine::Shape &face, engine::Point p, double along, double angle,
                                            int side);
// The ends of an opening on a curved face, opposite those on the other face. The jambs are parallel, not radial.
std::optional<std::pair<engine::Point, engine::Point>> PuntosHuecoEnCara(const engine::Arc &face, engine::Point a,
                                                                         engine::Point b);

// The end of a wall that is nearer to p, seen on the first face: the ends of both faces there. Both are lines or arcs.
std::optional<std::pair<engine::Point, engine::Point>> ExtremoMasCercano(const engine::Shape &face,
                                                                         const engine::Shape &partner, engine::Point p);
bool PuntoEnExtremoCara(const engine::Shape &face, engine::Point p);

// The face with its end that is nearer to the line a–b trimmed or lengthened to it; none when they are parallel.
struct CaraAjustada {
    engine::Line cara;
    engine::Point corte;
};
std::optional<CaraAjustada> AjustaLineaACorte(const engine::Line &face, engine::Point a, engine::Point b);
// The partner so that it runs the same way as the face. Arcs always do.
engine::Line AjustaCaraACorte(const engine::Line &face, const engine::Line &partner);

// A wall drawn from where two walls meet changes to its other side when the face that it would get crosses none of the
// two remembered faces.
bool CompruebaCambioCara(const engine::Line &remembered, const engine::Line &other, const engine::Line &candidate);

enum class Posicion { Fuera, Borde, Dentro };
Posicion PuntoInteriorFigura(const engine::Shape &figure, engine::Point p); // circle, or polyline taken as closed
