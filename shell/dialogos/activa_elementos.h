// Kinds of elements that are switched off in a drawing: neither shown nor found, and their tools wait.
#pragma once

struct Registro;
class TForm1;

void RegistraElementosActivos(Registro &registro);
void AplicaElementosActivos(TForm1 &dibujo); // what was added since is hidden too where its kind is off
