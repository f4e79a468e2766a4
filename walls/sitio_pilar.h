// A pillar takes its place out of the walls in which it stands, and gives it back when it goes.
#pragma once

#include "corte_muro.h"
#include "pilares.h"

struct SitioEnMuro {
    CarasMuro muro;
    std::array<Quitado, 2> quitado;
};
std::vector<CarasMuro> MurosEn(const engine::Document &documento, const engine::Box &caja); // each once
// What of the walls lies inside a closed outline. A face that is inside from end to end stays, and so does one behind
// which another pillar stands: between both there is the wall.
std::vector<SitioEnMuro> SitioEnMuros(const engine::Document &documento, const engine::Shape &contorno);

// The insert remembers what was taken.
void RecortaPilar(engine::Document &documento, engine::Id pilar, const engine::Shape &contorno);
bool OcupaSitio(const engine::Entity &pilar); // it stands where it took that
bool HizoSitio(const engine::Entity &pilar);  // it, or the one of which it is a copy, took its place out of walls
std::ptrdiff_t FinalesEnPilar(const engine::Document &documento, const engine::Entity &pilar); // of walls' faces
// How many faces end at it, and lines of its covering are there: it has not gone without them.
std::ptrdiff_t SitioQueTiene(const engine::Document &documento, const engine::Entity &pilar);
std::vector<engine::Line> TomadoPor(const engine::Entity &pilar); // of faces, each from where it ends at the pillar
std::vector<engine::Line> TomadoEn(const engine::Document &documento, const engine::Box &caja); // by the pillars there
// Between such ends of a wall's faces one like it stood, or stands; `entero`: the wall came out on both sides of it.
bool DejaHueco(const engine::Entity &pilar, const std::array<double, 2> &anchos, bool entero);
engine::Shape ContornoConRecubrimiento(const engine::Document &documento, const engine::Entity &pilar);
engine::Id PilarEn(const engine::Document &documento, engine::Point p); // at whose edge the point lies
// A piece between two in its line, and all of it under a pillar, where no hand reaches it: it goes with them.
struct BajoPilar {
    Muro muro;
    engine::Id pilar;
    std::array<engine::Id, 2> lados; // faces of those
};
std::vector<BajoPilar> BajoPilares(const engine::Document &documento, const std::vector<engine::Id> &caras);
bool TapadoPorPilar(const engine::Document &documento, const Muro &muro); // all of it: there is none
// Ends of a wall under pillars that took their place out of walls: there it meets those.
engine::Box FinesBajoPilares(const engine::Document &documento, const Muro &muro);
// A wall that ends at the edge of a pillar goes on, square, until both its faces have come to there.
void LlegaAPilar(const engine::Document &documento, Muro &muro, int extremo);
std::vector<engine::Id> RecubrimientoDe(const engine::Document &documento, const engine::Entity &pilar); // its lines
double GruesoRecubrimiento(const engine::Document &documento, const engine::Entity &pilar);
void AsientaPilar(engine::Document &documento, engine::Id pilar); // it has come with its walls, and stands there now
void OlvidaSitio(engine::Document &documento, engine::Id pilar);  // of a copy: the place is that of the first one
// Its covering goes too. The pillar may be erased already.
void DevuelveSitio(engine::Document &documento, const engine::Entity &pilar);
// Its walls have gone by that much, and it has stayed: they are whole there.
void PierdeMuros(engine::Document &documento, engine::Id pilar, engine::Point paso);

namespace etiqueta {
inline const QString Recubrimiento = "RECUBRE"; // on the lines around a pillar: how far off it they lie
}
