// Drawings and their files: new, open, save, and the last one of the run before.
#pragma once

#include <QString>

class TForm1;
struct Registro;

void RegistraDibujos(Registro &registro);

// From the template, and made active; without a name it gets the next free "Sin_Nombre00.dwg".
TForm1 *NuevoDibujo(const QString &nombre = {});
// Reads a file into a window: a new one, or `en`, whose drawing stays when the file can't be read. Null when it could
// not.
TForm1 *AbreFichero(const QString &ruta, TForm1 *en = nullptr);
QString CarpetaDelPlano();                  // of the drawing in front, or else where the user was last
QString JuntoAlPlano(const QString &final); // a file beside it with its name and this ending
void AbreDibujo(const QString &desde = {}); // the user chooses the file, beginning with a folder or file
bool HayDibujoEnCurso();                    // in front when the program was last closed
TForm1 *AbreUltimoDibujo();                 // that one, or its file where that is newer

bool Guardarya(TForm1 &dibujo);        // under its name; asks for one when it has none. False: not saved
bool GuardaDibujoComo(TForm1 &dibujo); // asks for the name
// What else writes drawings asks before it replaces a file. False: it is open in another window, or the user says no.
bool DejaReemplazar(const TForm1 &dibujo, const QString &ruta);
bool GuardaUltimoDibujo(const TForm1 &dibujo);
bool GuardaCopia(const TForm1 &dibujo); // in case that the program does not end well
QString CopiaMasNueva();                // than that end: it may hold what was lost; empty: there is none

void AbreReciente(const QString &ruta); // one that is open already only comes to the front
