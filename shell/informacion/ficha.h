// What the information frame tells of the selected elements, or of the whole drawing when nothing is selected.
#pragma once

#include "document/document.h"

#include <span>

struct Dato {
    QString nombre, valor;
    // Gives an element what was typed. False: it can't have that. None: the value follows from others.
    std::function<bool(engine::Entity &, const QString &texto)> pon{};
};
struct Ficha {
    QString titulo;
    std::vector<Dato> datos;       // what several elements have in common; empty values where they differ
    std::vector<engine::Id> ids{}; // whom a changed value goes to
};
Ficha FichaDe(const engine::Document &documento, std::span<const engine::Id> seleccion);
