// What the measuring commands share: how they begin, the room and the faces that they write, and how they end.
#pragma once

#include "document/document.h"
#include "modulo.h"

class TForm1;

namespace medicion {

// The project with its first floor and the rooms in view. Null: the measurement is closed.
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

// Writes what was measured, as EnTransaccion does, and shows it with its objects; `marca` draws what is to stay in the
// drawing, if anything. The drawing's undo takes back that alone.
void EscribeToma(TForm1 &dibujo, Modulo &modulo, const std::function<Tomado()> &accion,
                 const std::function<void()> &marca);
// On the current layer, in the current colour, behind what was measured. No measuring command ever counts it.
void DibujaMarca(engine::Document &documento, engine::Shape figura);

} // namespace medicion
