// What stands in a wall goes with its wall, whatever tool is at work: where a door, a window or a pillar has gone, the
// wall is whole again, and where one has arrived, it is cut.
#pragma once

#include "colocacion.h"
#include "document/steps.h"

struct Ajuste {
    bool fijo = false;        // the gap of an opening that has gone stays, since its wall is on a locked layer
    std::size_t sinHueco = 0; // openings that do not fit in the wall where they stand now
    std::size_t apartadas = 0; // those that have made way for a wall across theirs
};
// What a step has changed; told before it ends, so that one undo takes all of it back.
Ajuste AjustaMuros(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
// But for as long as this lives, gaps stay open.
class DejaHuecos {
public:
    DejaHuecos() { ++vivos; }
    ~DejaHuecos() { --vivos; }
    DejaHuecos(const DejaHuecos &) = delete;
    DejaHuecos &operator=(const DejaHuecos &) = delete;
    static inline int vivos = 0;
};
// Closes the gaps of openings of which only a part lies in a region. True: it is the middle.
std::map<engine::Id, bool> SacaDeMuros(engine::Document &documento, std::span<const engine::Id> ids,
                                       const std::function<bool(engine::Point)> &dentro);
// Into the wall where it stands without a gap. False: it does not fit.
bool MeteEnMuro(engine::Document &documento, engine::Id abertura);

// An opening that is moved by its grip slides along its wall, and leaves it only for a place that is clearly elsewhere.
struct Deslizada {
    engine::Entity abertura;
    Dibujo plan;
};
std::optional<Deslizada> Desliza(const engine::DrawingView &vista, const engine::Entity &antes, engine::Point hasta);
