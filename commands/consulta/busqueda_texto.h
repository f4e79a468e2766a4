// What the user looks for in the texts of a drawing: all words, in any order, without regard to case and accents.
#pragma once

#include <QStringList>

class BusquedaTexto {
public:
    explicit BusquedaTexto(const QString &buscado); // "in quotes": these words together
    bool coincideTextoSinAcentos(const QString &texto) const;
    bool demasiadasPalabras() const { return palabras.size() > 100; } // then nothing matches

private:
    QStringList palabras;
    bool vacia;
};
