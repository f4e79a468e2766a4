// New drawings, and those that are read from files.
#pragma once

#include "document/document.h"

class TForm1;
struct Registro;

void RegistraDibujos(Registro &registro);

// From the template, and made active; without a name it gets the next free "Sin_Nombre00.dwg".
TForm1 *NuevoDibujo(const QString &nombre = {});
// A template that doesn't tell its unit: the shipped one is in metres, the user's own in the unit of new drawings.
void PonUnidadPlantilla(engine::Document &plantilla);
// Reads a file into a window: a new one, or `en`, whose drawing stays when the file can't be read. Null when it could
// not.
TForm1 *AbreFichero(const QString &ruta, TForm1 *en = nullptr);
void AbreDibujo(const QString &desde = {}); // the user chooses the file, beginning with a folder or file
void AbreReciente(const QString &ruta);     // one that is open already only comes to the front
QString CarpetaDelPlano();                  // of the drawing in front, or else where the user was last

// On a copy that the program made by itself: the file of the drawing, beside which its pictures lie.
inline const QString marcaDeFichero = "FICHERO";
