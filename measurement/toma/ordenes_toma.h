// The commands that measure in the drawing.
#pragma once

struct Registro;

void RegistraSuperficie(Registro &registro);
void RegistraMideRecinto(Registro &registro);
void RegistraAsignaReferencias(Registro &registro);
void RegistraSeleccionaAtributos(Registro &registro);
void RegistraMideObjetos(Registro &registro);
void RegistraMideParticiones(Registro &registro);
