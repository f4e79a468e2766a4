// Walls on locked layers: nothing opens them, but a wall that ends at one ends on its face, however askew it comes.
#pragma once

#include "cara.h"
#include "document/document.h"

// So does one that falls short of it by no more than `alcance`. Says whether it ends at one.
bool EncajaEnBloqueado(const engine::Document &documento, Muro &muro, int extremo, double alcance = 0);
// It ends at such a wall, right beside the end of `vecino`, which goes on as that wall: what closes a gap in it, say.
// Then both stay as they are, too.
bool AcabaJuntoACierre(const engine::Document &documento, const Muro &muro, const Muro &vecino);
// One of them would end in such a wall, and not only at its face, where it did not before.
bool EntranEnBloqueado(const engine::Document &documento, const Muros &antes, const Muros &despues);
// It ends on the face of that one, which it leaves whole. False: it doesn't lead there.
bool ApoyaEn(Muro &muro, int extremo, const Muro &fijo);
