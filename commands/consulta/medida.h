// Results of the measuring tools.
#pragma once

#include "document/document.h"

class TForm1;

QString TextoMedida(const engine::Document &documento, double longitud); // with the decimals of the dimensions
// Shown in the command history. With Shift at the last click it hangs on the pointer too, to be placed as a text.
void AnotaMedida(TForm1 &dibujo, const QString &nombre, const QString &medida);
