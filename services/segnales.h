// Marks: points that the user sets to measure and snap from. They keep their size on the screen.
#pragma once

#include "document/document.h"

engine::Id ColocaSegnal(engine::Document &document, engine::Point at);
void AplicaEstiloSegnales(engine::Document &document); // all of them in the size of the settings
