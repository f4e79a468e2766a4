// The window that greets the user: how to begin, and later the about box.
#pragma once

#include <QString>
#include <optional>

struct Comienzo {
    enum Dibujo { EnCurso, Nuevo, DeArchivo } dibujo = Nuevo;
    bool medicion = false; // the measurement window is opened too
};
// Nothing: the user cancelled, and the program ends.
std::optional<Comienzo> PreguntaComienzo(bool hayDibujoEnCurso, bool medicion);
void MuestraAcerca();
