// Who wants a wider door erases the one that is there and places another: to dimensions that is the same one.
#pragma once

#include "document/steps.h"

class HuecosQuitados {
public:
    using Cambios = std::vector<engine::StepObserver::Touched>;
    // What a step has changed, and with it the opening that was erased where a new one stands.
    Cambios con(const engine::Document &documento, Cambios cambios);

private:
    struct Quitado {
        engine::EntityPtr abertura;
        std::array<engine::EntityPtr, 2> mochetas;
    };
    void anota(const Cambios &cambios);
    std::vector<Quitado> quitados{};
};
