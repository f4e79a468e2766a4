// Windows of a layout's paper into the model.
#pragma once

class TForm1;

void NuevaVentanaPapel(TForm1 &ventana);  // between two corners, the first one on empty paper
void ConvierteEnVentana(TForm1 &ventana); // with the outline of an entity
