// How straight walls join where they meet, and heal when one of them goes. Walls come in as plain values and go out
// with their new ends; no drawing is needed.
//
// The end of a wall has two corners, and each is where a face of the next wall ends too. So the faces around a junction
// make one outline, however many walls meet there and at whatever angles. A new wall opens the outline where it
// arrives, and one that goes lets it close again.
#pragma once

#include "document/entity.h"

#include <array>

struct Muro {
    std::array<engine::Line, 2> caras{}; // both run the same way
    std::array<engine::Id, 2> ids{};     // in the drawing; none: it is yet to be made
    engine::Id modelo{};                 // and looks like this face
    std::array<bool, 2> cerrado{};       // ends with the jamb of an opening
    bool borrado = false;                // it became a part of another one

    friend bool operator==(const Muro &, const Muro &) = default;
};
using Muros = std::vector<Muro>;

// Where the wall runs, seen along the line that the user gives: that line is a face of it, or its axis.
enum class Lado { Izquierda = 1, Eje = 2, Derecha = 3 };
Muro MuroSobre(const engine::Line &trazo, double grueso, Lado lado);

bool ContieneMuro(const Muro &muro, engine::Point p); // edges and ends included

struct Extremo {
    std::size_t muro = 0; // place among the walls
    int cual = 0;         // 0 the first end of its faces, 1 the second
};
// Joins the end of a wall with the walls at `lugar`, where the user ended it. A wall that it meets in the middle is cut
// in two; the new pieces are the last ones of the answer.
Muros Une(Muros muros, Extremo extremo, engine::Point lugar);
// What the others look like without that end. The wall itself stays as it is; a corner that it makes with one other
// wall stays too, unless it is marked as gone.
Muros Suelta(Muros muros, Extremo extremo);
// One wall out of two in line, across the gap between those ends. The older one stays.
Muros Funde(Muros muros, Extremo uno, Extremo otro);
