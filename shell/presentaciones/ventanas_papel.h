// Windows of a layout's paper into the model.
#pragma once

class TForm1;

void NuevaVentana(TForm1 &dibujo);      // between two corners, the first one on empty paper
void VentanaReferencia(TForm1 &dibujo); // with the outline of an entity
