// The pieces that a hatch fills: walls, where they meet, rooms. One may fill the walls of a whole town.
#pragma once

#include "por_sitio.h"

double Roce(); // what lies so close is the same
engine::Point EnMedio(const engine::Polyline &encuentro);

struct Pieza {
    engine::Loop lazo;
    engine::Polyline borde;
    engine::Box caja;

    explicit Pieza(engine::Loop l);
    explicit Pieza(const engine::Polyline &contorno);

    bool tiene(engine::Point p) const;
    bool pasaPor(engine::Point p) const;
    friend bool operator==(const Pieza &a, const Pieza &b); // but for the vertices on their sides
};

class Piezas {
public:
    Piezas() = default;
    explicit Piezas(const std::vector<engine::Loop> &lazos);
    void pon(Pieza pieza);
    std::optional<std::size_t> busca(const Pieza &pieza) const; // the same one
    bool tiene(const Pieza &pieza) const { return busca(pieza).has_value(); }
    bool tiene(engine::Point p) const;
    // Whether they fill it, also with holes in it, as for a text. `resto`: what share of it may stay free.
    bool cubren(const Pieza &una, double resto = 0) const;

    std::vector<std::size_t> en(const engine::Box &caja) const { return donde.en(caja); } // that meet it

    const Pieza &operator[](std::size_t i) const { return todas[i]; }
    auto begin() const { return todas.begin(); }
    auto end() const { return todas.end(); }
    std::size_t size() const { return todas.size(); }
    bool empty() const { return todas.empty(); }
    friend bool operator==(const Piezas &unas, const Piezas &otras); // in any order

private:
    std::vector<Pieza> todas;
    PorSitio donde;
};
