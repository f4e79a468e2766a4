// A wall that is being drawn, shown as it will be: in the accent, and with the others already open or closed for it.
#pragma once

#include "muros.h"
#include "view/drawing_view.h"

#include <span>

class VistaPrevia {
public:
    explicit VistaPrevia(engine::DrawingView &v) : vista(v) {}
    ~VistaPrevia() { limpia(); }
    VistaPrevia(const VistaPrevia &) = delete;
    VistaPrevia &operator=(const VistaPrevia &) = delete;

    // What the input draws. Several walls must stand apart from each other.
    std::vector<engine::Entity> muestra(std::span<const Trazo> trazos);
    std::vector<engine::Entity> muestra(const Trazo &trazo) { return muestra(std::span(&trazo, 1)); }
    void limpia();

private:
    engine::DrawingView &vista;
};
