// The command line: what a typed text means. A command, an option of the running one, or the answer to what it asks.
#pragma once

#include "longitud.h"
#include "registro.h"
#include "textos.h"

void InterpretaEntrada(const QString &tecleado);

// Options for Registro::opcion that several commands have. The input that waits ends without a value, and the command,
// which still goes on, asks again with the new one.
// Every typed text is the next distance.
Registro::Opcion OpcionDistancia(Longitud &distancia, const Texto &nombre = textos::NuevaDistancia);
// One of these words, in capitals.
Registro::Opcion OpcionPalabra(QString &opcion, const QStringList &palabras);
