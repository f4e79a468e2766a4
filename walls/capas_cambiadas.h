// For as long as this lives, some layers are otherwise.
#pragma once

#include "document/document.h"

#include <set>

class Cambiadas {
public:
    Cambiadas(engine::Document &d, const std::set<engine::LayerId> &capas, void (*cambia)(engine::Layer &))
        : documento(d) {
        for (const engine::LayerId id : capas) {
            eran.push_back(documento.layers()[id]);
            documento.change(id, cambia);
        }
    }
    Cambiadas(const Cambiadas &) = delete;
    ~Cambiadas() {
        for (const engine::Layer &capa : eran)
            documento.change(capa.id, [&](engine::Layer &suya) { suya = capa; });
    }

private:
    engine::Document &documento;
    std::vector<engine::Layer> eran{};
};
