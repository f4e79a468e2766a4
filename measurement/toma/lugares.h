// Where in a drawing its rooms were measured. The drawing keeps it, so that a room is known again whatever it is
// called.
#pragma once

#include "conexion.h"
#include "document/steps.h"

#include <functional>

namespace medicion {

struct Lugar {
    enum Clase : char { Recinto = 'R', Particiones = 'P', Objetos = 'O' } clase = Recinto;
    std::vector<engine::Polyline> bordes{}; // in the drawing's unit
    QStringList capas{};                    // of partitions: where they and their joinery are
    bool sinHuecos = false;                 // the user wanted none of its openings
};
// Around what is measured by itself.
engine::Polyline MarcoDe(const engine::Document &documento, const engine::Entity &objeto);
struct Medido { // what has been measured before
    std::int32_t marca = 0;
    bool mismo = false;  // in that place, and not only in a part of it
    bool dentro = false; // the new place has all of it, and more
    bool deOtro = false; // when the drawing had another name: it may be a copy, for the next floor
};
// The likest place first. Partitions of which nothing is shown now, or that stand on other layers,
// are of another state of the plan, and count apart.
std::vector<Medido> MedidoEn(const engine::Document &documento, const Lugar &lugar);
// Whether that stands elsewhere in the drawing: as it was measured, or other walls of it.
bool MedidoEnOtroSitio(const engine::Document &documento, std::int32_t marca, const Lugar &lugar);
// Whether that piece of wall counts among those that were measured there.
bool EntreLosMedidos(const engine::Document &documento, std::int32_t marca, const Lugar &trozo);
// Around where that room was measured; none: nowhere in this drawing.
std::optional<engine::Polyline> ContornoMedido(const engine::Document &documento, std::int32_t marca);
// Whether the room around that point is that one, or was part of it.
bool EsDeLoMedido(const engine::Document &documento, std::int32_t marca, engine::Point punto);
// Each of the two rooms is now where the other one was measured.
void CambiaLugares(engine::Document &documento, std::int32_t uno, std::int32_t otro);
// `marcas` show it to the user. `fuera`: rooms that are there no more. Gives what it notes.
QString AnotaLugar(engine::Document &documento, std::int32_t marca, const Lugar &lugar,
                   const std::vector<engine::Shape> &marcas, const std::vector<std::int32_t> &fuera);
// They are measured there no more.
void QuitaLugares(engine::Document &documento, Lugar::Clase clase, const std::vector<std::int32_t> &fuera);
// What bounds that place, as the drawing notes it.
QString LindeDe(const engine::Document &documento, const Lugar &lugar);
// Where `otro` tells of its number and bounds that it was measured last in another plan.
std::vector<std::int32_t> MedidosEnOtroPlano(const engine::Document &documento,
                                             const std::function<bool(std::int32_t, const QString &)> &otro);
// Two rooms, each of a floor of its own, that were both measured in one place: the plan holds for either floor.
using Comunes = std::pair<std::int32_t, std::int32_t>;
void AnotaComunes(engine::Document &documento, const Comunes &recintos);
std::vector<Comunes> RecintosComunes(const engine::Document &documento);
// All of them as one text, and back into a drawing that lacks some: it was not saved since. Only where the room `sigue`
// in the measurement. Gives those that were measured when other walls stood there, which were not saved either. Not
// `alDia`: the drawing was saved since, by who may not have had the measurement; what it tells itself is newer.
QString TextoDeLugares(const engine::Document &documento);
std::vector<std::int32_t> RecuperaLugares(engine::Document &documento, const QString &texto, bool alDia,
                                          const std::function<bool(std::int32_t)> &sigue);
struct Seguidos {                                     // places that went elsewhere
    std::vector<std::int32_t> enteros{}, escalados{}; // as they are, openings and all; in another size
};
// A place goes with the lines or the figure around it when all of that goes, that of objects with each.
Seguidos SigueLugares(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
// Pillars bound rooms: ours, and those in blocks of others at our walls.
bool PuedeSerPilar(const engine::Document &documento, const engine::Entity &entidad);
// Where the model shows blocks whose content has changed, such as the plan of a reference with its pillars.
std::vector<engine::Box> PlanosCambiados(const engine::Document &documento,
                                         const std::vector<engine::StepObserver::Touched> &cambios);
struct Revisados { // of the places that a step touched
    std::vector<std::int32_t> cambiados{}, comoSeMidieron{};
    std::vector<std::int32_t> distintos{}; // of `cambiados`: in what no `HuellaDe` tells, such as references
    std::vector<std::int32_t> corridos{};  // partitions that are not as they were measured where that was
    std::vector<std::int32_t> iguales{};   // rooms that measure the same, although something there has moved
};
// The rooms, partitions and objects, by what changed. `segunTrazo`: whether references depend on how doors are drawn,
// such as on their layer.
Revisados LugaresCambiados(const engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios,
                           const Seguidos &seguidos, bool segunTrazo);
// Those that are so where their walls and doors have gone. Gives them.
std::vector<std::int32_t> SiguenCorridos(engine::Document &documento,
                                         const std::vector<engine::StepObserver::Touched> &cambios,
                                         const std::vector<std::int32_t> &corridos);
// Their outline is another one where a low wall or a pillar has slid along.
void SiguenContornos(engine::Document &documento, const std::vector<std::int32_t> &recintos);
// The rooms in which other blocks stand now.
Revisados LugaresConOtrosObjetos(const engine::Document &documento,
                                 const std::vector<engine::StepObserver::Touched> &cambios, const Seguidos &seguidos);
// What they were is forgotten, so that no step finds them as they were measured.
void OlvidaHuella(engine::Document &documento, const std::vector<std::int32_t> &marcas);
// What is no longer as it was measured. The drawing keeps it until it is measured again, whatever changes meanwhile.
std::vector<std::int32_t> Cambiados(const engine::Document &documento);
void PonCambiados(engine::Document &documento, const std::vector<std::int32_t> &todos);
void AnadeCambiados(engine::Document &documento, const std::vector<std::int32_t> &cambiados);
// Nothing shows them any more: an outline would look like the wall that has gone, and the cursor would find it.
void QuitaMarcas(engine::Document &documento, const std::vector<std::int32_t> &recintos);

} // namespace medicion
