// What the dialogs of the measuring commands share. Their controls show values that take what the user leaves there
// when he accepts.
#pragma once

#include "combo_calidad.h"
#include "lugares.h"
#include "modulo.h"
#include "tablas.h"

#include <QAbstractButton>
#include <QDialog>
#include <QLineEdit>

void Recuerda(QDialog &dialogo, QAbstractButton *casilla, bool &valor);
void Recuerda(QDialog &dialogo, QLineEdit *campo, QString &valor);

// The room that gets what is measured: a new one by that name, or the current one. Names that are
// taken count up. `escrito`: what the drawing calls it; `fijo`: also when it is taken.
void PreparaRecinto(QDialog &dialogo, QAbstractButton *nuevo, QComboBox *nombre, bool &valorNuevo, QString &valorNombre,
                    medicion::Modulo &modulo, const QString &escrito = {}, bool fijo = false);

// How a room is called that is measured again in this place: as before, but for a name that was written there since.
QString NombrePara(const medicion::Recinto &aqui, const QString &escrito);

// The room of the current floor that is called so and has been measured; 0: none.
qint64 RecintoMedidoComo(medicion::Modulo &modulo, const QString &nombre);
std::int32_t MarcaDeRecinto(medicion::Modulo &modulo, qint64 recinto); // by which drawings name it; 0: none does
std::int32_t MarcaDeRecinto(medicion::Modulo &modulo, const medicion::Recinto &medido); // that of the place, if known
// The one called so, or with the next number, that came with a copied floor or house: no drawing knows it yet.
medicion::Recinto RecintoCopiado(medicion::Modulo &modulo, QString nombre);
// The one that has been measured in the same place, of the current floor first: floors may share a plan. Its "Marca" is
// that of the place, of which a room may have several.
medicion::Recinto RecintoEn(medicion::Modulo &modulo, const std::vector<medicion::Medido> &medidos);
// What has been measured in the same place for other floors: the plan, or a copy of it, is theirs, too.
void AnotaPlantasComunes(medicion::Modulo &modulo, engine::Document &documento,
                         const std::vector<medicion::Medido> &medidos, std::int32_t marca);
// The other rooms that have a part of the place, without those of floors that share the plan with that room's (none:
// the current one), and its own where they were measured elsewhere, too; `dentro`: that lie in it altogether.
std::vector<medicion::Recinto> TambienMedidos(medicion::Modulo &modulo, const engine::Document &documento,
                                              const std::vector<medicion::Medido> &medidos,
                                              const medicion::Recinto &sala, bool dentro);
// Those of this place that another floor has, while the current one has its own part of the plan: the room goes from
// one flat to the next.
std::vector<medicion::Recinto> QuePasanDePlanta(medicion::Modulo &modulo, const engine::Document &documento,
                                                const std::vector<medicion::Medido> &medidos);
// Its house and floor when that is not the current one, and its name after them.
QString OtroSitio(medicion::Modulo &modulo, const medicion::Recinto &recinto);
QString NombreConSitio(medicion::Modulo &modulo, const medicion::Recinto &recinto);
// Where what is measured goes. Who measures a room again, by its name or in its place (`aqui`), is asked whether that
// takes the place of what it has; none: he cancels. Of a floor that shares the plan nothing is asked but for what came
// there as a copy.
struct Destino {
    qint64 recinto = 0;           // 0: a new one
    medicion::Recinto anterior{}; // that room, when it is measured anew
};
std::optional<Destino> PideDestino(medicion::Modulo &modulo, const engine::Document &documento, bool nuevo,
                                   const QString &nombre, const medicion::Recinto &aqui);

// Blocks that the other tool has measured on the floor, by themselves or with their room, count once unless the user
// wants them here as well. Gives those that do not count here; none: he cancels. For a room
// that is measured anew (`anterior`; 0: none) he is not asked again: `soloAlli` is what he said then.
std::optional<std::vector<engine::Id>> ContadosAparte(medicion::Modulo &modulo, const engine::Document &documento,
                                                      std::span<const engine::Id> bloques, medicion::Lugar::Clase clase,
                                                      qint64 anterior, bool soloAlli);

// The qualities of its walls, floor and ceiling. Two buttons set them all: the common ones, or those that are called
// like the room, with as many letters of its name.
struct ComboReferencia {
    QString prefijo; // "IV-"
    ComboCalidad *combo;
    QString *valor;
};
void PreparaReferencias(QDialog &dialogo, const std::vector<ComboReferencia> &combos, QAbstractButton *tipo,
                        QAbstractButton *propias, const QComboBox *nombre, const std::function<int()> &letras,
                        medicion::Modulo &modulo);

// A new room has a name: without one the dialog stays open.
void ExigeNombre(QDialog &dialogo, const QAbstractButton *nuevo, QWidget *nombre);

// Over the lists of the measurement: what is measured stays in view in the drawing. True: he accepts.
bool EsperaToma(QDialog &dialogo);
