// The tools of this folder. Each registers itself from its own file.
#pragma once

// Declared only by name, which is enough for references and spares the includers registro.h.
struct Registro;

// RegistraAnotacion() calls each of these once; a new tool needs its declaration here and its call
// there.
void RegistraTextos(Registro &registro);

void RegistraInsercionBloques(Registro &registro);
void RegistraDefinicionBloques(Registro &registro);
void RegistraCaracteristicasBloques(Registro &registro);
void RegistraBloqueUnico(Registro &registro);

void RegistraEstilosTexto(Registro &registro);
void RegistraEstilosCota(Registro &registro);
void RegistraTextoCota(Registro &registro);
void RegistraPaleta(Registro &registro);

void RegistraGestorCapas(Registro &registro);
void RegistraCapasEnteras(Registro &registro);
void RegistraDistribucionEnCapas(Registro &registro);

void RegistraLimpia(Registro &registro);
void RegistraUtilidadesAnotacion(Registro &registro);

void RegistraTramas(Registro &registro);
