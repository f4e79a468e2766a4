// What the program does with mouse and keys in the drawing before the engine's view does: the command line typed
// without clicking it, the right button as its Enter, function keys, and the snap to marks.
#pragma once

struct Registro;

void RegistraRatonYTeclado(Registro &registro);
