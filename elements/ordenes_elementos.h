// The commands of the building elements, each registered by its own file.
#pragma once

struct Registro;

void RegistraPilares(Registro &registro);
void RegistraCamaras(Registro &registro);
void RegistraEscaleras(Registro &registro);
void RegistraReparto(Registro &registro);
