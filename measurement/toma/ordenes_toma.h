// The commands that measure in the drawing.
#pragma once

#include "lugares.h"

#include <functional>

struct Registro;
class TForm1;
namespace medicion {
struct Modulo;
struct Recinto;
struct Tomado;
} // namespace medicion

// The project with its first floor and the rooms in view. Null: the measurement is closed.
medicion::Modulo *EmpiezaToma(TForm1 &dibujo);
// Writes what was measured, as Haz does, and shows it with its objects; `marcas` stay in the drawing to show it. The
// drawing's undo takes back both, and redo brings them again. `vacia`: a room that loses what it has in that place, its
// marks too.
void HazToma(TForm1 &dibujo, medicion::Modulo &modulo, const std::function<medicion::Tomado()> &accion,
             const medicion::Lugar &lugar, const std::vector<engine::Shape> &marcas, const medicion::Recinto &vacia);
void AvisaDePorMedir(TForm1 &dibujo); // of what is no longer as it was measured

void RegistraToma(Registro &registro);

void RegistraSuperficie(Registro &registro);
void RegistraMideRecinto(Registro &registro);
void RegistraAsignaReferencias(Registro &registro);
void RegistraSeleccionaAtributos(Registro &registro);
void RegistraMideObjetos(Registro &registro);
void RegistraMideParticiones(Registro &registro);
