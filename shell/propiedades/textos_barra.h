// The text values of the bar, on selected texts and on those to come.
#pragma once

#include "document/document.h"

#include <span>

// What is left out stays as each text has it.
struct ValoresTexto {
    std::optional<double> altura{}, anchura{}, interlineado{};
    std::optional<engine::HAlign> horizontal{};
    std::optional<engine::VAlign> vertical{};
};
// With a line spacing, each single-line text is set below the one before, in its direction. One undo step.
void AplicaBarraATextos(engine::Document &documento, std::span<const engine::Id> ids, const ValoresTexto &valores);
void PonTextosNuevos(engine::Document &documento, const ValoresTexto &valores); // no undo step
