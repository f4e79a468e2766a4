// The hatch of walls: it fills each piece of them, and where they run through others.
#pragma once

#include "document/steps.h"
#include "lectura/partes.h"

std::vector<engine::Loop> LazosDeMuros(const engine::Document &documento, const PartesMuros &partes);

// Below walls, furniture and texts, which are still seen, and above what is filled around all of it already.
void PonAlFondo(engine::Document &documento, engine::Id trama);

// Walls that are given another layer take their hatch along from their own.
void LlevaTramasDeCapa(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
