// A face, straight or curved, and a wall of two of them, as plain values. The joints ask both the same questions, so no
// rule needs to know which one it has.
#pragma once

#include "document/entity.h"
#include "longitud.h"

#include <array>
#include <optional>

// Its ends are those that the drawing stores. An arc runs counter-clockwise from start to end.
struct Cara : engine::Line {
    engine::Point centro{};
    double radio = 0; // 0: straight

    Cara() = default;
    Cara(const engine::Line &recta) : Line(recta) {}
    Cara(engine::Point a, engine::Point b, engine::Point c = {}, double r = 0) : Line{a, b}, centro(c), radio(r) {}
    friend bool operator==(const Cara &, const Cara &) = default;
};
std::optional<Cara> CaraDe(const engine::Shape &forma); // of a line or an arc
engine::Shape FormaDe(const Cara &cara);
Cara Entre(const Cara &cara, engine::Point a, engine::Point b); // the piece between two of its points, in any order

inline constexpr Longitud cerca = 0.0001_m; // points count as one when they are closer

double Largo(const Cara &cara);
double CombaDe(const Cara &cara); // its bulge in a polyline
template <class Linea>
auto &ExtremoDe(Linea &linea, int extremo) { // 0: the first
    return extremo ? linea.end : linea.start;
}
engine::Point Unidad(engine::Point v);
engine::Point RumboEn(const Cara &cara, engine::Point p); // of length 1; none: it has no length itself
// What walls with these directions do: one ends at the other or runs through it, or both run side by side. Those that
// are just a little askew do neither.
bool VanJuntos(engine::Point rumbo, engine::Point otro);
// Where two whole faces (line, circle) meet, nearest to a point.
std::optional<engine::Point> CorteCaras(const Cara &a, const Cara &b, engine::Point junto);
std::vector<engine::Point> Cortes(const Cara &entera, const Cara &tramo); // the first whole, the second as it is
engine::Point Pie(const Cara &entera, engine::Point p);
bool EstaEn(const Cara &entera, engine::Point p);
bool PasaPor(const Cara &tramo, engine::Point p);
bool AcabaEn(const engine::Line &tramo, engine::Point p);
bool EnLinea(const Cara &a, const Cara &b); // on one line, or on one circle

struct Muro {
    std::array<Cara, 2> caras{};     // both run the same way
    std::array<engine::Id, 2> ids{}; // in the drawing; none: it is yet to be made
    engine::Id modelo{};             // and looks like this face
    std::array<bool, 2> cerrado{};   // ends with the jamb of an opening
    bool borrado = false;            // it became a part of another one, or there is no room for it

    friend bool operator==(const Muro &, const Muro &) = default;
};
using Muros = std::vector<Muro>;

// Where the wall runs, seen along the line or arc that the user gives: that is a face of it, or its axis. The left of
// an arc is inside, where there is no room for a second face when the radius is no larger than the thickness.
enum class Lado { Izquierda = 1, Eje = 2, Derecha = 3 };
Muro MuroSobre(const Cara &trazo, double grueso, Lado lado);
struct Trazo { // of a wall that is to be drawn
    Cara linea{};
    double grueso = 0;
    Lado lado = Lado::Izquierda;
    std::optional<engine::Point> recoge{}; // a wall's point just beside the line's end: they are to meet
};

bool ContieneMuro(const Muro &muro, engine::Point p); // edges and ends included
double GruesoDe(const Muro &muro);
bool Entero(const Muro &muro);             // at a corner a face may have no length, where the other one goes on
bool SinLargo(const Muro &muro);           // between an opening and the wall's end nothing may be left of it
engine::Point Direccion(const Muro &muro); // of a straight one, also when one face has no length
bool EnUnaLinea(const Muro &uno, const Muro &otro); // both faces: pieces of one wall
