// What ESTIRA does with the ends and corners in a window.
#pragma once

#include "document/steps.h"

#include <map>

struct Estiron {
    engine::Box ventana;
    engine::Transform derecha; // to where the window stands upright
    engine::Point base;
    std::vector<engine::Id> ids;            // in the window
    std::vector<engine::Point> jambas = {}; // that stay all the same

    // `conSeguidores`: also dimensions or hatches alone, which follow walls.
    bool mueveAlgo(const engine::Document &documento, bool conSeguidores) const;
    // How many openings find no room. Nothing: it would be drawn over what is there.
    std::optional<std::size_t> haz(engine::Document &documento, engine::Point por) const;
    // What would change, with what follows.
    std::vector<engine::StepObserver::Touched> prueba(const engine::Document &documento, engine::Point por) const;

private:
    std::optional<std::size_t> hazPasando(engine::Document &documento, engine::Point por, double hasta) const;
    std::vector<engine::Id> ahora(const engine::Document &documento, const std::map<engine::Id, bool> &partidas) const;
};

// What follows at the end of a step that is only tried: walls, what stands in them, dimensions.
void SiguenAlPaso(engine::Document &documento);
