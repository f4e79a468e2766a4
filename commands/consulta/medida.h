// What the measuring tools do with their result.
#pragma once

#include "document/document.h"

class TForm1;

// Shows it in the command history, with the decimals of the dimensions. With Shift at the last click it hangs on the
// pointer too, to be placed as a text.
void AnotaMedida(TForm1 &dibujo, const QString &nombre, const QString &longitud);
QString TextoMedida(const engine::Document &documento, double longitud);
