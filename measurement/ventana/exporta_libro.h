// Measurement and budget for a spreadsheet: asks where to, saves the workbook and opens it.
#pragma once

#include "base.h"

void ExportaLibro(medicion::Base &base);
