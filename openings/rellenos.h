// In a reform, a new door has in its gap the piece of wall that was torn down for it, and an old one the piece that
// closes it: on other layers than the wall, so that each sheet shows its state.
#pragma once

#include "sitios_en_muros.h"

// They go where their gap does, and with it, whether they are hidden or not.
void SiguenRellenos(engine::Document &documento, const SitiosEnMuros &sitios);
