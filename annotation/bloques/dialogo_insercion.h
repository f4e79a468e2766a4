// The dialog that chooses a block, of the drawing or from a file, and says how it is inserted.
#pragma once

#include "document/document.h"
#include "longitud.h"

class QDialog;
class TForm1;

struct Insercion {
    QString bloque{};
    QString fichero{};       // it is still to be read from there
    QString origen{};        // it came from there; an undo may have taken it out of the drawing again
    bool referencia = false; // and again whenever the drawing is opened
    bool porBloque = false;  // its entities take colour and line type from each insert
    // What is missing is picked in the drawing.
    std::optional<std::pair<Longitud, Longitud>> punto{}; // x and y
    std::optional<std::pair<double, double>> escalas{{1, 1}};
    std::optional<double> rotacion = 0; // radians; along a wall it is added to the wall's direction
    bool autorrotacion = false;
    Longitud distancia{}; // off the wall
    bool descompone = false;
};

enum class RespuestaInsercion { Cancela, Inserta, ConvierteEnUnico };
// `editando`: opened by a double click on an insert, which can become a block of its own.
RespuestaInsercion PideInsercion(TForm1 &dibujo, Insercion &valores, bool editando = false);

QString PideFicheroBloque(QDialog &dialogo); // a drawing; first where the last one was, or in the program's library
// What is placed already changes with a file's block of that name: the user lets it, or nothing changes.
bool DejaCambiarBloque(const engine::Document &documento, const engine::Document &cargado, const QString &nombre);
engine::BlockId TomaBloque(engine::Document &documento, const Insercion &valores); // reads its file, if it has one

// The same dialog with its list alone, for title blocks. None: cancelled.
engine::BlockId EligeBloque(TForm1 &dibujo, const QString &actual);
