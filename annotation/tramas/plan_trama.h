// What is to happen to a hatch whose walls have changed: worked out from the plan as it was and as it is now, of which
// it changes nothing.
#pragma once

#include "cara.h"
#include "lectura/partes.h"
#include "sitios_en_muros.h"
#include "tramas/contorno_elegido.h"
#include "tramas/piezas_trama.h"

#include <memory>
#include <set>

// The walls around what has changed, in one of the two plans.
struct MurosCerca {
    const engine::Document &documento;
    std::set<engine::Id> caras;
    MurosPorSitio muros{};

    // `idas`: faces that a step has erased, also on hidden layers.
    MurosCerca(const engine::Document &d, const std::vector<engine::Box> &cambiado, std::set<engine::Id> idas = {});
    bool tieneMuro(engine::Id cara) const;
    Cara cara(engine::Id cual) const { return *CaraDe(documento[cual].shape); }
};

struct PlanTrama {
    PlanTrama(const std::vector<engine::Loop> &lazos, bool esperaba, engine::EntityPtr trama);

    engine::EntityPtr trama{};
    std::shared_ptr<Piezas> delMismo{}; // what all that look like it filled
    std::shared_ptr<Piezas> esperan{};  // what all that wait filled
    Piezas eran{};
    std::vector<engine::Loop> estan{};  // as the tool that has changed the walls leaves them
    std::vector<bool> van{};            // which of those go with walls
    Piezas nuevas{};                    // in their place
    std::vector<engine::Loop> quedan{}; // the others, as they are now
    bool igual = false;                 // they are what it fills already
    bool dudosa = false;                // it is for the user to say what it fills
    bool sinSuMuro = false;             // it filled one wall, which is gone
    bool sobra = false;                 // others that look like it fill all of its place
    // Walls that it filled and that are gone, from end to end, by their faces.
    std::vector<MuroIdo> idos{};
    Piezas antiguas{}; // what it filled before earlier steps where new walls stand

    // Of its loops that fill rooms:
    bool esperaba = false; // one of them was open
    std::set<std::size_t> salas{}, perdidas{}, abiertas{};
    std::vector<Contorno> vistas{};   // the rooms that are there now, whoever fills them
    std::vector<Contorno> libres{};   // those where an open one was, and in which no hatch lies that has its room
    std::vector<Contorno> cerradas{}; // those that walls have closed again, where most of an open one was
    bool deRecinto = false;
    bool tomaOtra = false; // its room is one now with another that it did not fill

    bool toma(const Pieza &pieza); // it filled that
    void pon(Pieza pieza);
    Piezas dejadas() const; // in whose place the new ones are
};

void ReuneIguales(const std::vector<PlanTrama *> &planes); // those of a space: says what all that look alike filled
// How it follows the walls that it filled, with where they met.
void SigueMuros(PlanTrama &plan, const MurosCerca &antes, const MurosCerca &ahora);

struct CambioPlano {
    const MurosCerca &antes, &ahora;
    const PorSitio &donde;
    const std::vector<engine::Loop> &idas; // what hatches filled that are gone
};
// How it follows the rooms that it filled.
void SigueSalas(PlanTrama &plan, const CambioPlano &cambio, const SitiosEnMuros &sitios);

bool LlenaSala(const engine::Document &documento, const Pieza &pieza);
bool LlenaMuroOSala(const engine::Document &documento, const Pieza &pieza);

// Between the hatches of a space: new rooms where they were, which none of them has followed; and what several would
// fill, as when two rooms have become one.
void ReparteSalas(const std::vector<PlanTrama *> &planes);
void ReparteComunes(const std::vector<PlanTrama *> &planes);
// One without a room goes where others that look like it fill its place.
void QuitaSobrantes(const std::vector<PlanTrama *> &planes);
// What was cut out of a floor, as for a text, stays free, whoever fills that room now.
void LlevaHuecos(const std::vector<PlanTrama *> &planes, const std::vector<engine::Loop> &idas);
