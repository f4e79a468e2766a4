// A stretch of an axis, and what is left of some.
#pragma once

#include "cara.h"

struct Alcance {
    double desde = 0, hasta = 0;

    double largo() const { return hasta - desde; }
    bool tiene(double p) const { return p > desde + cerca && p < hasta - cerca; }
    bool toca(const Alcance &otro) const { return desde < otro.hasta + cerca && otro.desde < hasta + cerca; }
    bool pisa(const Alcance &otro) const { return desde < otro.hasta - cerca && otro.desde < hasta - cerca; }
    bool es(const Alcance &otro) const { // but for rounding
        return std::abs(desde - otro.desde) < cerca && std::abs(hasta - otro.hasta) < cerca;
    }
    bool cubre(const Alcance &otro) const { return desde < otro.desde + cerca && hasta > otro.hasta - cerca; }
    double &fin(int cual) { return cual ? hasta : desde; }
    double fin(int cual) const { return cual ? hasta : desde; }
};
using Alcances = std::vector<Alcance>;

inline bool Igual(double a, double b) {
    return std::abs(a - b) < cerca;
}
inline bool Iguales(const Alcances &unos, const Alcances &otros) {
    return std::ranges::equal(unos, otros, &Alcance::es);
}

inline Alcance Con(const Alcance &a, const Alcance &b) {
    return {std::min(a.desde, b.desde), std::max(a.hasta, b.hasta)};
}

// What is left of some without another one.
inline void QuitaDe(Alcances &todos, const Alcance &menos) {
    Alcances quedan;
    for (const Alcance &uno : todos)
        for (const Alcance &parte : {Alcance{uno.desde, std::min(uno.hasta, menos.desde)},
                                     Alcance{std::max(uno.desde, menos.hasta), uno.hasta}})
            if (parte.largo() > cerca) quedan.push_back(parte);
    todos = std::move(quedan);
}
inline Alcances Juntos(Alcances todos) {
    std::ranges::sort(todos, {}, &Alcance::desde);
    Alcances unidos;
    for (const Alcance &uno : todos)
        if (!unidos.empty() && uno.desde < unidos.back().hasta + cerca)
            unidos.back().hasta = std::max(unidos.back().hasta, uno.hasta);
        else
            unidos.push_back(uno);
    return unidos;
}
