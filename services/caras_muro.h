// The walls of a drawing. A wall has no object of its own: it is two faces, plain lines or concentric arcs, and each
// carries the handle of the other in an extended property. The faces of a wall run the same way. The jambs that close
// a cut wall end name each other in the same manner, and a text names the zone that hides what lies below it.
#pragma once

#include "document/document.h"

// Extended properties that mark the program's objects.
namespace etiqueta {
inline const QString Muro = "MURO", MuroCurvo = "MUROC"; // handle of the other face
inline const QString Mocheta = "MOCHETA";                // handle of the other jamb
inline const QString MochetaCurva = "MOCHETAC";          // only read, in older drawings
inline const QString Recubrimiento = "RECUBRE";          // on the lines round a pillar: how thick it is
inline const QString ZonaBorrado = "ZonaBorrado";        // on a text: handle of its zone; on a figure: it is one
inline const QString Segnal = "SEÑAL", AlturaFija = "AFIJA", CarpinteriaUsuario = "CUSUARIO", Poligono = "POLIGONO";
inline const QString Recinto = "RECINTO";           // on an outline that the measurement has left: it is no room
inline const QString EnCajetin = "VARKO_ENCAJETIN"; // a text that belongs to a title block
} // namespace etiqueta

inline const engine::Filter CarasTodas{.kinds = {engine::Kind::Line, engine::Kind::Arc},
                                       .tags = {etiqueta::Muro, etiqueta::MuroCurvo}};
// Faces of walls that tools may change.
inline const engine::Filter CarasLibres{
    .kinds = {engine::Kind::Line, engine::Kind::Arc}, .tags = {etiqueta::Muro, etiqueta::MuroCurvo}, .locked = false};
// Jambs, likewise.
inline const engine::Filter MochetasTodas{.kinds = {engine::Kind::Line}, .tags = {etiqueta::Mocheta}};
inline const engine::Filter MochetasLibres{.kinds = {engine::Kind::Line}, .tags = {etiqueta::Mocheta}, .locked = false};

void EnlazaCarasMuro(engine::Document &document, engine::Id a, engine::Id b);
void EnlazaMochetas(engine::Document &document, engine::Id a, engine::Id b);
std::array<engine::Id, 2> AnadeCaras(engine::Document &document, std::array<engine::Entity, 2> caras); // of a new wall

bool EsCaraMuro(const engine::Entity &entity); // marked as a face, whether or not the other one still exists
bool EsMocheta(const engine::Entity &entity);

// The other face, the other jamb, the zone of a text. Null when there is none, or no more; changes nothing.
engine::EntityPtr EntidadEnlazada(const engine::Document &document, const engine::Entity &entity);
// The jamb on which an opening begins. Null: it stands in no wall.
engine::EntityPtr MochetaDe(const engine::Document &document, const engine::Insert &opening);
// Every entity with its linked one directly before it, each once; linked ones that were missing join.
std::vector<engine::Id> AgrupaEnlazados(const engine::Document &document, std::span<const engine::Id> ids);
void SueltaEnlazada(engine::Entity &entity); // it is no face and no jamb any more
// Takes off links that lead nowhere.
void LimpiaEnlaces(engine::Document &document, std::span<const engine::Id> ids);

double GruesoMuro(const engine::Line &face, const engine::Line &other);
double GruesoMuro(const engine::Entity &face, const engine::Entity &other);      // 0 when they are no pair
double GruesoMuro(const engine::Document &document, const engine::Entity &face); // 0 of a step, too

// A piece that only closes the step between two walls: opposite lies a mere point, nearly in line with it or, at a
// corner, past its end. It has faces like a wall, but is none to the user.
bool EsEscalonMuro(const engine::Entity &face, const engine::Entity &other);

// Start and end of a line; of an arc the points at its start and end angle. Only for faces.
engine::Point PrimerExtremoCara(const engine::Entity &face);
engine::Point SegundoExtremoCara(const engine::Entity &face);
