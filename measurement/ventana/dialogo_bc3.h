// The dialog that reads price bases from BC3 files and writes the project as one.
#pragma once

#include "base.h"

void IntercambiaBC3(medicion::Base &base);
