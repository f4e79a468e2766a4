// The H/V mode: what is drawn goes only along two axes, which the user may turn.
#pragma once

struct Registro;
class TForm1;

void RegistraOrto(Registro &registro);

void PonModoHV(TForm1 &dibujo, bool activo);
void PonAnguloOrto(TForm1 &dibujo, double radianes);
// The direction of what lies under the pointer becomes that of the axes; over nothing, the mode is switched.
void OrtoDesdePuntero(TForm1 &dibujo);
