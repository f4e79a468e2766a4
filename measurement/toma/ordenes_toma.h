// The commands that measure in the drawing.
#pragma once

struct Registro;
namespace medicion {
struct Modulo;
struct Tomado;
} // namespace medicion

// The project with its first floor and the rooms in view. Null: the measurement is closed.
medicion::Modulo *EmpiezaToma();
// What was measured is in view, with its objects.
void TerminaToma(medicion::Modulo &modulo, const medicion::Tomado &tomado);

void RegistraSuperficie(Registro &registro);
void RegistraMideRecinto(Registro &registro);
void RegistraAsignaReferencias(Registro &registro);
void RegistraSeleccionaAtributos(Registro &registro);
void RegistraMideObjetos(Registro &registro);
void RegistraMideParticiones(Registro &registro);
