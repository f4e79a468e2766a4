// Who wants a wider door erases the one that is there and places another: to dimensions that is the same one.
#pragma once

#include "cara.h"
#include "en_dos_pasos.h"

class Quitados {
public:
    using Cambios = std::vector<engine::StepObserver::Touched>;
    // What a step has changed, and with it what was erased where something new stands.
    Cambios con(engine::Document &documento, Cambios cambios);
    void recuerda(engine::Document &documento); // what had been erased when it was saved

private:
    struct Abertura {
        engine::EntityPtr pieza; // of an opening without joinery its first jamb
        std::array<engine::EntityPtr, 2> mochetas;
        engine::Id ahora{}; // what stands there instead; while that is undone, it waits again
    };
    void anota(const Cambios &cambios);
    void guarda(engine::Document &documento) const;
    void ponAberturas(const engine::Document &documento, Cambios &cambios);
    void ponCopias(const engine::Document &documento, Cambios &cambios);
    std::vector<Abertura> aberturas{};
    std::vector<engine::Id> copias{}; // that came beside others, the last one at the end
};

// In a reform that one is not erased, but passes to a layer that the new plan hides: this plan without it, and what has
// changed there. Nothing: no opening has come in the place of such a one.
std::optional<EnOtraHoja> HuecosEnLugarDeOcultos(const engine::Document &documento, const Quitados::Cambios &cambios);
