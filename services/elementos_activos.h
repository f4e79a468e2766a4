// Kinds of elements that the user switches off in a drawing: what is off is neither shown nor found.
#pragma once

#include "document/document.h"

#include <bitset>

enum class Clase {
    Rectas,
    Circulos,
    Arcos,
    MurosRectos,
    MurosCurvos,
    Elipses,
    Polilineas,
    CurvasPuntos,
    Puntos,
    Bloques,
    Tramas,
    Puertas,
    Ventanas,
    Armarios,
    CarpinteriasUsuario,
    Textos,
    Cotas,
    Segnales,
    Rectangulos,
    Poligonos,
    Pilares,
    ZonasBorrado,
    Imagenes,
    Ninguna // always shown
};

// One for each drawing window, by Clase.
class ElementosActivos {
public:
    bool operator[](Clase kind) const { return kind == Clase::Ninguna || !apagados[static_cast<std::size_t>(kind)]; }
    void activa(Clase kind, bool active) { apagados[static_cast<std::size_t>(kind)] = !active; }
    bool todos() const { return apagados.none(); }
    friend bool operator==(const ElementosActivos &, const ElementosActivos &) = default;

private:
    std::bitset<static_cast<std::size_t>(Clase::Ninguna)> apagados;
};

Clase ClaseDe(const engine::Document &document, const engine::Entity &entity);
// In all layouts; entities on frozen layers stay as they are. Not undoable.
void AplicaElementosActivos(engine::Document &document, const ElementosActivos &active);
