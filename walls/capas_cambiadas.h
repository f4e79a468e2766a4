// For as long as this lives, some layers are otherwise.
#pragma once

#include "document/document.h"

#include <set>

class Cambiadas {
public:
    Cambiadas(engine::Document &d, const std::set<engine::LayerId> &capas, void (*cambia)(engine::Layer &))
        : documento(d) {
        const engine::WithoutUndo callado(documento);
        for (const engine::LayerId id : capas) {
            eran.push_back(documento.layers()[id]);
            documento.change(id, cambia);
        }
    }
    Cambiadas(const Cambiadas &) = delete;
    Cambiadas &operator=(const Cambiadas &) = delete;
    ~Cambiadas() {
        const engine::WithoutUndo callado(documento);
        for (const engine::Layer &capa : eran)
            documento.change(capa.id, [&](engine::Layer &suya) { suya = capa; });
    }

private:
    engine::Document &documento;
    std::vector<engine::Layer> eran{};
};
