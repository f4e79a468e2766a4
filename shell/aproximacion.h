// Object snaps: the standing ones of a drawing, and one forced for the next point only.
#pragma once

#include "document/tables.h"

struct Registro;
class TForm1;

void registraAproximaciones(Registro &registro);
void muestraAproximaciones(const TForm1 &ventana); // check marks of the tools
QString nombreAproximacion(engine::Snap aproximacion);
