// The command MURO: straight walls from point to point.
#pragma once

class TForm1;

void DibujaMuro(TForm1 &ventana);
