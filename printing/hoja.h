// Where everything lies on the sheet: scale texts, the print's place, the page frame and the title block.
#pragma once

#include "document/tables.h"

#include <optional>

// As the user writes it: "1/100", or "1=250" for mm of paper to drawing units.
struct Escala {
    QString principio = "1/";     // up to the separator
    double papel = 1, dibujo = 1; // so many mm of paper show so many drawing units
    QString texto() const;        // "1/100.00"
};
// A number alone takes the place of the one in `antes`. Nothing when it is no scale.
std::optional<Escala> LeeEscala(const QString &texto, const QString &antes, double metrosPorUnidad);

struct Cajetin {
    bool visible = false, proporcional = true;
    QString bloque{};
    int ancho = 180, alto = 75, posicion = 9; // mm; 1 to 9, row by row
    friend bool operator==(const Cajetin &, const Cajetin &) = default;
};

// What the user has chosen in the print window.
struct AjustesImpresion {
    engine::PrintSettings papel{}; // with the margins as typed, and the window that he picked
    enum Area { Extension, Pantalla, Ventana } area = Pantalla;
    QString escala = "1/100";
    int posicion = 5; // between the margins, 1 to 9, row by row
    bool modelo = true, ajustar = false, marco = false;
    Cajetin cajetin{};
    bool comoEsta() const { return !modelo && area == Pantalla; } // the sheet as its tab shows it
    friend bool operator==(const AjustesImpresion &, const AjustesImpresion &) = default;
};

// The sheet that comes of it. Places are in the drawing as it is turned on the paper.
struct Plano {
    engine::PrintSettings papel{};           // to be stored: the window, scale and place in force
    engine::Box marco{};                     // empty: none
    std::optional<engine::Insert> cajetin{}; // its block is for the caller to fill in
    QString escala{};                        // as the window shows it
};
// `area`: the part of the drawing to print; `bloque`: the title block's extents about its base point.
Plano Planea(const AjustesImpresion &ajustes, const engine::Box &area, const engine::Box &bloque,
             double metrosPorUnidad);
