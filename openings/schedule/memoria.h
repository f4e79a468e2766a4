// The joinery schedule of the user: it goes on from one run of the program to the next.
#pragma once

#include "alturas.h"
#include "ficheros_memoria.h"

struct Registro;
class TForm1;

struct Memoria {
    Filas filas;
    Preferencias preferencias;
    bool aplicaPreferencias = false;
    Alturas alturas;
    bool maletero = true; // the elevations show top boxes; the dialog of the heights sets it as well

    void guarda() const; // to the user's folder
};
Memoria &MemoriaEnCurso(); // read from the user's folder at its first use
QString CarpetaMemoria();  // drawings that were chosen as elevations

void AbreMemoria(TForm1 &dibujo);
bool GuardaMemoriaComo(const Filas &filas); // asks for the file; false: cancelled, or not written
bool GuardaMemoriaAntes(); // asked before other rows take the place of these. False: the user cancelled
void RegistraMemoria(Registro &registro);
