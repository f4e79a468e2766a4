// Chapters and their items, and prices that make a budget come out as wanted. All of it inside EnTransaccion.
#pragma once

#include "tablas.h"

namespace medicion {

qint64 GuardaPartida(Base &base, Lado lado, Partida partida);
bool SePuedeBorrarCapitulo(Base &base, Lado lado, qint64 id); // only an empty one

// Fits the second prices to the budget that was typed; nothing: back to the first ones.
void AjustaPartida(Base &base, qint64 partida, Medida objetivo);
void AjustaCapitulo(Base &base, qint64 capitulo, Medida objetivo);
void AjustaProyecto(Base &base, Medida objetivo);

} // namespace medicion
