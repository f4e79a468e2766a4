// The outline that the faces of walls make around their junctions, and the ways along it: what the rules in uniones.cpp
// reckon with. The wall that is joined or taken away is no part of it.
#pragma once

#include "uniones.h"

#include <optional>

inline constexpr double cerca = 0.0001; // points count as one when they are closer

// One end of one face.
struct Esquina {
    std::size_t muro = 0;
    int cara = 0, extremo = 0;

    Esquina otroExtremo() const { return {muro, cara, 1 - extremo}; }
    Esquina otraCara() const { return {muro, 1 - cara, extremo}; }
    bool mismaCara(const Esquina &e) const { return muro == e.muro && cara == e.cara; }
};

class Contorno {
public:
    Contorno(Muros &todos, std::size_t aparte) : muros(todos), fuera(aparte) {}

    engine::Line &cara(const Esquina &e) const { return muros[e.muro].caras[e.cara]; }
    engine::Point &en(const Esquina &e) const { return e.extremo ? cara(e).end : cara(e).start; }
    engine::Point haciaDentro(const Esquina &e) const;      // along the face, from that end
    double avance(const Esquina &e, engine::Point p) const; // how far a point lies in that direction
    engine::Point haciaAfuera(const Esquina &e) const;      // square to the face, away from the other one
    bool enLinea(const Esquina &a, const Esquina &b) const; // both faces lie on one line
    bool cuenta(std::size_t muro) const { return muro != fuera && !muros[muro].borrado; }

    // The longest face that ends at a point; faces without length don't count.
    std::optional<Esquina> queAcabaEn(engine::Point p) const;
    // The face of another wall that goes on from an end: the first when turning from this one through the outside.
    std::optional<Esquina> vecina(const Esquina &e) const;
    // What follows behind an end: that neighbour, or the one at the wall's other corner (a thinner wall in line), or,
    // round a free end, the other face.
    Esquina siguiente(const Esquina &e) const;
    bool cerrada(const Esquina &e) const { return muros[e.muro].cerrado[e.extremo]; }
    bool libre(const Esquina &e) const { return !cerrada(e) && !vecina(e) && !vecina(e.otraCara()); }

    // Where one comes out of the walls on the way from a point inside them; none when it lies outside, or when the way
    // inside is longer than so many thicknesses.
    std::optional<engine::Point> salida(engine::Point p, engine::Point rumbo, double gruesos) const;

private:
    std::vector<Esquina> acabanEn(engine::Point p) const;

    Muros &muros;
    std::size_t fuera;
};

// ---- Lines, however short
double largo(const engine::Line &cara);
engine::Point unidad(engine::Point v);
engine::Point direccion(const Muro &muro); // of its faces; a piece at a corner may have one without length
std::optional<engine::Point> corte(const engine::Line &a, const engine::Line &b); // of the whole lines
engine::Point pie(const engine::Line &recta, engine::Point p);
bool sobre(const engine::Line &recta, engine::Point p);
