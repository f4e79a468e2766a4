// A door or a window that is in the drawing, and where it stands in a wall, or would stand.
#pragma once

#include "plan_hueco.h"

// A door, window … as it stands somewhere, with the sizes that it has there.
struct Abertura {
    engine::Id id;
    engine::Insert insercion;
    Carpinteria pieza;

    engine::Point eje(engine::Point v) const {
        return placement(insercion, {}).direction(v) * (1 / std::abs(insercion.xScale));
    }
    engine::Point fuera() const { // of the wall, on the side of the face from which it was placed
        const auto *curva = std::get_if<Ventana>(&pieza);
        return eje({0, curva && curva->radio && !curva->concava ? -1.0 : 1.0});
    }
    engine::Point fin() const {
        const auto *ventana = std::get_if<Ventana>(&pieza);
        if (!ventana || !ventana->radio) return insercion.position + eje({Largo(pieza), 0});
        const double giro = Largo(pieza) / ventana->radio; // it is bent along the face
        return insercion.position + eje({std::sin(giro), 1 - std::cos(giro)}) * ventana->radio;
    }
};
std::optional<Abertura> AberturaDe(const engine::Document &documento, const engine::EntityPtr &entidad);
// From its place into the wall. Turned about the edge of its gap, it would lie beside the wall.
bool EntraEnMuro(const Abertura &abertura, const engine::Line &mocheta);
// The jambs of its own gap: it begins on one, and the other is as far away as it is wide.
std::optional<std::array<engine::Id, 2>> MochetasPropias(const engine::Document &documento, const Abertura &abertura);

// The wall that it has come into: of what it would fill, from its place inwards, the first that lies in one.
std::optional<CarasMuro> MuroQueOcupa(const engine::Document &documento, const Abertura &abertura);
// Its gap in that wall, or where another wall goes on in line. `grueso`: of the wall that it left; 0: unknown.
std::optional<PlanHueco> PlanEn(const engine::Document &documento, const CarasMuro &muro, const Abertura &abertura,
                                double grueso, bool girada);
// As far along its wall as that lets it; across the wall it stays where it is.
std::optional<PlanHueco> PlanAlLado(CarasMuro muro, Abertura abertura, engine::Point hasta, bool girada = false);
// Where what is so wide can begin on a face, as near to a point as its wall lets it.
std::optional<engine::Point> SitioEn(const CarasMuro &muro, double ancho, bool aFavor, engine::Point cercaDe);
