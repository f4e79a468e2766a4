// What changed settings mean for the program and its drawings.
#pragma once

#include "ajustes.h"
#include "document/document.h"

class TForm1;

// The new ones are in force from now on, in all windows; the pillars of the drawing in front follow too.
void AplicaAjustes(TForm1 &dibujo, const Ajustes &nuevos);
// The drawing's unit is the program's own while that drawing is in front.
void TomaUnidad(TForm1 &dibujo);
int UnidadElegida(); // by the user, for new drawings
// Dimensions measure in the unit in which lengths are shown.
void CambiaEstilosCota(engine::Document &documento);
// The program's own dimension style gets its usual size in the drawing's unit, unless it was changed or is in use: a
// plan of another program brings none, and dimensions of 0.15 mm can't be seen.
void AjustaEstiloPropio(engine::Document &documento);
// What is measured in a drawing without content, and what it shows, stays as large as it was when a drawing unit
// becomes another one; `factor` units now are one before.
void ConvierteMedidas(TForm1 &dibujo, double factor);

// Settings hold colours of the screen as 0xBBGGRR, layouts as 0xRRGGBB.
inline std::uint32_t RojoAzul(std::uint32_t color) {
    return (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF);
}
