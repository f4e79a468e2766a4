// A thin wall becomes a part of a new, thicker one where that covers it. The thick one remembers it, and gives it back
// when it is erased where it was drawn.
#pragma once

#include "corte_muro.h"
#include "muros.h"

#include <span>

// Straight ones without an opening there, each by its first face. Faces that are `aparte`, in order, came along with
// the new one and stay beside it.
std::vector<engine::Id> MurosTapados(const engine::Document &documento, const Muro &nuevo,
                                     std::span<const engine::Id> aparte = {});
// Before that: those with openings are whole without their gaps. What stands there cuts the new wall. False: it covers
// none, and nothing is changed.
bool CierraTapados(engine::Document &documento, const Muro &nuevo, std::span<const engine::Id> aparte = {});
// The thicker walls within which a straight one runs, or would if it went on; or also those as thick.
Muros GruesosDe(const engine::Document &documento, const Muro &fino, bool iguales = false);
// Where it stands out of those, in lengths along its first face. None: it lies in them.
std::vector<Tramo> FueraDe(const Muros &gruesos, const Muro &fino);
// Joins the new wall at both ends, and takes out what it covers; walls that ended there end at it.
Muros UneSobre(Muros muros, std::size_t nuevo, const std::array<engine::Point, 2> &extremos,
               const std::array<bool, 2> &fijos, std::span<const std::size_t> tapados);
// What of a wall came to lie in thicker ones becomes a part of them; all of it only if it may go `entero`.
void TapaEntre(engine::Document &documento, const Muro &fino, const Muros &gruesos, bool entero);
// Ends that lie open at a wall that is about to be there, on a face or within it, each with its first face.
std::vector<std::pair<engine::Id, int>> AcabanAlLado(const engine::Document &documento, const Muro &nuevo);
// Ends that lie on the faces of covered walls without opening them.
std::vector<std::pair<engine::Id, int>> ApoyadosEn(const engine::Document &documento,
                                                   std::span<const engine::Id> tapados);
