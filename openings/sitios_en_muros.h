// Where the points of walls, openings and pillars have gone in a step. What tells about them, as dimensions do, goes
// there too.
#pragma once

#include "en_su_lugar.h"
#include "pasos.h"

class SitiosEnMuros {
public:
    using Cambio = engine::StepObserver::Touched;

    // `antes`: the drawing before the step, if more than these has changed.
    SitiosEnMuros(const engine::Document &documento, std::vector<Cambio> cambios,
                  std::optional<engine::Document> antes = {});
    SitiosEnMuros(const SitiosEnMuros &) = delete;
    SitiosEnMuros &operator=(const SitiosEnMuros &) = delete;
    SitiosEnMuros en(const engine::Layout &hoja) const; // of those walls that the sheet shows

    const std::vector<Cambio> &todos() const { return cambios; } // with what had gone before, in whose place they came
    const engine::Box &donde() const { return zona; }            // all of them; empty: nothing has gone elsewhere
    // `eje`: in which direction is measured; those at the free end of a wall keep their place along it. None: from
    // point to point. `ya`: where the tool has taken what lay there. `hasta`: the other end of what is measured.
    engine::Point de(engine::Point p, engine::Point eje, engine::Point ya,
                     std::optional<engine::Point> hasta = {}) const;
    engine::Point de(engine::Point p, engine::Point eje) const { return de(p, eje, p); }
    // Those of a figure that was given by points.
    std::vector<engine::Point> esquinas(const std::vector<engine::Point> &antes,
                                        const std::vector<engine::Point> &ya) const;
    // Whether the tool has taken it along with its whole wall or opening, as who copies a house and turns it.
    bool conSuMuro(engine::Point p, engine::Point ya) const;
    // The curved wall whose radius was told there, as it is now.
    std::optional<Cara> curva(engine::Point centro, engine::Point enCurva) const;

private:
    void quedaRecto(const std::vector<engine::Point> &antes, std::vector<engine::Point> &ahora) const;
    std::optional<engine::Point> enPilar(engine::Point p) const;
    std::optional<engine::Point> enHueco(const engine::Entity &mocheta, engine::Point p) const;
    std::optional<engine::Point> conAbertura(engine::Point p) const;
    engine::EntityPtr mochetaAhora(const engine::Entity &antes) const;
    std::optional<Cara> cantoDeHueco(engine::Point p) const;
    engine::Point enMuro(engine::Point p, engine::Point eje) const;
    bool llevaba(const Cambio &cambio, engine::Point p) const;
    const engine::Document &antes() const;
    const Muros &relevoDe(engine::Id ida) const;
    engine::Point esquinaJunto(engine::Point p) const;
    std::optional<engine::Point> enfrente(engine::Point p, engine::Point eje, engine::Point ya) const;
    bool esDeOtra(const Cara &cara, engine::Point p) const;
    std::optional<Cara> ahoraEs(const Cambio &cambio, engine::Point p, bool movido) const;
    std::optional<engine::Point> finalLibre(const std::vector<const Cambio *> &suyas, engine::Point p) const;
    std::optional<engine::Point> esquinaDe(const Cambio &cambio, engine::Point p, bool conNuevo = false) const;

    const engine::Document &documento;
    const std::vector<Cambio> cambios;
    std::map<engine::Id, const Cambio *> caras{};
    std::map<engine::Id, const engine::Entity *> mochetas{};
    std::vector<const Cambio *> aberturas{}, pilares{};
    std::vector<engine::Line> tomados{};
    Muros nuevos{};
    engine::Box zona{};
    mutable std::optional<engine::Document> previo{};
    mutable std::optional<std::map<engine::Id, Muros>> relevos{};
};

// The walls of a drawing have come to rest, once for all that tells about them.
inline Momento<TForm1 &, const std::vector<engine::StepObserver::Touched> &, const SitiosEnMuros &> murosAsentados;
// New ones have come in the place of walls that only other plans show.
inline Momento<TForm1 &, const SitiosEnMuros &> murosEnLugarDeOcultos;
