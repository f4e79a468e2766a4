// The settings of the text dialog. Format and look begin as the text bar has them.
#pragma once

#include "document/document.h"

enum class ModoTexto {
    Colgado, // hangs on the pointer, as often as he likes
    Directo, // typed in its place
    MultilineaDirecta,
    EnArco,
    Memo,       // the lines of a window of their own, into a rectangle
    Coordenadas // of a point that he picks, or types as the text
};

struct AjustesTexto {
    QString texto{};
    engine::Text formato{};
    double interlineado = 1; // of a text below another one; 0: it only takes its direction
    ModoTexto modo = ModoTexto::Colgado;
    bool autorrotacion = false, zona = false, cajetin = false, coordenadaZ = false;
    std::optional<int> numero{}; // goes up by the increment with each text
    int incremento = 1;
    std::optional<double> alturaFija{}; // mm
    QStringList memo{};
    bool ajustaLineas = true;
};
