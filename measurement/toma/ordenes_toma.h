// The commands that measure in the drawing.
#pragma once

struct Registro;
namespace medicion {
struct Modulo;
}

// The project with its first floor and the rooms in view. Null: the measurement is closed.
medicion::Modulo *EmpiezaToma();

void RegistraSuperficie(Registro &registro);
void RegistraMideRecinto(Registro &registro);
void RegistraSeleccionaAtributos(Registro &registro);
void RegistraMideObjetos(Registro &registro);
void RegistraMideParticiones(Registro &registro);
