// After a move, a copy or a rotation "*3" makes three copies at that step, and "/3" three within it.
#pragma once

#include "document/document.h"

class TForm1;
struct Registro;

void RegistraRepeticion(Registro &registro);

struct Desplazamiento {
    std::vector<engine::Id> ids{};    // what was copied, where it lies
    std::vector<engine::Id> copias{}; // the last ones, which a repetition replaces
    engine::Point base{}, destino{};
    bool giro = false;
    double angulo = 0; // radians
};
// The command tells its displacement, each time that it has one.
void RecuerdaDesplazamiento(TForm1 &dibujo, Desplazamiento desplazamiento);
void OlvidaDesplazamiento(); // once something else was done since

std::vector<engine::Transform> Repeticiones(const Desplazamiento &paso, QChar modo, int veces);
bool RepiteDesplazamiento(TForm1 &dibujo, const QString &texto); // false: there is none to repeat
