// What the measuring commands share: how they begin, the room and the faces that they write, and how they end.
#pragma once

#include "document/document.h"
#include "modulo.h"

namespace medicion {

// False while the measurement is closed; the history says that it must be open.
bool ExigeMediciones();
void MuestraRecintos(); // their page
// The project with its first floor and the rooms in view. Null: there is nothing to measure here.
Modulo *EmpiezaToma();

struct Tomado { // the room that a command writes into, and the first face that it gets
    qint64 recinto = 0;
    QString nombre{}; // of the room
    qint64 paramento = 0;
};
// The current room; with `nuevo`, or where there is none, this one on the current floor. Inside EnTransaccion.
Tomado RecintoDestino(Modulo &modulo, bool nuevo, Recinto recinto);
// A face of that room. The text describes its reference, if that is a new one. Inside EnTransaccion.
qint64 AnadeParamento(Base &base, Tomado &tomado, Paramento paramento, const QString &textoReferencia);

// Writes what was measured, as EnTransaccion does, and shows it with its objects.
bool EscribeToma(Modulo &modulo, const std::function<Tomado()> &accion);
// On the current layer, in the current colour, behind what was measured. No measuring command ever counts them.
void DibujaMarcas(engine::Document &documento, std::vector<engine::Shape> figuras);

} // namespace medicion
