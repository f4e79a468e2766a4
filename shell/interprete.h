// The command line: what a typed text means. A command, an option of the running one, or the answer to what it asks.
#pragma once

#include "longitud.h"
#include "registro.h"
#include "textos.h"

void InterpretaEntrada(const QString &tecleado);

// Options for Registro::opcion that several commands have. The input that waits ends without a value, and the command,
// which still goes on, asks again with the new one.
// Takes every typed text as the next distance.
Registro::Opcion OpcionDistancia(Longitud &distancia, const Texto &nombre = textos::NuevaDistancia);
// Takes one of these words, which are in capitals.
Registro::Opcion OpcionPalabra(QString &opcion, const QStringList &palabras);
