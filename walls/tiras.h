// Straight walls at right angles as whole strips. What is drawn of them is the border of all strips together: so one
// that is moved across itself needs no joint healed where it was, nor made where it comes.
#pragma once

#include "alcance.h"

struct Raya { // of a face or a step: along one axis, at a place of the other one
    int eje = 0;
    double lugar = 0;
    Alcance alcance{};
};
struct Tira {
    int eje = 0;                   // 0: it runs like those that are moved
    std::array<Alcance, 2> caja{}; // along both axes
    Alcance propio{};              // as far as it is drawn: inside the next one it goes on
    std::array<bool, 2> cerrado{};
    std::array<bool, 2> sigueOtra{}; // in its line, on another layer, since before any came to their joint
    std::vector<std::size_t> muros{};
    engine::LayerId capa{};
    bool va = false;

    Alcance &largo() { return caja[std::size_t(eje)]; }
    const Alcance &largo() const { return caja[std::size_t(eje)]; }
    const Alcance &ancho() const { return caja[std::size_t(1 - eje)]; }
    bool toca(const Tira &otra) const {
        return caja[0].toca(otra.caja[0]) && caja[1].toca(otra.caja[1]) &&
               (caja[0].pisa(otra.caja[0]) || caja[1].pisa(otra.caja[1]));
    }
    bool llegaA(const Tira &otra) const { // not only inside that
        Tira corta = *this;
        corta.largo() = propio;
        return corta.toca(otra);
    }
};
using Tiras = std::vector<Tira>;

struct PlanoRecto {
    double en(int suyo, engine::Point p) const { return dot(p, eje[std::size_t(suyo)]); }
    engine::Point punto(int suyo, double alLargo, double lugar) const {
        return eje[std::size_t(suyo)] * alLargo + eje[std::size_t(1 - suyo)] * lugar;
    }
    std::optional<int> ejeDe(const Muro &muro) const;
    Raya rayaDe(int suyo, const Cara &cara) const;

    Muros muros{};
    std::array<engine::Point, 2> eje{};
    Tiras tiras{};
    std::vector<Raya> rayas{};            // all faces
    std::vector<std::size_t> escalones{}; // walls that only close a step between others
    std::vector<std::size_t> ajenos{};    // slanted or curved ones, and what is left of one beside an opening
};
// `van`: those that are moved. None when one of these is no such wall.
std::optional<PlanoRecto> LeeTiras(const Muros &muros, const std::vector<bool> &van);
void Alarga(Tiras &tiras); // into those that take all of their width
// Where all are once those have gone so far across themselves: what met them still does. None when one comes to another
// place, or to an opening.
std::optional<Tiras> MueveTiras(const Tiras &habia, double paso);
// The walls that make them; new ones are the last. None when what is there was drawn otherwise.
std::optional<Muros> DibujaTiras(const PlanoRecto &plano, const Tiras &ahora);
