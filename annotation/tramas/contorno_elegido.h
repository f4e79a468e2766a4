// What a click on a line, a closed figure or a hatch encloses.
#pragma once

#include "lectura/partes.h"

#include <functional>

struct Contorno {
    std::vector<engine::Loop> lazos{};
    engine::Id trama{};     // the hatch that was picked
    int ejes = 0;           // lines across it that were taken for axes
    bool conLineas = false; // of others than walls, too
    bool porFuera = false;  // no room: the outline of what stands there
    double escala = 0;      // of what a window of the sheet shows: paper for each unit of the model
};
double Superficie(const Contorno &contorno); // without what is cut out
std::vector<engine::Polyline> Bordes(const Contorno &contorno);

// Of a line or the face of a wall: the room on its side, across its doors. None when nothing closes; changes nothing.
std::optional<Contorno> ContornoElegido(const engine::Document &documento, engine::Id lado, engine::Point junto);
// What is around it: a room of walls; the innermost figure of any lines, such as a bar in that room; the room, or else
// the figure.
using Alrededor = std::optional<Contorno>(const engine::Document &documento, engine::Point punto);
Alrededor SalaAlrededor, FiguraAlrededor, ContornoAlrededor;
engine::Document ConLoOculto(const engine::Document &documento); // with all its layers shown
// The model with the layers that a window shows of it, on a sheet that has them as the document does.
engine::Document EnVentana(const engine::Document &documento, const engine::Viewport &ventana);

// Asks for it: a click on its outline, or anywhere within. None: the user ends it. Without loops: nothing closes there,
// and he is told.
class TForm1;
enum class EnTrama { Ella, EllaSiParte, Paredes }; // in a room with a hatch: `EllaSiParte` if it fills a part
using MuestraContorno = std::function<std::vector<engine::Entity>(Contorno)>; // drawn before the click
std::optional<Contorno> PideRecinto(TForm1 &dibujo, const MuestraContorno &muestra, EnTrama cuenta = EnTrama::Ella);
// The walls that the user selects; openings in them, and joinery without its wall, when `mochetas`. None: he selects
// nothing. Without parts: one of them has lost its other face, which is marked, and he is told.
std::optional<PartesMuros> SeleccionaPartesMuro(TForm1 &dibujo, bool mochetas);
// To show it: what lies within stays in view.
std::vector<engine::Entity> Borde(Contorno contorno);
std::vector<engine::Entity> Rayado(Contorno contorno, engine::Color color);
std::optional<Contorno> PidePuntos(TForm1 &dibujo); // its corners, one by one

engine::Loop Lazo(const engine::Polyline &contorno);
