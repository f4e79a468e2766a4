// A step of the user's is about to end in a drawing; what is changed now still belongs to it.
#pragma once

#include "document/steps.h"
#include "registro.h"

inline Momento<TForm1 &, const std::vector<engine::StepObserver::Touched> &> pasoHecho;
// The walls have followed, and what stands in them: dimensions and texts that tell about them come now.
inline Momento<TForm1 &, const std::vector<engine::StepObserver::Touched> &> pasoAsentado;
