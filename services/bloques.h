// Blocks and layers as the program names and prepares them.
#pragma once

#include "document/document.h"
#include "files/files.h"

bool EsBloqueUsuario(const QString &name); // not one of the engine's or the program's own
// Ready to go into a block: line weight by block; with `inherit` also colour, line type and layer are the insert's.
void NormalizaEntidadesBloque(const engine::Document &document, std::vector<engine::Entity> &entities, bool inherit);
// Whether both look the same; their numbers may have been rounded on the way from another unit.
bool SonIguales(const engine::Document &one, engine::BlockId x, const engine::Document &other, engine::BlockId y);
// Prepares a drawing that goes into another one: it gets that one's unit, unless it goes onto a sheet. Blocks and
// patterns are renamed when the other drawing has different ones of that name, or when it is `as`, the block they
// become.
void PreparaLlegada(engine::Document &drawing, const engine::Document &to, const QString &as = {});
// Gives the drawing's pictures their full paths, so that they are found from another folder too.
void FijaImagenes(engine::Document &read, const QString &path);
// A drawing file as a block that has its name, or another one; one that the drawing has is redefined. None: the file
// can't be read. `read` gets what there is to say of that.
engine::BlockId CargaBloque(engine::Document &document, const QString &path, const QString &as = {},
                            engine::files::Loaded *read = nullptr);
std::vector<engine::Block> ReferenciasExternas(const engine::Document &document); // blocks that show another file
// Where the file of a reference lies that a drawing of this folder shows. Empty: not found.
QString BuscaReferencia(const QString &file, const QString &folder);
std::vector<engine::SpaceId> Espacios(const engine::Document &document);        // of all layouts and blocks
void BorraInsercionesBloque(engine::Document &document, engine::BlockId block); // in every space
engine::LayerId CreaCapaSiFalta(engine::Document &document, const QString &name);

// In the open layout: the scale of a viewport that shows the model at 1/N on paper; and N, given that scale.
double EscalaVentana(const engine::Document &document, double value);
// As it is written: "1/50.00".
QString TextoEscalaVentana(const engine::Document &document, const engine::Viewport &viewport);
