// The small dialogs that prepare or help drawing. Each is the procedure of a command and lies in a file of its name.
#pragma once

struct Registro;
class TForm1;

void registraAyudasDibujo(Registro &registro);

void EditaAproximaciones(TForm1 &ventana); // object snaps
void EditaRejilla(TForm1 &ventana);
void EditaModoPunto(TForm1 &ventana);
void EditaAlias(TForm1 &ventana); // short forms of the commands
