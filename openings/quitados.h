// Who wants a wider door, or a thinner wall, erases the one that is there and places another: to dimensions, hatches
// and areas that is the same one.
#pragma once

#include "cara.h"
#include "document/steps.h"

class Quitados {
public:
    using Cambios = std::vector<engine::StepObserver::Touched>;
    // What a step has changed, and with it what was erased where something new stands.
    Cambios con(const engine::Document &documento, Cambios cambios);

private:
    struct Abertura {
        engine::EntityPtr insercion;
        std::array<engine::EntityPtr, 2> mochetas;
        engine::Id ahora{}; // what stands there instead; while that is undone, it waits again
    };
    struct Tramo {                               // of a wall
        std::array<engine::EntityPtr, 2> lineas; // its faces, or the jambs of a gap
        engine::Line entera{};                   // a face of the wall from end to end
        std::vector<engine::EntityPtr> tramas{}; // only what they filled of it
        engine::Id ahora{};
    };
    void anota(const engine::Document &documento, const Cambios &cambios);
    void ponAberturas(const engine::Document &documento, Cambios &cambios);
    void ponMuros(const engine::Document &documento, Cambios &cambios);
    std::vector<Abertura> aberturas{};
    std::vector<Tramo> muros{};
};
