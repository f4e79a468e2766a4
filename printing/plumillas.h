// Pens: the printer's colour and the line width for each colour of the drawing. One table for the program, kept in .PIM
// files.
#pragma once

#include "document/document.h"

#include <set>

struct Plumillas {
    // As a file has them. A colour that can't be is printed as drawn, a width that can't be is 0.10 mm.
    std::array<std::int32_t, 256> colores{}, grosores{}; // hundredths of a millimetre
    static constexpr int maximo = 1000;

    int color(int dibujo) const;
    int grosor(int dibujo) const;
    friend bool operator==(const Plumillas &, const Plumillas &) = default;
};

// A short file changes what it holds. False: it is no table of pens.
bool LeePlumillas(Plumillas &plumillas, const QByteArray &bytes);
QByteArray BytesPlumillas(const Plumillas &plumillas);

// The seven basic colours, and what the layers, entities, blocks and dimension styles have besides.
std::set<int> SalvaColores(const engine::Document &documento);
// Colour 7 is black on paper. With `mostrados` the other colours leave the paper white.
engine::Pens PlumasImpresion(const Plumillas &plumillas, const engine::Palette &paleta,
                             const std::optional<std::set<int>> &mostrados = {});
