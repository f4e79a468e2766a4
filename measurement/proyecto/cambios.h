// One action of the user: all of it or nothing, with the measurement lines that it changes.
#pragma once

#include "base.h"

namespace medicion {

// Whatever writes to the databases does it in here, the functions of this folder too. When all is written, what needs
// new lines gets them, and every open list is read again. Errors take everything back; Base::error tells the user, and
// the result is false. Ask before: nothing may wait for the user inside.
bool EnTransaccion(Base &base, const std::function<void()> &accion);

QString TextoDeError(const ErrorBase &error); // for the user

} // namespace medicion
