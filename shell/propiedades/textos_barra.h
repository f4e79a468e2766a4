// The text values of the bar, on selected texts and on those to come.
#pragma once

#include "document/document.h"

#include <span>

// Values for several texts. One that is left out stays as each text has it.
struct ValoresTexto {
    std::optional<double> altura{}, anchura{}, interlineado{};
    std::optional<engine::HAlign> horizontal{};
    std::optional<engine::VAlign> vertical{};
};
double AltoTexto(const engine::Document &documento, engine::Text texto); // of its box, the same for all of a style
// In the direction of another text, and so many of its heights below it; 0: stays where it is.
engine::Text BajoOtro(const engine::Document &documento, engine::Text nuevo, const engine::Text &otro,
                      double interlineado);
// With a line spacing, each single-line text is set below the one before, in its direction. One undo step.
void AplicaBarraATextos(engine::Document &documento, std::span<const engine::Id> ids, const ValoresTexto &valores);
engine::Text TextoNuevo(const engine::Document &documento); // in the style, height … that the bar gives new texts
void PonTextosNuevos(engine::Document &documento, const ValoresTexto &valores);      // no undo step
void PonEstiloTextosNuevos(engine::Document &documento, engine::TextStyleId estilo); // with its height, if it has one
