// What changed settings mean for the program and its drawings.
#pragma once

#include "ajustes.h"
#include "document/document.h"

class TForm1;

// The new ones are in force from now on, in all windows; the pillars of the drawing in front follow too.
void AplicaAjustes(TForm1 &dibujo, const Ajustes &nuevos);
// The drawing's unit is the program's own while that drawing is in front.
void AdoptaUnidad(TForm1 &dibujo);
int UnidadElegida(); // by the user, for new drawings
// The drawing's unit becomes that one, and its dimensions measure in the one in which lengths are shown.
void CambiaEstilosCota(engine::Document &documento, int unidad);

// Settings hold colours of the screen as 0xBBGGRR, layouts as 0xRRGGBB.
inline std::uint32_t RojoAzul(std::uint32_t color) {
    return (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF);
}
