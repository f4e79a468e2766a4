// Collects the openings of a drawing into the schedule, and writes the code of its kind beside each of them.
#pragma once

#include "document/steps.h"
#include "ficheros_memoria.h"

// What is counted: the openings among those, or all that are shown; and how many stand in blocks, where nobody counts
// them.
std::vector<engine::Id> AberturasEntre(const engine::Document &documento, std::span<const engine::Id> entre);
int AberturasEnBloques(const engine::Document &documento, std::span<const engine::Id> entre);
// Labels go with their openings.
void SigueRotulos(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);

// `entre`: only those; none: all that are shown. Labels run in that direction. One undo step for each label.
void SumaElementos(engine::Document &documento, std::span<const engine::Id> entre, double giro, Filas &filas,
                   const Alturas &alturas, const Preferencias &preferencias);
