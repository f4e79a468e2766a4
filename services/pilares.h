// Blocks of pillars: the outline first, then the axes that the settings ask for.
#pragma once

#include "document/document.h"

struct Pilar {
    double largo = 0, ancho = 0; // a round one: its diameter twice
    bool redondo = false;
};
QString NombrePilar(const Pilar &pillar); // of its block
inline const QString PrefijoPilar = "VARKO_PI_";
std::optional<Pilar> LeePilar(const QString &block); // none: the block is no pillar
// As large as it is drawn: the name is rounded.
std::optional<Pilar> LeePilar(const engine::Document &document, engine::BlockId block);
engine::Shape ContornoPilar(const Pilar &pillar, double by = 0); // about its centre, grown by that much on all sides
engine::BlockId DefinePilar(engine::Document &document, const Pilar &pillar); // or the one that has its name

// Two lines that cross in the middle of a pillar of that size and reach beyond it; none when the settings want none.
std::vector<engine::Entity> EjesPilar(const engine::Document &document, double width, double depth);
void RehacePilares(engine::Document &document); // after the settings have changed
