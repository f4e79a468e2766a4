// Collects the openings of a drawing into the schedule, and writes the code of its kind beside each of them.
#pragma once

#include "alturas.h"
#include "document/document.h"
#include "ficheros_memoria.h"

// `entre`: only those; none: all that are shown. Labels run in that direction.
void SumaElementos(engine::Document &documento, std::span<const engine::Id> entre, double giro, Filas &filas,
                   const Alturas &alturas, const Preferencias &preferencias);
