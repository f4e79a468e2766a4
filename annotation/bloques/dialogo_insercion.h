// The dialog that chooses a block, of the drawing or from a file, and says how it is inserted.
#pragma once

#include "document/document.h"
#include "longitud.h"

class QDialog;
class TForm1;

struct Insercion {
    QString bloque{};
    QString fichero{};       // the block is still to be read from there
    QString origen{};        // where it was read last; another drawing, or this one after an undo, lacks it
    bool referencia = false; // it is read again whenever the drawing is opened
    bool porBloque = false;  // its entities take colour and line type from each insert
    // Values that are missing are picked in the drawing.
    std::optional<std::array<Longitud, 3>> punto{};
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
// A block from a file changes the inserts that the drawing has of that name already: the user is asked first.
bool ConfirmaCambioBloque(const engine::Document &documento, const engine::Document &cargado, const QString &nombre);
// The chosen block in the drawing; read from its file, if it has one. None: the file can't be read.
engine::BlockId TraeBloque(engine::Document &documento, const Insercion &valores);

// The same dialog with its list alone, for title blocks. None: cancelled.
engine::BlockId EligeBloque(TForm1 &dibujo, const QString &actual);
