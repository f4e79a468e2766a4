// In a reform, walls of the other state end at those that stay, and are hidden while these are changed.
#pragma once

#include "sitios_en_muros.h"

// They go on ending there, where nothing hidden closes them: else they belong to another plan, such as another floor's.
void SiguenMurosOcultos(engine::Document &documento, const SitiosEnMuros &sitios);
