// A wall that is being drawn, shown as it will be: in the accent, and with the others already open or closed for it.
#pragma once

#include "muros.h"
#include "view/drawing_view.h"

class VistaPrevia {
public:
    explicit VistaPrevia(engine::DrawingView &v) : vista(v) {}
    ~VistaPrevia() { limpia(); }
    VistaPrevia(const VistaPrevia &) = delete;
    VistaPrevia &operator=(const VistaPrevia &) = delete;

    std::vector<engine::Entity> muestra(const Trazo &trazo); // what the input draws
    void limpia();

private:
    engine::DrawingView &vista;
};
