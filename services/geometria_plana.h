// Plane geometry as the wall, opening and drawing commands reckon with it. Their tolerances, grids and rough values of
// π decide how drawings come out, so they stay as they are; whatever needs no such rule is in engine/geometry.
#pragma once

#include "document/entity.h"
#include "longitud.h"

bool IgualReal(double a, double b);                                // lengths, to a hundredth of a millimetre
bool MismoPunto(engine::Point a, engine::Point b);                 // to a tenth of a millimetre on each axis
bool MismosExtremos(const engine::Line &a, const engine::Line &b); // in either direction

engine::Point PuntoADistancia(engine::Point from, engine::Point towards, double d); // negative: on the other side
// At that distance from a, square to the line from a to b: left and right of it.
std::pair<engine::Point, engine::Point> PuntosPerpendiculares(engine::Point a, engine::Point b, double d);

engine::Point PiePerpendicular(engine::Point a, engine::Point b, engine::Point p); // foot on the whole line a–b
double DistanciaPuntoRecta(engine::Point a, engine::Point b, engine::Point p);
int LadoDeRecta(engine::Point a, engine::Point b, engine::Point p); // seen from a to b: 1 left, −1 right, 0 on it
// Whether a point that lies on the line of a–b lies between them.
bool PuntoEnSegmento(engine::Point a, engine::Point b, engine::Point p, double margin = 0.0001_m);

// Where the whole lines a–b and c–d meet; none when they count as parallel, which short ones do sooner.
std::optional<engine::Point> CorteDosRectas(engine::Point a, engine::Point b, engine::Point c, engine::Point d);
// None, one (also for circles that nearly touch) or two points.
std::vector<engine::Point> CorteCirculos(const engine::Circle &a, const engine::Circle &b);

enum class Posicion { Fuera, Borde, Dentro };
Posicion PuntoInteriorFigura(const engine::Shape &figure, engine::Point p); // circle, or polyline taken as closed
