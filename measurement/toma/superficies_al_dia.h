// A text that tells the area of the room where it stands goes on doing so when the room changes.
#pragma once

#include "document/steps.h"

struct Contorno;
class SitiosEnMuros;

// One whose corners the user has given keeps them: they go with the walls. None on a sheet.
engine::Properties EsquinasMedidas(const engine::Document &documento, const Contorno &contorno);

struct SuperficiesAlDia {
    int nuevas = 0;  // texts with a new figure
    int dudosas = 0; // nothing closes there any more, or two rooms have become one
};
SuperficiesAlDia SiguenSuperficies(engine::Document &documento,
                                   const std::vector<engine::StepObserver::Touched> &cambios,
                                   const SitiosEnMuros &sitios);
