// Keys that come with a price base, in a file of fixed columns beside it.
#pragma once

#include "lectura.h"

namespace medicion::bc3 {

// After the items, which the keys name. One that is there already is changed only by "Todo".
void LeeClaves(Base &base, Lado lado, const QByteArray &bytes, ModoLectura modo);

} // namespace medicion::bc3
