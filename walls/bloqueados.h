// Walls on locked layers: nothing opens them, but a wall that ends at one ends on its face, however askew it comes.
#pragma once

#include "cara.h"
#include "document/document.h"

// So does one that falls short of it by no more than `alcance`. Says whether it ends at one.
bool EncajaEnBloqueado(const engine::Document &documento, Muro &muro, int extremo, double alcance = 0);
// It ends on the face of that one, which it leaves whole. False: it doesn't lead there.
bool ApoyaEn(Muro &muro, int extremo, const Muro &fijo);
