// What each sheet hides, in drawings for other programs: there a layer is hidden everywhere or in single windows.
#pragma once

#include "document/document.h"

void RepartePorVentanas(engine::Document &document); // the copy that is written
void RecogeDeVentanas(engine::Document &document);   // and back
