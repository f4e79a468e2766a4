// Object snaps: the standing ones of a drawing, and one forced for the next point only.
#pragma once

struct Registro;

void RegistraAproximaciones(Registro &registro);
