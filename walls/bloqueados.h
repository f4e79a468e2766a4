// Walls on locked layers: nothing opens them, but a wall that ends at one ends on its face, however askew it comes.
#pragma once

#include "cara.h"
#include "document/document.h"

void EncajaEnBloqueado(const engine::Document &documento, Muro &muro, int extremo);
