// The outline that the faces of walls make around their junctions: what the rules for joining and healing reckon with.
// The wall that is joined or taken away is no part of it.
#pragma once

#include "cara.h"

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

    Cara &cara(const Esquina &e) const { return muros[e.muro].caras[e.cara]; }
    engine::Point &en(const Esquina &e) const { return e.extremo ? cara(e).end : cara(e).start; }
    engine::Point haciaDentro(const Esquina &e) const;                  // along the face, from that end
    double avance(const Esquina &e, engine::Point p) const;             // how far a point lies in that direction
    engine::Point haciaAfuera(const Esquina &e, engine::Point p) const; // square to the face, away from the other one
    bool enLinea(const Esquina &a, const Esquina &b) const { return EnLinea(cara(a), cara(b)); }
    bool cuenta(std::size_t muro) const { return muro != fuera && !muros[muro].borrado; }

    std::vector<Esquina> acabanEn(engine::Point p) const;     // faces without length don't count
    std::optional<Esquina> queAcabaEn(engine::Point p) const; // the longest
    std::optional<Esquina> sigue(const Esquina &e) const;     // the face of another wall that goes on in line
    bool cerrada(const Esquina &e) const { return muros[e.muro].cerrado[e.extremo]; }
    bool libre(const Esquina &e) const;              // nothing else ends at either corner of that end
    std::vector<std::array<bool, 2>> libres() const; // the same for both ends of all walls

private:
    Muros &muros;
    std::size_t fuera;
};

// A piece that closes a step, from the end of a face to a point beside it. Opposite lies nothing but the wall's other
// corner.
Muro Escalon(const Muros &muros, const Esquina &desde, engine::Point hasta);
// The one that was drawn first keeps its faces when two become one.
bool MasViejo(const Muro &a, const Muro &b);
