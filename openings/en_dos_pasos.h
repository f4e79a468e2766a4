// Who erases a wall and draws another in its place, or a little aside, has moved it, whichever he does first: what
// tells about walls follows as if in one step.
#pragma once

#include "document/steps.h"

// What is erased is noted on the drawing for as long as dimensions end where it stood: both faces of a wall, or both
// jambs of an opening, "x y x y x y x y" in metres. So they wait in the saved drawing, too.
struct ParIdo {
    std::array<engine::Line, 2> lineas, estaban; // as they are noted; where dimensions may end
};
void AnotaIdos(engine::Document &documento, const QString &etiqueta, const std::vector<ParIdo> &idos);
// As if a first step had erased them.
std::vector<engine::StepObserver::Touched> IdosAnotados(engine::Document &documento, const QString &etiqueta,
                                                        void (*enlaza)(engine::Document &, engine::Id, engine::Id));
std::vector<engine::StepObserver::Touched> MurosQueFaltan(engine::Document &documento);
// A step and those before it, the last one first, for as long as erased walls are remembered; alone when it has neither
// drawn walls nor taken any away.
std::vector<std::vector<engine::StepObserver::Touched>>
ConAnteriores(const engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
// What a step has changed, together with an earlier one that belongs to it. When the user has done nothing meanwhile to
// what had followed then, that is as it was before, and `cambios` are all, too.
std::vector<engine::StepObserver::Touched> ConSuOtraMitad(engine::Document &documento,
                                                          std::vector<std::vector<engine::StepObserver::Touched>> pasos,
                                                          std::vector<engine::StepObserver::Touched> &cambios,
                                                          const std::vector<engine::StepObserver::Touched> &faltaban);

// In a reform, what is torn down passes to a layer that the sheet of the new plan hides, and leaves its place to new
// walls once the model hides it, too. Those layers, and what has changed for this plan alone. Nothing: no wall has come
// in the place of such a one.
std::vector<engine::LayerId> CapasDeOtroPlano(const engine::Document &documento);
// No sheet shows it with those, or else not the one on which it is.
bool EsSoloDeEstePlano(const engine::Document &documento, engine::LayerId capa, engine::SpaceId espacio);
std::vector<engine::StepObserver::Touched>
EnLugarDeOcultos(const engine::Document &documento, std::vector<std::vector<engine::StepObserver::Touched>> pasos);

// A torn-down wall that stays after all passes to a layer that the sheet of the new plan shows. When it comes there in
// the place of one that was erased: the drawing with the layers of that sheet, and what has changed for it.
struct EnOtraHoja {
    engine::Document plano;
    std::vector<engine::StepObserver::Touched> cambios;
};
std::vector<EnOtraHoja> SeQuedanEnSuLugar(const engine::Document &documento,
                                          const std::vector<engine::StepObserver::Touched> &cambios);
