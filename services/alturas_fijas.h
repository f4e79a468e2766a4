// Texts that keep their height on paper and screen. The height is kept a second time in the extended properties, where
// other formats carry it, and where it stays while fixed heights are switched off.
#pragma once

#include "document/document.h"

void GuardaAlturasFijas(engine::Document &document);   // before it is written
void RecuperaAlturasFijas(engine::Document &document); // after it was read

// In millimetres; 0 takes it off. Such a text has no zone that hides what lies below.
void AsignaAlturaFija(engine::Document &document, std::span<const engine::Id> ids, double mm);
// Of all texts that are shown, each as one undo step.
void DesactivaAlturasFijas(engine::Document &document);
void ActivaAlturasFijas(engine::Document &document);
