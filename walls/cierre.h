// How walls heal when one of them goes: its end leaves the outline open, and the faces that ended there close it again.
#pragma once

#include "uniones.h"

// What the others look like without that end. The wall itself stays as it is; a corner that it makes with one other
// wall stays too, unless it is marked as gone.
Muros Suelta(Muros muros, Extremo extremo);
// One wall out of two in line, across the gap between those ends. The older one stays.
Muros Funde(Muros muros, Extremo uno, Extremo otro);
