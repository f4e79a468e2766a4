// Collects the openings of a drawing into the schedule, and writes the code of its kind beside each of them.
#pragma once

#include "alturas.h"
#include "document/steps.h"
#include "ficheros_memoria.h"

#include <map>

// What is counted: the openings among those, or all that are shown; and how many stand in blocks, where nobody counts
// them.
std::vector<engine::Id> AberturasEntre(const engine::Document &documento, std::span<const engine::Id> entre);
int AberturasEnBloques(const engine::Document &documento, std::span<const engine::Id> entre);
engine::Id AberturaRotulada(const engine::Entity &rotulo); // none: it is no label
// Labels go with their openings. Those of erased and of changed ones go away; the schedule goes on counting these
// models.
QStringList SigueRotulos(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);

using Contadas = std::map<QString, int>; // how many of each model
// What the schedule has of this drawing already, or of those openings, with all that were erased since.
Contadas YaContadas(const engine::Document &documento, std::span<const engine::Id> entre, const Filas &filas);
// What the drawing notes of its last count, and back into one that was not saved since.
QString NotaDeRecuento(const engine::Document &documento);
void PonNotaDeRecuento(engine::Document &documento, const QString &escrita);
// The name that the drawing had then, if it was another: this one may be a copy, for the next floor.
QString ContadasComo(const engine::Document &documento);

// `entre`: only those; none: all that are shown. Labels run in that direction. One undo step for all.
// `enLugarDe`: what leaves the schedule for them, and the heights of that count. Sizes that the user has typed stay.
struct Recuento {
    Contadas contadas;
    Alturas alturas;
};
void SumaElementos(engine::Document &documento, std::span<const engine::Id> entre, double giro, Filas &filas,
                   const Alturas &alturas, const Preferencias &preferencias, const Recuento &enLugarDe = {});
