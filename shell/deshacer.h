// Undo and redo, also while a command runs.
#pragma once

#include <QObject>

class TForm1;
struct Registro;

void RegistraDeshacer(Registro &registro);

// As long as it lives, an undo or redo ends the input that waits: the command asks again, from what is there now.
class PreguntaTrasDeshacer {
public:
    explicit PreguntaTrasDeshacer(const TForm1 &dibujo);

private:
    QObject oyente;
};

// As long as it lives, an undo takes back what the user has answered, but no step of the drawing.
class SoloRespuestas {
public:
    SoloRespuestas() { ++cuantas; }
    ~SoloRespuestas() { --cuantas; }
    SoloRespuestas(const SoloRespuestas &) = delete;
    SoloRespuestas &operator=(const SoloRespuestas &) = delete;
    static inline int cuantas = 0;
};
