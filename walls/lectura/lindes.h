// What bounds rooms, joined or not: walls, their openings and pillars, or every line. Read from the drawing where
// somebody looks.
#pragma once

#include "document/document.h"

#include <deque>
#include <set>
#include <unordered_map>

struct Linde { // a line or an arc
    engine::Shape forma{};
    double largo = 0;
    engine::Box caja{};
    int macizo = 0; // a wall, or a pillar, lies on its left (1) or on its right (-1)
};

class Lindes {
public:
    enum Que { Muros, Todo };
    Lindes(const engine::Document &d, Que q) : documento(d), que(q) {}

    const Linde &operator[](std::size_t cual) const { return lindes[cual]; }
    std::vector<std::size_t> en(const engine::Box &caja); // those that may reach into it, in the same order each time
    int ejesPor(const engine::Polyline &recinto) const;   // which run through it and bound nothing
    void leeHuecosAnchos(const engine::Box &caja); // such as a folding partition's, whose jambs are far from its middle

private:
    void lee(const engine::Entity &entidad);
    void leeCara(const engine::Entity &cara);
    void cierraEncuentros(const engine::Entity &cara, const engine::Entity &otra);
    engine::Shape tramoEntre(engine::Point a, engine::Point b) const;
    void leeMocheta(const engine::Entity &mocheta);
    void leePilar(const engine::Entity &pilar);
    void leePlano(const engine::Entity &plano, const engine::Box &caja);
    void leePilarAjeno(const engine::Shape &figura, engine::Id id);
    bool cierraMuros(const engine::Shape &forma) const;
    void anade(const engine::Shape &forma, std::initializer_list<engine::Id> de,
               std::optional<engine::Point> macizo = {});

    const engine::Document &documento;
    const Que que;
    std::deque<Linde> lindes{};
    std::vector<std::size_t> largos{};
    std::unordered_map<engine::Id, std::vector<std::size_t>> deEntidad{};
    std::unordered_map<engine::Id, bool> leidas{};
    std::set<std::pair<engine::Id, engine::Id>> dePlanos{}; // plan and figure
    std::vector<engine::Id> ejes{};
};
