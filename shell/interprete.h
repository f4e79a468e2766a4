// The command line: what a typed text means. A command, an option of the running one, or the answer to what it asks.
#pragma once

#include <QString>

void InterpretaEntrada(const QString &tecleado);

// Options that the user types while a command runs. The input that waits then ends without a value, and the command,
// which still goes on, asks again with the new option. Lengths are in drawing units.
struct OpcionesComando {
    QString Arco = "3P";           // ARCO, MCURVO: "3P" or "USER" (centre and radius)
    QString Circulo = "R";         // CIRCULO: "R", "2P", "3P", "3T"
    bool PolilineaEnArco = false;  // PLINEA: the next segments are arcs
    bool CerrarPolilinea = false;  // PLINEA: asked for once; the command clears it
    double DistanciaParalela = 0;  // MPARALELO, PARALELA
    double Distancia1 = 0;         // SDISTANCIA, and the first radius of STRIANGULA
    double Distancia2 = 0;         // the second radius
    bool PideSegundoRadio = false; // STRIANGULA says which one it waits for
    int NumeroDivisiones = 2;      // DIVIDE, SPIGUALES
    double DistanciaMaxima = 1;    // SDMAXIMA
    double RadioEsquina = 0;       // CURVAESQUINA
    bool CintaCorrida = false;     // ACOCONTINUA: running totals, as the dimension style dialog says
};
extern OpcionesComando opciones;
