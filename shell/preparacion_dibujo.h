// What a drawing that was just read or made needs before the user sees it. None of it is a change of his.
#pragma once

#include "document/document.h"

class TForm1;
struct Registro;

void RegistraPreparacionDibujo(Registro &registro);
// Blocks that follow another file, where that was written since it was read.
void RecargaReferencias(TForm1 &dibujo);
// Before it is saved there: the files that have moved with the drawing to its new folder are followed.
void SigueReferencias(TForm1 &dibujo, const QString &ruta);
// Before it is written there: where those files lie, seen from it.
void AnotaReferencias(engine::Document &copia, const QString &ruta);
