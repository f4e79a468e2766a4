// The joinery schedule as a list of rows: one for each kind of opening, with its model code and how many there are.
#pragma once

#include "carpinteria.h"

#include <array>
#include <vector>

struct Alturas;

// In the order of the grid's columns and of the file's lines. Lengths are metres, as text; "--" or a blank: none.
struct Fila {
    QString tipo{}, modelo{}, color{}, descripcion{}, largo{}, alto{}, unidades{}, bloque{}, mano{};
    QString clave{}; // ClaveCarpinteria
    friend bool operator==(const Fila &, const Fila &) = default;
};
inline constexpr std::array ColumnasFila{&Fila::tipo, &Fila::modelo,   &Fila::color,  &Fila::descripcion, &Fila::largo,
                                         &Fila::alto, &Fila::unidades, &Fila::bloque, &Fila::mano,        &Fila::clave};
using Filas = std::vector<Fila>;

double MetrosDe(const QString &longitud);          // 0: it is none
QString LongitudMostrada(const QString &longitud); // in the user's unit; what is none stays as it is
QString LongitudGuardada(const QString &tecleada); // and back

const TipoCarpinteria &TipoDe(const Fila &fila); // any name may be that of the user's own
bool Automatico(const Fila &fila);               // no drawing was chosen as its elevation

// Older files have the sizes as in the plan that was counted: in metres they agree with "Long.".
QString ClaveEnMetros(const Fila &fila);

// The row of one opening. `espejo`: its insert is mirrored.
Fila SacaDatos(const QString &clave, engine::Color color, bool espejo, const Alturas &alturas);
// Counts it in the row of its like, or in a new one with the next free code; gives the row's place.
std::size_t IncorporaDatos(Filas &filas, Fila abertura);
// Doors, windows, wardrobes and the user's own, each but the last by their codes; rows without a kind go.
void OrdenaValores(Filas &filas);
