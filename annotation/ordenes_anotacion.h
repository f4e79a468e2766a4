// The tools of this folder. Each registers itself from its own file.
#pragma once

struct Registro;

void RegistraTextos(Registro &registro);

void RegistraDistribucionEnCapas(Registro &registro);

void RegistraLimpia(Registro &registro);
void RegistraUtilidadesAnotacion(Registro &registro);
