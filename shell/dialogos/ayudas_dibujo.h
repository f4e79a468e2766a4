// The small dialogs that prepare or help drawing. Each is the procedure of a command and lies in a file of its name.
#pragma once

struct Registro;
class TForm1;

void RegistraAyudasDibujo(Registro &registro);

void EditaAproximaciones(TForm1 &dibujo); // object snaps
void EditaRejilla(TForm1 &dibujo);
void EditaModoPunto(TForm1 &dibujo);
void EditaAlias(TForm1 &dibujo); // short forms of the commands
