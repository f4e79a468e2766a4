// In a reform, new walls end at the faces of those that stay, and leave them whole: their layer was locked. What is
// changed afterwards leaves them so, too, whether the layer is still locked or not.
#pragma once

#include "capas_cambiadas.h"
#include "document/steps.h"

#include <optional>

// For as long as this lives, layers are locked whose walls a step does not change, when they meet those that it changes
// in that way.
class CapasAparte {
public:
    CapasAparte(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
    CapasAparte(engine::Document &documento, const std::vector<engine::Id> &seVan);
    // From now on those are open in whose walls the openings stand that were changed.
    void abreHuecos(const std::vector<engine::StepObserver::Touched> &cambios);
    const std::set<engine::LayerId> &todas() const { return capas; }
    CapasAparte(const CapasAparte &) = delete;
    CapasAparte &operator=(const CapasAparte &) = delete;

private:
    void busca(const std::vector<engine::Entity> &caras, const std::set<engine::LayerId> &suyas);

    engine::Document &documento;
    std::set<engine::LayerId> capas{};
    std::optional<Cambiadas> bloqueadas{};
};
