// The commands that measure in the drawing.
#pragma once

#include "document/document.h"

#include <functional>

struct Registro;
class TForm1;
namespace medicion {
struct Modulo;
struct Tomado;
} // namespace medicion

// The project with its first floor and the rooms in view. Null: the measurement is closed.
medicion::Modulo *EmpiezaToma();
// Writes what was measured, as Haz does, and shows it with its objects; `marca` draws what is to stay in the drawing,
// if anything. The drawing's undo takes back that alone.
void HazToma(TForm1 &dibujo, medicion::Modulo &modulo, const std::function<medicion::Tomado()> &accion,
             const std::function<void()> &marca);
// On the current layer, in the current colour, behind what was measured. No measuring command ever counts it.
void DejaMarca(engine::Document &documento, engine::Shape figura);

void RegistraSuperficie(Registro &registro);
void RegistraMideRecinto(Registro &registro);
void RegistraAsignaReferencias(Registro &registro);
void RegistraSeleccionaAtributos(Registro &registro);
void RegistraMideObjetos(Registro &registro);
void RegistraMideParticiones(Registro &registro);
