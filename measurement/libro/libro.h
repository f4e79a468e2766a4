// The project's measurement and budget as a workbook. Its sums are formulas, so that it can be worked on.
#pragma once

#include "base.h"

namespace medicion {

// With the references of chapters and items, or without. Throws ErrorBase or std::runtime_error.
QByteArray Libro(Base &base, bool referencias);

} // namespace medicion
