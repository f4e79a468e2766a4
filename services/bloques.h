// Blocks and layers as the program names and prepares them.
#pragma once

#include "document/document.h"

bool EsBloqueUsuario(const QString &name); // not one of the engine's or the program's own
// Ready to go into a block: line weight by block; with `inherit` also colour, line type and layer are the insert's.
void NormalizaEntidadesBloque(const engine::Document &document, std::vector<engine::Entity> &entities, bool inherit);
void BorraInsercionesBloque(engine::Document &document, engine::BlockId block); // in every space
engine::LayerId CreaCapaSiFalta(engine::Document &document, const QString &name);

// Scale in which a viewport shows the model on paper: "1/50.00".
QString TextoEscalaVentana(const engine::Document &document, const engine::Viewport &viewport);
